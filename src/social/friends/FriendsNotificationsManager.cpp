/*
 * Turns events of the social link into unread counts per friend and into notices for the badges.
 * Listen attaches or detaches the two handlers. Counts are changed before OnSomeChangesOccurred is
 * raised, so a listener that asks for them at once gets the new number.
 */
#include "social/friends/FriendsNotificationsManager.h"

#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "social/links/SocialNetworkManager.h"

namespace Friends {

void FriendsNotificationsManager::Listen(bool listens) {
  // Once is enough: a new subscription would put the count behind the screens that report it seen.
  if (std::exchange(_isSubscribed, listens) == listens || !ConnectionManager::HasInstance()) {
    return;
  }
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  // One loop needs pointers of one type, so the events are grouped by what they hand to their
  // handler.
  for (auto* event : {&link.OnInboxFriendRequestReceivedEvent, &link.OnInboxFriendRequestCanceledEvent,
                      &link.OnFriendInboxRequestAcceptanceOpDone, &link.OnFriendInboxRequestRejectionOpDone}) {
    SetListening(listens, *event, this, &FriendsNotificationsManager::OnRequestsChanged);
  }
  for (auto* event : {&link.OnFriendPrivateMsgSendOpDone, &link.OnPrivateChatMsgReceivedEvent}) {
    SetListening(listens, *event, this, &FriendsNotificationsManager::OnMessage);
  }
}

int FriendsNotificationsManager::GetNewMessagesCount() const {
  if (!_isSubscribed) {
    return 0;  // after a restart another player may have logged in, which the next list tells
  }
  int sum = 0;
  for (const auto& [user, count] : _newMessagesCount) {
    sum += count;
  }
  return sum;
}

int FriendsNotificationsManager::GetNewMessagesCount(int userID) const {
  return _newMessagesCount.contains(userID) ? _newMessagesCount.at(userID) : 0;
}

void FriendsNotificationsManager::OnChatWithUserHasBeenSeen(int userID) {
  // Somebody who never had a count causes no notice; somebody who has one does, even if it is
  // already 0.
  if (_newMessagesCount.contains(userID)) {
    _newMessagesCount[userID] = 0;
    OnSomeChangesOccurred(EventType::MessagesHaveBeenSeen, userID);
  }
}

void FriendsNotificationsManager::OnMessage(const FriendPtr& with, const MessagePtr&) {
  // A missing entry is created with 0 first, so the first message makes it 1.
  ++_newMessagesCount[with->UserID()];
  OnSomeChangesOccurred(EventType::NewMessages, with->UserID());
}

void FriendsNotificationsManager::OnRequestsChanged(const InboxRequestPtr&) {
  OnSomeChangesOccurred(EventType::InboxRequestsCountChanged, 0);
}

}  // namespace Friends
