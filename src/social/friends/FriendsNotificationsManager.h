#pragma once

#include <map>

#include "engine/core/Event.h"
#include "social/friends/Friend.h"

namespace Friends {

// Counts the private messages that the player hasn't seen, and tells when a badge has to change. His own messages count
// too, until the chat says that it has shown them.
class FriendsNotificationsManager : public engine::EventTarget {
 public:
  enum class EventType { None, NewMessages, MessagesHaveBeenSeen, InboxRequestsCountChanged };

  // With the friend's user id; 0 when it is about requests.
  engine::Event<EventType, int> OnSomeChangesOccurred;

  void Subscribe() { Listen(true); }
  void Unsubscribe() { Listen(false); }

  int GetNewMessagesCount() const;
  int GetNewMessagesCount(int userID) const;
  void OnChatWithUserHasBeenSeen(int userID);
  void Clean() { _newMessagesCount.clear(); }

 private:
  void Listen(bool listens);
  void OnMessage(const FriendPtr& with, const MessagePtr& message);
  void OnRequestsChanged(const InboxRequestPtr& request);

  std::map<int, int> _newMessagesCount;  // by user
  bool _isSubscribed = false;
};

}  // namespace Friends
