#pragma once

#include "engine/ui/Label.h"
#include "social/friends/Friend.h"
#include "ui/social/TextChatPanel.h"

namespace GameUI {

// The conversation with one friend. What it shows counts as seen.
class FriendsChatPanel : public TextChatPanel {
 public:
  // None while it shows nobody.
  const Friends::FriendPtr& Friend() const { return _friend; }
  void Fill(const Friends::FriendPtr& f);
  // Nobody can write to a friend who is offline.
  void UpdateMessageInputState();

 protected:
  bool Send(const std::string& text) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  bool Shows(const Friends::FriendPtr& f) const { return _friend && f && _friend->UserID() == f->UserID(); }
  Line LineOf(const Friends::MessagePtr& m) const;
  void AddNewMessageView(const Friends::FriendPtr& f, const Friends::MessagePtr& m);
  void OnFriendOnlineStatusChanged(const Friends::FriendPtr& f);

  engine::Ref<engine::Object> _writingState;
  engine::Ref<engine::Object> _blockedState;
  Friends::FriendPtr _friend;

  COMPONENT(FriendsChatPanel, TextChatPanel)
  FIELDS(_writingState, _blockedState)
};

}  // namespace GameUI
