/*
 * Looks up and extends one friend's conversation, which has its newest message at the back.
 */
#include "social/friends/Friend.h"

#include <algorithm>

#include "profile/LocalUser.h"
#include "social/ChatText.h"

namespace Friends {

MessagePtr Friend::GetMessage(int index) const {
  return index >= 0 && index < MessagesCount() ? _conversation[index] : nullptr;
}

MessagePtr Friend::GetLastMessageFromLocalUser() const {
  // Searching from the back makes the first hit the newest. SenderID is read through each pointer,
  // so the list must hold no null, which AddMessage sees to.
  const auto found = std::ranges::find(_conversation.rbegin(), _conversation.rend(), LocalUser::UserID(),
                                       &FriendChatMessage::SenderID);
  return found == _conversation.rend() ? nullptr : *found;
}

bool Friend::AddMessage(const MessagePtr& message) {
  if (message != nullptr) {
    _conversation.push_back(message);
    KeepNewestLines(_conversation);
  }
  return message != nullptr;
}

}  // namespace Friends
