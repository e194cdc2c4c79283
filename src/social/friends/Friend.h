#pragma once

#include <memory>
#include <string>
#include <vector>

#include "social/Player.h"

namespace Friends {

struct FriendChatMessage {
  int SenderID = 0;
  std::string Text;
};
using MessagePtr = std::shared_ptr<FriendChatMessage>;

// Somebody asks the player to be his friend.
class InboxFriendRequest : public Player {
 public:
  explicit InboxFriendRequest(const Player& player) : Player(player) {}
};

// The player has asked somebody.
class OutboxFriendRequest : public Player {
 public:
  explicit OutboxFriendRequest(const Player& player) : Player(player) {}
};

// A friend, with what he and the player have written to each other since the game began.
class Friend : public Player {
 public:
  explicit Friend(const Player& player) : Player(player) {}

  // Oldest first.
  const std::vector<MessagePtr>& Conversation() const { return _conversation; }
  int MessagesCount() const { return static_cast<int>(_conversation.size()); }
  // These two give none when there is none.
  MessagePtr GetMessage(int index) const;
  MessagePtr GetLastMessageFromLocalUser() const;
  // False for none.
  bool AddMessage(const MessagePtr& message);
  // From an older record of him: the server keeps no messages.
  void TakeConversation(const Friend& former) { _conversation = former._conversation; }

 private:
  std::vector<MessagePtr> _conversation;
};

using FriendPtr = std::shared_ptr<Friend>;
using InboxRequestPtr = std::shared_ptr<InboxFriendRequest>;
using OutboxRequestPtr = std::shared_ptr<OutboxFriendRequest>;

}  // namespace Friends
