/*
 * Shows a clan with the details that the web server sends, and lets the player ask to enter it.
 * Init stores the clan and hides the panel, OnEnabled asks for the details, and Fill shows them
 * when they arrive. The state of the apply button is worked out in UpdateApplyButton alone, from
 * _clanExtended and _alreadySentRequest.
 */
#include "ui/social/clans/ClanInfoWindow.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/UI.h"
#include "foundation/Listening.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanWindow.h"
#include "ui/social/profile/PlayerInfoWindow.h"

namespace GameUI::Clans {

REGISTER(ClanInfoWindow)

using ClansLogic::ClanRequestState;

void ClanInfoWindow::Open(const AnyClan& clan) {
  WindowsManager::Instance()->Show(WindowType::ClanInfo).Cast<ClanInfoWindow>()->Init(clan);
}

void ClanInfoWindow::Init(const AnyClan& clan) {
  _clan = clan;
  // Drops the details of the clan shown before, so that they can't be taken for those of the new
  // one.
  _clanExtended = nullptr;
  _clanInfo->Owner().SetActive(false);
}

std::string ClanInfoWindow::WindowTitle() const {
  // Escaped, so that markup characters in a clan's name are shown as text.
  return _clan ? engine::UI::EscapeMarkup(_clan->ClanNameWithTag()) : WindowBase::WindowTitle();
}

void ClanInfoWindow::OnEnabled() {
  WindowBase::OnEnabled();
  Listen(true);
  UpdateApplyButton();
  _clanInfo->InitCallbacks(
      [](const Common::ClanMemberItemView& row) { PlayerInfoWindow::Open(row.MemberModel()->UserID()); });
  if (!_clan) {
    return;
  }
  const PendingAnswer answer;
  answer.Await();
  ClansAjaxManager::Instance().GetClanInfo(_clan->ClanID(),
                                           [answer, asked = _clan, self = engine::Ref(this)](const ClanPtr& info) {
                                             answer.Arrive();
                                             // The window can be given another clan before the
                                             // answer comes. An answer for the former one ends the
                                             // wait but isn't shown.
                                             if (self && self->_clan == asked) {
                                               self->Fill(info);
                                             }
                                           });
}

void ClanInfoWindow::OnDisabled() {
  WindowBase::OnDisabled();
  Listen(false);
  // The mark of a sent request lasts for one showing of the window.
  _alreadySentRequest = false;
}

void ClanInfoWindow::Listen(bool listens) {
  SetListening(listens, LocalUser::OnClanHasBeenSetEvent, this, &ClanInfoWindow::OnClanSet);
  // Losing his clan can make the player free to enter this one, so the button is worked out again.
  SetListening(listens, LocalUser::OnClanHasBeenRemovedEvent, this, &ClanInfoWindow::UpdateApplyButton);
}

void ClanInfoWindow::Fill(const ClanPtr& info) {
  _clanExtended = info;
  _clanInfo->Owner().SetActive(true);
  _clanInfo->Fill(info);
  UpdateApplyButton();
}

void ClanInfoWindow::UpdateApplyButton() {
  // The details are tested first: without them the button is disabled and the rules aren't asked.
  _applyBtn->SetIsEnabled(_clanExtended && !_alreadySentRequest &&
                          ClansLogic::ClanUtils::CanLocalUserEnterTheClan(_clanExtended) == ClanRequestState::OK);
  if (_clanExtended) {
    _applyBtnLocLabel->SetTerm(EntryTerm(*_clanExtended));
  }
}

void ClanInfoWindow::OnEnterTheClanBtnClicked() {
  ClanManagerWrapper::SendEntranceRequest(_clanExtended, [self = engine::Ref(this)](ClanRequestState state) {
    if (self && self->ActiveAndEnabled()) {
      self->_alreadySentRequest = state == ClanRequestState::OK;
      // Passes a copy of the pointer, since Fill takes a reference and assigns it to
      // _clanExtended, the very field it would refer to.
      self->Fill(ClanPtr(self->_clanExtended));
    }
  });
}

void ClanInfoWindow::OnClanSet() {
  // The player has a clan now, so the window of his own clan takes over.
  ClanWindow::OpenOverLobby();
}

}  // namespace GameUI::Clans
