/*
 * Runs the screen of the current squad, from opening it to starting a battle. Open makes a squad
 * if there is none and then shows the window; while it is enabled, controller events lead to
 * Redraw, which updates the button, the head and one of the two member panels. The squad is read
 * afresh from SquadController each time, and can be null at nearly any step. A friend waiting to
 * be invited is tried again whenever something that might have held him back changes.
 */
#include "ui/social/squads/SquadWindow.h"

#include "boot/CustomSceneManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "foundation/Listening.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/social/squads/MembersListPanel.h"
#include "ui/social/squads/OnlineUsersPanel.h"
#include "ui/social/squads/SquadWindowHead.h"

namespace GameUI {

REGISTER(SquadWindow)

namespace {

const std::shared_ptr<Squad>& CurrentSquad() {
  return SquadController::Instance().CurrentSquad();
}

void SetBackButton(std::function<void()> handler) {
  if (const auto windows = WindowsManager::Instance(); windows && windows->Head()) {
    windows->Head()->SetBackBtnClickHandler(std::move(handler));
  }
}

}  // namespace

bool SquadWindow::IsOpenToLocalUser() {
  return LocalUser::Level() >= Configuration::MinLevelToUseSquads();
}

void SquadWindow::Open(std::function<void()> onFailed) {
  Open(Squad::LobbyType::Open, GameModeType::TEAM_DEATHMATCH, "map_Default_name", std::move(onFailed));
}

void SquadWindow::Open(Squad::LobbyType sType, GameModeType gMode, const std::string& mapName,
                       std::function<void()> onFailed) {
  // The level is tested before anything else, and failing it is only logged. A player who already
  // has a squad sees that one, whatever type, mode and map were asked for. The failure handler
  // belongs to the making of a new squad.
  if (!IsOpenToLocalUser()) {
    engine::Log::Error(
        Format("[SquadWindow.Open()] Can`t open squad window because user level is too low. LocalUser.Level={0}, "
               "MinLevelToUseSquads={1}",
               LocalUser::Level(), Configuration::MinLevelToUseSquads()));
  } else if (CurrentSquad() != nullptr) {
    ShowIfInSquad();
  } else {
    // The handler is moved into the callback because the answer may come after Open has returned.
    // It may be empty, hence the test before the call.
    SquadController::Instance().CreateSquad(sType, gMode, mapName, [onFailed = std::move(onFailed)](bool isMade) {
      if (isMade) {
        ShowIfInSquad();
      } else if (onFailed) {
        onFailed();
      }
    });
  }
}

void SquadWindow::ShowIfInSquad() {
  // By now a battle may have begun; it ends in the squad.
  if (const auto windows = WindowsManager::Instance();
      windows && CurrentSquad() != nullptr && CustomSceneManager::IsCurrentSceneIsMenu()) {
    windows->Show(WindowType::SquadWindow);
  }
}

void SquadWindow::OnCreated() {
  WindowBase::OnCreated();
  // The click handler is static, so the panel holds no pointer to this window through it.
  _onlineUsersPanel->InitCallbacks(&OnOnlineUserClickedHandler);
}

void SquadWindow::OnEnabled() {
  WindowBase::OnEnabled();
  Listen(true);
  // The handler captures this window, so OnDisabled must take it off again; otherwise the head
  // would keep calling a window that is no longer shown.
  SetBackButton([this] { OnLeaveSquadBtnClicked(); });  // as the back key does
  Fill();
  // The condition is asked repeatedly while the waiting popup is up, perhaps after the window is
  // gone, so it holds a Ref and tests it first. The wait ends when the squad is initialised or
  // lost, or the window is hidden.
  const auto isJoining = [self = engine::Ref<SquadWindow>(this)] {
    return self && self->Owner().ActiveInHierarchy() && CurrentSquad() != nullptr && !CurrentSquad()->IsInited();
  };
  // Asked once beforehand, so that no waiting popup appears for a squad that is ready.
  if (isJoining()) {
    Popups::WaitingPopup::ShowPopupWhile(isJoining, 300);
  }
  InviteAwaitedFriend();  // a near server has given the owner his team while the screen faded
}

void SquadWindow::OnDisabled() {
  WindowBase::OnDisabled();
  SetBackButton(nullptr);
  // Unsubscribing goes through the connection manager, which may already be gone while the
  // application closes.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void SquadWindow::Listen(bool listens) {
  SquadController& squads = SquadController::Instance();
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  SetRedrawing(listens, this, &SquadWindow::Fill, link.OnConnectedEvent);
  SetRedrawing(listens, this, &SquadWindow::InviteAwaitedFriend, link.OnFriendOnlineStatusChangedEvent);
  SetRedrawing(listens, this, &SquadWindow::Redraw, squads.OnLocalUserCreatedNewSquadEvent,
               squads.OnLocalUserJoinedEvent, squads.OnNewMemberJoinedEvent, squads.OnSquadTypeHasBeenChangedEvent,
               squads.OnSquadGameModeHasBeenChangedEvent, squads.OnSquadMapHasBeenChangedEvent);
  // Kicks, departures and team changes have handlers of their own, because besides drawing they
  // may free the place the awaited friend needs, and a kick may concern the player himself.
  SetListening(listens, squads.OnMemberHasBeenKickedEvent, this, &SquadWindow::OnMemberKicked);
  SetListening(listens, squads.OnMemberTeamChangedEvent, this, &SquadWindow::OnTeamsChanged);
  SetListening(listens, squads.OnMemberLeftEvent, this, &SquadWindow::OnTeamsChanged);
}

void SquadWindow::Fill() {
  // Redraw leaves the member panels as they are when there is no squad, so they are hidden here,
  // or the members of a former squad could remain in view.
  if (CurrentSquad() == nullptr) {
    engine::Log::Info("[SquadWindow.Fill] CurrentSquad is null");
    _openLobbyMembersListPanel->SetPanelVisibility(false);
    _privateLobbyMembersListPanel->SetPanelVisibility(false);
  }
  Redraw();
}

void SquadWindow::Redraw() {
  const std::shared_ptr<Squad>& s = CurrentSquad();
  // Done before the null test, since without a squad the button must still be disabled.
  UpdateStartBattleBtnState(s);
  if (s == nullptr) {
    return;
  }
  _head->Fill();
  const bool isOpen = s->Type() == Squad::LobbyType::Open;
  // For an unknown type the head is already up to date, but the member panels keep their last
  // state.
  if (!isOpen && s->Type() != Squad::LobbyType::Private) {
    return engine::Log::Error(Format("[SquadWindow.GetMembersListPanel] Unknown squad type: {0}", s->Type()));
  }
  _openLobbyMembersListPanel->SetPanelVisibility(isOpen);
  _privateLobbyMembersListPanel->SetPanelVisibility(!isOpen);
  (isOpen ? _openLobbyMembersListPanel : _privateLobbyMembersListPanel)->Fill(*s);
}

void SquadWindow::UpdateStartBattleBtnState(const std::shared_ptr<Squad>& s) {
  // An owner alone has a size of 1 and cannot start; with a second member it is 2 and he can. The
  // hint is shown exactly when the button is disabled.
  const bool canStart = s != nullptr && s->IsLocalUserSquadOwner() && s->Members().size() > 1;
  _startBattleBtn->SetIsEnabled(canStart);
  _startHint->SetActive(!canStart);
}

void SquadWindow::OnMemberKicked(const Squad::MemberPtr& kicked, const Squad::MemberPtr&) {
  // The kicked player himself is sent to the lobby; for the others it is a change of members like
  // any other.
  if (kicked->UserID() == LocalUser::UserID()) {
    WindowsManager::Instance()->Show(WindowType::Lobby);
  } else {
    OnTeamsChanged(kicked);
  }
}

void SquadWindow::OnTeamsChanged(const Squad::MemberPtr&) {
  Redraw();
  InviteAwaitedFriend();
}

void SquadWindow::InviteAwaitedFriend() {
  SquadController& squads = SquadController::Instance();
  const std::shared_ptr<Player> guest = squads.InviteFriendOnSquadCreated();
  // The friend is left waiting unless all of this holds: he is online and not fighting, and the
  // squad is initialised and has a free place. A later event then tries again.
  if (guest != nullptr && guest->OnlineStatus() == UserOnlineStatus::Online && CurrentSquad() != nullptr &&
      CurrentSquad()->IsInited() && !CurrentSquad()->IsFull()) {
    squads.InviteMember(guest->UserID());
    // Cleared after the invitation, or the next event would invite him once more.
    squads.SetInviteFriendOnSquadCreated(nullptr);
  }
}

void SquadWindow::OnStartBattleBtnClicked() {
  // Ownership is checked again at the press, as it may have changed since the button was last
  // drawn.
  if (CurrentSquad() != nullptr && CurrentSquad()->IsLocalUserSquadOwner()) {
    RoomConnectorsFactory::FindSquadRoom(CurrentSquad());
  }
}

void SquadWindow::OnLeaveSquadBtnClicked() {
  if (CurrentSquad() != nullptr) {
    SquadController::Instance().LeaveForLobby();
  } else {
    WindowsManager::Instance()->Show(WindowType::Lobby);  // it went while the screen faded
  }
}

bool SquadWindow::OnOnlineUserClickedHandler(const Squads::OnlineUsersPanelScrollListItem& view) {
  // The tests run from left to right, so an invitation is sent only after both have passed. The
  // online status is read now, while the row's status dates from its last filling.
  return view.Member()->OnlineStatus() == UserOnlineStatus::Online &&
         view.Status() == Squads::PotentialSquadMemberStatus::InviteHasNotBeenSent &&
         SquadController::Instance().InviteMember(view.Member()->UserID());
}

}  // namespace GameUI
