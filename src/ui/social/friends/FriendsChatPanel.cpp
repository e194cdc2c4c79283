/*
 * Keeps the conversation with the chosen friend on screen while the panel is enabled. Fill draws
 * the messages stored so far, and later ones, received or sent, come as events of the link and are
 * added as single lines. Events about somebody else are dropped by a comparison of user IDs. The
 * friend's online status decides whether the player sees the writing state or the blocked one.
 */
#include "ui/social/friends/FriendsChatPanel.h"

#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"

namespace GameUI {

REGISTER(FriendsChatPanel)

void FriendsChatPanel::OnEnabled() {
  TextChatPanel::OnEnabled();
  Listen(true);
  CleanMsgInput();
}

void FriendsChatPanel::OnDisabled() {
  TextChatPanel::OnDisabled();
  // Listen reaches the link through the manager, so it is skipped once there is no manager.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void FriendsChatPanel::Listen(bool listens) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  SetListening(listens, link.OnPrivateChatMsgReceivedEvent, this, &FriendsChatPanel::AddNewMessageView);
  SetListening(listens, link.OnFriendPrivateMsgSendOpDone, this, &FriendsChatPanel::AddNewMessageView);
  SetListening(listens, link.OnFriendOnlineStatusChangedEvent, this, &FriendsChatPanel::OnFriendOnlineStatusChanged);
}

void FriendsChatPanel::Fill(const Friends::FriendPtr& f) {
  // Filling again with the same user ID keeps a half-written message, unless he is offline.
  // Another friend, or none, clears it.
  if (!Shows(f)) {
    CleanMsgInput();
  }
  // Has to be set before the lines are made, since LineOf takes the other side's name from it.
  _friend = f;
  if (f == nullptr) {
    return;
  }
  UpdateMessageInputState();
  FriendsManager::Instance().NotificationsManager().OnChatWithUserHasBeenSeen(f->UserID());
  std::vector<Line> lines;
  std::ranges::transform(f->Conversation(), std::back_inserter(lines),
                         std::bind_front(&FriendsChatPanel::LineOf, this));
  ShowLines(lines);
}

FriendsChatPanel::Line FriendsChatPanel::LineOf(const Friends::MessagePtr& m) const {
  return MessageLine(m->SenderID, m->SenderID == LocalUser::UserID() ? LocalUser::Name() : _friend->Name(), m->Text);
}

void FriendsChatPanel::AddNewMessageView(const Friends::FriendPtr& f, const Friends::MessagePtr& m) {
  if (Shows(f)) {
    FriendsManager::Instance().NotificationsManager().OnChatWithUserHasBeenSeen(f->UserID());
    AddLine(LineOf(m));
  }
}

void FriendsChatPanel::OnFriendOnlineStatusChanged(const Friends::FriendPtr& f) {
  if (Shows(f)) {
    UpdateMessageInputState();
  }
}

void FriendsChatPanel::UpdateMessageInputState() {
  if (_friend == nullptr) {
    return;
  }
  const bool isOffline = _friend->OnlineStatus() == UserOnlineStatus::Offline;
  if (isOffline) {
    CleanMsgInput();
  }
  _writingState->SetActive(!isOffline);
  _blockedState->SetActive(isOffline);
}

bool FriendsChatPanel::Send(const std::string& text) {
  // Draws nothing itself: the line appears when OnFriendPrivateMsgSendOpDone comes.
  return _friend != nullptr &&
         ConnectionManager::SocialNetworkManager().SendOpSendPrivateChatMessageRequest(_friend->UserID(), text);
}

}  // namespace GameUI
