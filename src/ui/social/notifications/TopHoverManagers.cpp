/*
 * Connects the events of squads, clans and friends to the views that slide in at the top. Each
 * manager subscribes when enabled, shows on start what was missed before, and unsubscribes when
 * disabled. Live events and missed ones end in the same show method, which takes the pending item
 * from its source so that it is not told twice. The squad manager also narrows the camera's layer
 * mask for as long as an invitation is up.
 */
#include "ui/social/notifications/TopHoverManagers.h"

#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI::TopHoverNotifications {

REGISTER(SquadTopHoverNotificationsManager)
REGISTER(ClanTopHoverNotificationsManager)
REGISTER(FriendsTopHoverNotificationsManager)

// ---- squads

void SquadTopHoverNotificationsManager::OnEnabled() {
  engine::Component::OnEnabled();
  Listen(true);
}

void SquadTopHoverNotificationsManager::OnStarted() {
  engine::Component::OnStarted();
  // Taking it removes it from the controller; the live handler then shows it as if it had just
  // come.
  if (const auto missed = SquadController::Instance().TakeUnseenInvitation()) {
    OnInvitationReceived(*missed);
  }
  SquadController::Instance().TellMissedEnd();
}

void SquadTopHoverNotificationsManager::OnDisabled() {
  engine::Component::OnDisabled();
  // Listen reaches its events through the ConnectionManager, which may already be gone when the
  // game shuts down.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

// One method both adds and removes the handlers, so the two lists cannot drift apart. A new event
// belongs here and nowhere else.
void SquadTopHoverNotificationsManager::Listen(bool listens) {
  SquadController& squads = SquadController::Instance();
  SetListening(listens, squads.OnInvitationReceivedEvent, this, &Self::OnInvitationReceived);
  SetListening(listens, squads.OnInvitationWithdrawnEvent, this, &Self::OnInvitationWithdrawn);
  // The server forgets the invitations of who has lost his link.
  SetRedrawing(listens, this, &Self::WithdrawInvitation, squads.OnLocalUserJoinedEvent,
               ConnectionManager::SocialNetworkManager().OnDisconnectedEvent);
}

void SquadTopHoverNotificationsManager::OnInvitationReceived(const Squad::ReceivedInvitation& invite) {
  // An invitation shown live must not wait as unseen, or the next start of a manager would show it
  // again.
  SquadController::Instance().TakeUnseenInvitation();
  const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
  // Resetting first runs the handler of an invitation still on show, which restores the mask. Show
  // would otherwise overwrite that handler, and after the mask is set below a late restore would
  // undo it.
  _notificationView->ResetView();
  // The handler holds the windows and not this manager, and checks them and their camera when it
  // runs, as the view may report its end while things are being torn down.
  _notificationView->Show(invite, [windows] {
    if (windows && windows->Cam()) {
      windows->ResetCameraLayerMaskToDefault();
    }
  });
  // Last, so that a notice that fails to show leaves the windows free.
  if (windows) {
    windows->SetCameraLayerMask(static_cast<int>(_topHoverLayerMask.Bits));
  }
}

void SquadTopHoverNotificationsManager::OnInvitationWithdrawn(int squadID) {
  // The withdrawal may be for another squad than the one on show, whose invitation then stays.
  if (_notificationView->IsFrom(squadID)) {
    WithdrawInvitation();
  }
}

// ---- clans

void ClanTopHoverNotificationsManager::OnEnabled() {
  engine::Component::OnEnabled();
  Listen(true);
}

void ClanTopHoverNotificationsManager::OnStarted() {
  engine::Component::OnStarted();
  if (const auto missed = ConnectionManager::ClanNetworkManager().NotificationManager().TakeUntold()) {
    OnSomeChangesOccurred(missed->Type, missed->Clan);
  }
}

void ClanTopHoverNotificationsManager::OnDisabled() {
  engine::Component::OnDisabled();
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void ClanTopHoverNotificationsManager::Listen(bool listens) {
  SetListening(listens, ConnectionManager::ClanNetworkManager().NotificationManager().OnSomeChangesOccurred, this,
               &Self::OnSomeChangesOccurred);
}

void ClanTopHoverNotificationsManager::OnSomeChangesOccurred(ClanNotificationsManager::EventType et,
                                                             const ClansLogic::ClanPtr& clan) {
  // Only what concerns the player himself comes with a clan.
  if (clan != nullptr) {
    // Marks a live notice as told. After OnStarted it was already taken, and this second call does
    // no more.
    ConnectionManager::ClanNetworkManager().NotificationManager().TakeUntold();
    // The last argument tells good news from bad: an exclusion gives false, the other types true.
    _notificationView->Show(clan->Tag(), clan->Name(), et,
                            et != ClanNotificationsManager::EventType::LocalUserHasBeenExcludedFromClan);
  }
}

// ---- friends

void FriendsTopHoverNotificationsManager::OnEnabled() {
  engine::Component::OnEnabled();
  Listen(true);
}

void FriendsTopHoverNotificationsManager::OnStarted() {
  engine::Component::OnStarted();
  ShowAnswer();
}

void FriendsTopHoverNotificationsManager::OnDisabled() {
  engine::Component::OnDisabled();
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void FriendsTopHoverNotificationsManager::Listen(bool listens) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  // Both events lead to the same method, which learns yes or no from the FriendsManager and not
  // from the event. The answer must therefore be stored there by the time ShowAnswer runs.
  SetRedrawing(listens, this, &Self::ShowAnswer, link.OnOutboxFriendRequestAcceptedEvent,
               link.OnOutboxFriendRequestRejectedEvent);
}

void FriendsTopHoverNotificationsManager::ShowAnswer() {
  // With no untold answer nothing is shown, so a start without news is silent.
  if (const auto answer = FriendsManager::Instance().TakeUntoldAnswer()) {
    _inboxRequestNotification->Show(answer->Name, answer->IsYes);
  }
}

}  // namespace GameUI::TopHoverNotifications
