/*
 * Runs the window of the player's own clan, with its chat and info tabs, a sign for the connection
 * and counts of news on the tabs. Open shows it, hands it the local user's clan and asks the link
 * for a refresh. While it is enabled, events redraw the connection sign, the counts and the head,
 * and the loss of the clan leads to the lobby.
 */
#include "ui/social/clans/ClanWindow.h"

#include "engine/text/Format.h"
#include "engine/ui/UI.h"
#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "social/links/ClanNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/clans/ClanChatTab.h"
#include "ui/social/clans/ClanInfoTab.h"
#include "ui/social/squads/SquadWindow.h"

namespace GameUI::Clans {

REGISTER(ClanWindow)

void ClanWindow::Open() {
  WindowsManager::Instance()->Show(WindowType::ClanMenu).Cast<ClanWindow>()->Init(LocalUser::Clan());
  ConnectionManager::ClanNetworkManager().Refresh();  // not each time that he comes back to it
}

void ClanWindow::OpenOverLobby() {
  WindowsManager::Instance()->ShowInstantly(WindowType::Lobby);
  Open();
}

std::string ClanWindow::WindowTitle() const {
  // The title uses square brackets as markup, so the tag is escaped together with its own
  // brackets. For the tag ABC, "[ABC]" is what goes into the escaping. The fallback texts stand in
  // while no clan is set.
  return Format("[CCCCCC]{0}[-] {1}", engine::UI::EscapeMarkup(Format("[{0}]", _clan ? _clan->Tag() : "tag_null")),
                engine::UI::EscapeMarkup(_clan ? _clan->Name() : "name_null"));
}

void ClanWindow::ShowTab(const engine::Ref<TabViewBase>& tab) {
  TabsWindowBase::ShowTab(tab);
  // Follows the base class's switch, since the counts depend on which tab is active. ShowTabByType
  // keeps the same order.
  UpdateNotificationsCounts();
}

engine::Ref<TabViewBase> ClanWindow::ShowTabByType(const engine::ClassInfo& type) {
  const engine::Ref<TabViewBase> tab = TabsWindowBase::ShowTabByType(type);
  UpdateNotificationsCounts();
  return tab;
}

void ClanWindow::OnMakeSquadBtnClicked() {
  SquadWindow::Open();
}

void ClanWindow::OnEnabled() {
  TabsWindowBase::OnEnabled();
  Listen(true);
  RecentlyUnlockedFunctionalityManager::OnClansInspected();
  // The events tell only of later changes, so the present state is drawn once here.
  UpdateConnectedState();
  if (!_clan) {
    return;
  }
  // Clans are compared as objects. Coming back with the same one leaves the chat and the chosen
  // tab as they were. The weak pointer doesn't keep an old clan alive, and once that is gone
  // lock() gives null, which differs from the present clan and fills the chat anew.
  if (_clanInChat.lock() != _clan) {
    _clanInChat = _clan;
    // The old clan's chat is cleared before the tab is shown, then the new one is filled in.
    _chatTab->Clean();
    ShowTab(_chatTab);
    _chatTab->Fill(_clan, true);
  }
  // Done at each opening, unlike the chat.
  _infoTab->Fill(_clan);
}

void ClanWindow::OnDisabled() {
  TabsWindowBase::OnDisabled();
  Listen(false);
}

void ClanWindow::Listen(bool listens) {
  SetListening(listens, LocalUser::OnClanHasBeenRemovedEvent, this, &ClanWindow::OnClanRemoved);
  // Without a connection manager there is nothing to unsubscribe from, as may happen when the
  // window is disabled late.
  if (listens || ConnectionManager::HasInstance()) {
    ClanNetworkManager& link = ConnectionManager::ClanNetworkManager();
    SetRedrawing(listens, this, &ClanWindow::UpdateConnectedState, link.OnConnectedServerEvent,
                 link.OnDisconnectedFromServerEvent);
    SetRedrawing(listens, this, &ClanWindow::UpdateNotificationsCounts,
                 link.NotificationManager().OnSomeChangesOccurred);
    SetRedrawing(listens, this, &ClanWindow::UpdateHead, link.OnNameAndTagChangedEvent, link.OnInviteAcceptedEvent,
                 link.OnClanRefreshedEvent);
  }
}

void ClanWindow::UpdateConnectedState() {
  const bool connected = ConnectionManager::ClanNetworkManager().IsConnected();
  _connectedState->SetActive(connected);
  _disconnectedState->SetActive(!connected);
}

void ClanWindow::UpdateNotificationsCounts() {
  const ClanNotificationsManager& news = ConnectionManager::ClanNetworkManager().NotificationManager();
  // The tab he is looking at needs no count. With 3 chat events and 2 requests, the open chat tab
  // shows 0 and the info tab 2.
  _chatNotification->SetCount(ActiveTab().As<ClanChatTab>() ? 0 : news.NewClanChatEventsCount());
  _infoTabNotification->SetCount(ActiveTab().As<ClanInfoTab>() ? 0 : news.NewClanEntranceRequestsCount());
}

void ClanWindow::UpdateHead() {
  // The title contains the clan's name and tag, so it is rebuilt along with the clan's own part of
  // the head.
  WindowsManager::Instance()->Head()->UpdateWindowsTitles();
  WindowsManager::Instance()->Head()->UpdateClanInfo();
}

void ClanWindow::OnClanRemoved() {
  WindowsManager::Instance()->Show(WindowType::Lobby);
}

}  // namespace GameUI::Clans
