/*
 * Shows the texts and entry rules of a clan and lets a member with the needed rights change them.
 * Fill takes the clan and forgets the remembered rules, then UpdateView redraws everything; the
 * clan server's events call UpdateView too while the window is enabled. The chosen access type,
 * level and trophies live only in this window until OnDisabled sends them, whereas the name and
 * description are changed through popups.
 */
#include "ui/social/clans/ClanSettingsWindow.h"

#include "engine/ui/Label.h"
#include "foundation/Listening.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanTextPopups.h"

namespace GameUI::Clans {

REGISTER(ClanSettingsWindow)

using namespace ClansLogic;

void ClanSettingsWindow::Fill(const AnyClan& clan) {
  _clan = clan;
  // With nothing remembered, FillRules finds a difference and sets the selectors anew, dropping
  // what was chosen before.
  _savedRules.reset();
  UpdateView();
}

void ClanSettingsWindow::UpdateView() {
  if (_clan) {
    _clanNameLabel->SetText(_clan->Name());
    _clanTagLabel->SetText(_clan->Tag());
    _clanDescLabel->SetText(_clan->Desc());
    FillRules();
    UpdateChangeClanInfoButtonsStates();
  }
}

// What is chosen and not sent yet stays while he leads the clan, unless its rules have changed.
void ClanSettingsWindow::FillRules() {
  const Rules rules(_clan->ClanAccessType(), _clan->MinUserLevelToEnterClan(), _clan->MinUserTropiesToEnterClan());
  // The exchange stands first so that the fresh rules are remembered even when the right to change
  // them is missing. It returns the earlier ones, and an empty optional differs from any rules.
  // Say the saved level is 5 and he has picked 7: a redraw with the same rules leaves 7 alone, but
  // if the clan's level has become 6, all three choices are set back to the clan's.
  if (std::exchange(_savedRules, rules) != rules || !ClanUtils::CanLocalUserChangeClanAccessLevel()) {
    const auto [type, level, trophies] = rules;
    _minLevelSelector->Init(level, 0, _minLevelSelectorMaxValue, _minLevelSelectorStep, PlainNumber);
    _minTropiesSelector->Init(trophies, 0, _minTropiesSelectorMaxValue, _minTropiesSelectorStep,
                              Vexil::Utils::GetMoneyFormattedStr);
    OnAccessTypeHasBeenChanged(type);
  }
}

void ClanSettingsWindow::UpdateChangeClanInfoButtonsStates() {
  // Without a member of his own the player has no rights here, and the checks on self keep null
  // from reaching ClanUtils.
  const MemberPtr self = LocalUser::ClanMember();
  for (const engine::Ref<engine::Object>& button : _changeTextBtnGOs) {
    button->SetActive(self && ClanUtils::CanMemberChangeClanNameOrTag(self));
  }
  const bool setsRules = self && ClanUtils::CanMemberChangeClanAccessRules(self);
  _minLevelSelector->SetButtonsStates(setsRules);
  _minTropiesSelector->SetButtonsStates(setsRules);
  _changeAccessTypeBtnGO->SetActive(setsRules);
  _savingNote->SetEnabled(setsRules);
}

void ClanSettingsWindow::OnAccessTypeHasBeenChanged(ClanAccessType at) {
  _accessType = at;
  _accessTypeView.Show(at);
}

void ClanSettingsWindow::OnEnabled() {
  WindowBase::OnEnabled();
  _clanAccessChooser->InitCallbacks([this](ClanAccessType at) { OnAccessTypeHasBeenChanged(at); });
  // The same clan is filled in again, so each opening starts from the clan's rules. Without a clan
  // UpdateView draws nothing.
  Fill(_clan);
  Listen(true);
}

void ClanSettingsWindow::OnDisabled() {
  WindowBase::OnDisabled();
  // The selectors and _accessType are read here, as he left them.
  SendNewClanAccessOnServer();
  Listen(false);
}

void ClanSettingsWindow::Listen(bool listens) {
  SetListening(listens, LocalUser::OnClanHasBeenRemovedEvent, this, &ClanSettingsWindow::OnClanRemoved);
  // When listening ends and the connection manager is already gone, there is no link left to
  // unsubscribe from.
  if (listens || ConnectionManager::HasInstance()) {
    ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
    SetRedrawing(listens, this, &ClanSettingsWindow::UpdateView, link.OnNameAndTagChangedEvent, link.OnDescChangedEvent,
                 link.OnClanAccessRulesChangedEvent, link.OnMemberAccessLevelChangedEvent, link.OnClanRefreshedEvent);
  }
}

void ClanSettingsWindow::SendNewClanAccessOnServer() {
  const bool isGameRunning = ClansAjaxManager::HasInstance() && _minLevelSelector && _minTropiesSelector;
  // The clan must still be the player's own, or the rules would go out for one that he has left in
  // the meantime.
  if (isGameRunning && _clan == LocalUser::Clan() && ClanUtils::CanLocalUserChangeClanAccessLevel()) {
    ClansAjaxManager::Instance().ChangeClanAccessLevel(_clan, _accessType, _minLevelSelector->CurrentIndex(),
                                                       _minTropiesSelector->CurrentIndex(), nullptr);
  }
}

// ---- buttons. What they bring about is shown when the clan server tells it.

void ClanSettingsWindow::OnChangeNameBtnClicked() {
  PopupManager::Instance()->ShowPopup<Popups::ClanChangeNameTagPopup>(PopupType::ClanChangeNameTagPopup)->Fill(_clan);
}

void ClanSettingsWindow::OnChangeDescriptionBtnClicked() {
  using Popup = Popups::ClanChangeDescriptionPopup;
  PopupManager::Instance()->ShowPopup<Popup>(PopupType::ClanChangeDescriptionPopup)->Fill(_clan);
}

void ClanSettingsWindow::OnLeaveClanBtnClicked() {
  ClanManagerWrapper::LeaveClan(_clan, [self = engine::Ref(this)](bool hasLeft) {
    // The answer may come after the window is closed or gone; then he isn't taken away from where
    // he is now.
    if (hasLeft && self && self->ActiveAndEnabled()) {
      self->Fill(self->_clan);  // no rules are his to send any more
      WindowsManager::Instance()->Show(WindowType::Lobby);
    }
  });
}

}  // namespace GameUI::Clans
