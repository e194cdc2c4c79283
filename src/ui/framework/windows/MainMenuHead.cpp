/*
 * Fills the head of the menu with the player's currencies, level, name and clan, and with the
 * title of the active window. Fill sets the layout and reads the values anew; between fills, the
 * handlers that Listen attaches while the head is enabled pass on single changes. Window and
 * language events, attached in OnStarted, lead to FillWindowsNames, which also has OnAfterFrame
 * renew anchors for a few frames. The buttons open other windows, and a handler can take over the
 * back button.
 */
#include "ui/framework/windows/MainMenuHead.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"
#include "network/realtime/ConnectionManager.h"
#include "platform/analytics/Analytic.h"
#include "profile/LocalUser.h"
#include "progression/LeagueManager.h"
#include "social/clans/Clan.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/windows/MainMenuHeadItem.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/SellBlueprintsWindow.h"
#include "ui/shop/bank/ShopWindow.h"
#include "ui/social/profile/PlayerInfoWindow.h"

namespace GameUI {

REGISTER(MainMenuHead)

// ---- layout

void MainMenuHead::Fill(ViewState viewState) {
  SetVisibility(viewState != ViewState::None);
  PrepareView(viewState);
  // Some currencies have two items for different layouts: RCur goes to both _gemsCountItem and
  // _goldCountItemOnKeys, whatever their names say. An item may be absent, hence the test below.
  for (const auto& [item, value] : {std::pair(_goldCountItem, LocalUser::VCur()),
                                    {_gemsCountItem, LocalUser::RCur()},
                                    {_keysCountItem, LocalUser::PVPCur()},
                                    {_goldCountItemOnKeys, LocalUser::RCur()},
                                    {_bcurItem, LocalUser::BCur()},
                                    {_onlyBcurItem, LocalUser::BCur()},
                                    {_keysCountItemOnHead, LocalUser::PVPCur()},
                                    {_cupsCountItem, LocalUser::Trophies()}}) {
    if (item) {
      item->Fill(value);
    }
  }
  UpdateCupsPanelColor(LocalUser::Trophies());
  UpdateClanInfo();
  UpdateNameLabel();
  OnUserLevelChanged();
  UpdateWindowsTitles();
}

void MainMenuHead::SetVisibility(bool visible) {
  Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(Owner()), visible);
}

void MainMenuHead::PrepareView(ViewState viewState) {
  // Nothing is switched when the layout stays the same, so objects changed elsewhere in between
  // keep their state.
  if (viewState == _currentState) {
    return;
  }
  _currentState = viewState;
  const auto setState = [](const ViewStateData& data, bool shown) {
    for (const engine::Ref<engine::Object>& object : data._objs) {
      Vexil::Utils::ChangeGameObjectActiveState(object, shown);
    }
  };
  // Hidden first, so that what belongs to several layouts ends up visible.
  for (const ViewStateData& data : _viewStatesData) {
    if (data._viewState != viewState) {
      setState(data, false);
    }
  }
  // Only the first entry for a state is shown. A state without an entry leaves the objects of all
  // layouts hidden.
  const auto shown = std::find_if(_viewStatesData.begin(), _viewStatesData.end(),
                                  [viewState](const ViewStateData& data) { return data._viewState == viewState; });
  if (shown != _viewStatesData.end()) {
    setState(*shown, true);
  }
}

// ---- title

void MainMenuHead::UpdateWindowsTitles() {
  if (const engine::Ref<WindowsManager> windows = WindowsManager::Instance()) {
    FillWindowsNames(windows->ActiveWindow());
  }
}

void MainMenuHead::FillWindowsNames(const engine::Ref<WindowBase>& curWin) {
  _curWin = curWin;
  if (_currentWinNameLocLabel && _curWin) {
    _currentWinNameLocLabel->SetTerm(_curWin->WindowTitle());
  }
  _askToUpdateAnchorFrame = engine::Time::FrameCount();
}

void MainMenuHead::OnAfterFrame() {
  const int frames = engine::Time::FrameCount() - _askToUpdateAnchorFrame;
  // A title set in frame 100 has its anchors renewed in frames 101, 102 and 103, and no more from
  // 104 on. A new title restarts the count.
  if (frames < 1 || frames > 3) {
    return;
  }
  for (const engine::Ref<engine::Widget>& widget : {_prevWinNameLabelWidget, _backBtnSpriteWidget}) {
    if (widget) {
      widget->ResetAndUpdateAnchors();
    }
  }
}

// ---- the player

void MainMenuHead::UpdateCupsPanelColor(int cups) {
  const engine::Colour colour = LeagueManager::GetLeagueColor(LeagueManager::Instance().CalculateLeague(cups));
  if (_cupsLabel) {
    _cupsLabel->SetColour(colour);
  }
  if (_cupsSprite) {
    _cupsSprite->SetColour(colour);
  }
}

void MainMenuHead::UpdateClanInfo() {
  const std::shared_ptr<ClansLogic::ClanExtended> clan = LocalUser::Clan();
  // Without a clan the texts stay as they are.
  if (clan == nullptr) {
    return;
  }
  if (_clanTropiesLabel) {
    _clanTropiesLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(clan->ClanTropiesCount()));
  }
  if (_clanOnlineLocLabelParams) {
    // With 3 of 20 members online, value is 3 and value_2 is 20; the keys must match the
    // placeholders of the localised text.
    _clanOnlineLocLabelParams->Set("value", std::to_string(clan->GetOnlineMembersCount()));
    _clanOnlineLocLabelParams->Set("value_2", std::to_string(clan->Members().size()));
  }
}

void MainMenuHead::UpdateNameLabel() {
  // A name may contain what looks like markup; escaped, it is shown as written.
  _playerNameLabel->SetText(engine::UI::EscapeMarkup(LocalUser::Name()));
}

void MainMenuHead::OnUserLevelChanged() {
  _levelLabel->SetText(std::to_string(LocalUser::Level()));
  // The bounds of the bar belong to the level, so the bar is measured again.
  OnUserExpChanged();
}

void MainMenuHead::OnUserExpChanged() {
  // Made float before subtracting, so Exp below MinExp gives a negative number even for unsigned
  // counts, and the bar shows 0.
  const float gained = static_cast<float>(LocalUser::Exp()) - static_cast<float>(LocalUser::MinExp());
  float needed = static_cast<float>(LocalUser::MaxExp()) - static_cast<float>(LocalUser::MinExp());
  // With MinExp 100 and MaxExp 300, Exp 150 fills 50 / 200 = 0.25. Exp 340 is past the end and
  // fills 240 / 250 = 0.96, just short of full.
  if (LocalUser::MaxExp() < LocalUser::Exp()) {
    needed = gained + 10;  // the level that follows isn't known yet
  }
  _expProgressBar->SetFillAmount(gained <= 0 ? 0 : gained / needed);
}

// ---- news

void MainMenuHead::OnEnabled() {
  engine::Component::OnEnabled();
  Listen(true);
}

void MainMenuHead::OnDisabled() {
  engine::Component::OnDisabled();
  Listen(false);
}

void MainMenuHead::Listen(bool on) {
  // One list serves for adding and for removing, so the two can't drift apart.
  const auto listen = [this, on](auto& event, auto method) {
    on ? event.Add(this, method) : event.Remove(this, method);
  };
  listen(LocalUser::OnVCurAmountChangedEvent, &MainMenuHead::OnVCurChanged);
  listen(LocalUser::OnRCurAmountChangedEvent, &MainMenuHead::OnRCurChanged);
  listen(LocalUser::OnPVPCurAmountChangedEvent, &MainMenuHead::OnPVPCurChanged);
  listen(LocalUser::OnBCurAmountChangedEvent, &MainMenuHead::OnBCurChanged);
  listen(LocalUser::OnTrophiesChangedEvent, &MainMenuHead::OnTrophiesChanged);
  listen(LocalUser::OnNameChangedEvent, &MainMenuHead::UpdateNameLabel);
  listen(LocalUser::OnExpChangedEvent, &MainMenuHead::OnUserExpChanged);
  listen(LocalUser::OnLevelChangedEvent, &MainMenuHead::OnUserLevelChanged);
  // While disabling, the clan events are touched only if a ConnectionManager still exists;
  // enabling asks for it in any case.
  if (on || ConnectionManager::HasInstance()) {
    ClanNetworkManager& clan = ConnectionManager::ClanNetworkManager();
    listen(clan.OnMembersStatesUpdatedEvent, &MainMenuHead::UpdateClanInfo);
    // These events carry a member, which OnClanMemberChanged drops before it renews the numbers.
    for (auto* event : {&clan.OnClanMemberLeftEvent, &clan.OnClanMemberRemovedEvent, &clan.OnMemberStateChangedEvent,
                        &clan.OnNewMemberJoinedEvent}) {
      listen(*event, &MainMenuHead::OnClanMemberChanged);
    }
  }
}

void MainMenuHead::OnClanMemberChanged(const std::shared_ptr<ClansLogic::ClanMember>&) {
  UpdateClanInfo();
}
void MainMenuHead::OnVCurChanged() {
  _goldCountItem->StartAmountChanging(LocalUser::VCur());
}
// Only the item of the current layout is told of the change; the other gets the number at the next
// Fill.
void MainMenuHead::OnRCurChanged() {
  (_currentState == ViewState::Chests ? _goldCountItemOnKeys : _gemsCountItem)->StartAmountChanging(LocalUser::RCur());
}
void MainMenuHead::OnPVPCurChanged() {
  _keysCountItem->StartAmountChanging(LocalUser::PVPCur());
  _keysCountItemOnHead->StartAmountChanging(LocalUser::PVPCur());
}
void MainMenuHead::OnBCurChanged() {
  (_currentState == ViewState::FragmentBlueprint ? _onlyBcurItem : _bcurItem)->StartAmountChanging(LocalUser::BCur());
}
void MainMenuHead::OnTrophiesChanged() {
  // A new number of cups can mean another league, so the colour is renewed along with the count.
  UpdateCupsPanelColor(LocalUser::Trophies());
  if (_cupsCountItem) {
    _cupsCountItem->StartAmountChanging(LocalUser::Trophies());
  }
}

void MainMenuHead::OnStarted() {
  engine::Component::OnStarted();
  if (const engine::Ref<WindowsManager> windows = WindowsManager::Instance()) {
    // Kept out of Listen, so disabling the head doesn't detach it from the titles.
    windows->OnWindowOpened.Add(this, &MainMenuHead::FillWindowsNames);
  }
  engine::Localisation::OnLanguageChanged().Add(this, &MainMenuHead::UpdateWindowsTitles);
  // A window may have opened before the head began to listen.
  UpdateWindowsTitles();
}

// ---- the buttons

void MainMenuHead::OnBackBtnClicked() {
  // Called through a copy: a handler that replaces _backBtnClickHandler would otherwise destroy
  // the function while it runs. With no handler set, the button leads to the previous window.
  if (const std::function<void()> handler = _backBtnClickHandler) {
    handler();  // it may clear itself
  } else {
    WindowsManager::Instance()->ShowPrevWindow();
  }
}

// T picks the tab, in a callback that Show gets along with the type. The cast needs
// WindowType::Shop to yield a ShopWindow.
template <class T>
void MainMenuHead::OpenShop() {
  WindowsManager::Instance()->Show(WindowType::Shop, [](const engine::Ref<WindowBase>& window) {
    window.Cast<ShopWindow>()->template ShowTabByType<T>();
  });
}
void MainMenuHead::OnMoneyPlusButtonClicked() {
  OpenShop<Shop::CreditsTab>();
}
void MainMenuHead::OnGoldPlusButtonClicked() {
  OpenShop<Shop::GoldTab>();
}
void MainMenuHead::OnShopButtonClicked() {
  OpenShop<Shop::PacksTab>();
}

void MainMenuHead::OnBcurPlusButtonClicked() {
  WindowsManager::Instance()->Show(WindowType::SellBlueprints).Cast<SellBlueprintsWindow>()->Init(nullptr, nullptr);
}
void MainMenuHead::OnSettingsBtnClicked() {
  Vexil::Analytic::Analytic::ClickMap("L", "SETT");
  WindowsManager::Instance()->Show(WindowType::Settings);
}
void MainMenuHead::OnHomeBtnClicked() {
  WindowsManager::Instance()->Show(WindowType::Lobby);
}
void MainMenuHead::OnInfoBtnClicked() {
  Vexil::Analytic::Analytic::ClickMap("L", "PROF");
  PlayerInfoWindow::Open(LocalUser::UserID());
}

}  // namespace GameUI
