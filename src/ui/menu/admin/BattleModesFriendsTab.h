/*
 * Declares a tab that lists a user's friends, requests and messages, and acts on whichever user is
 * selected. Besides its widgets it keeps just three user ids, and what it lists is read again from
 * the managers at each redraw. Enabling the tab subscribes and fills it, and disabling it
 * unsubscribes.
 */
#pragma once

#include "social/friends/FriendsTempDateManager.h"
#include "ui/framework/windows/TabView.h"
#include "ui/menu/admin/DevListItem.h"

namespace engine {
// Forward declarations are enough for the Refs below. The source file includes the full types.
class Button;
class TextInput;
}  // namespace engine

namespace GameUI::BattleModes::Dev {

// Friends, their requests and their chat, by user ids.
class BattleModesFriendsTab : public TabView {
 public:
  void OnApplyInboxFriendRequestBtnClicked();
  void OnRejectInboxFriendRequestBtnClicked();
  void OnCancelOutboxFriendRequestBtnClicked();
  // Takes the user id from its input field, not from a selection as the four buttons above and
  // below do.
  void OnSendOutboxFriendRequestBtnClicked();
  void OnRemoveFriendBtnClicked();
  void OnSubmitChatMessage();
  void OnSearchBtnClicked();
  void FillSearchRes(const std::vector<FriendsTempDateManager::Player>& players);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Has to be called in pairs: true on enabling, false on disabling.
  void Listen(bool on);
  // Sets the buttons last, because filling the lists can change the selected ids.
  void Fill();
  // Reads _selectedFriend, so that id must be settled first.
  void FillChat();
  // Keeps the selection while that user is in the list; else the first is selected.
  template <class T>
  std::vector<engine::Ref<DevListItem>> FillUsers(const DevListItem::ListRef& list,
                                                  const std::vector<std::shared_ptr<T>>& users, int& selectedID);

  DevListItem::ListRef _friendsScroll;
  DevListItem::ListRef _chatScroll;
  DevListItem::ListRef _inboxScroll;
  DevListItem::ListRef _outboxScroll;
  DevListItem::ListRef _searchScroll;
  engine::Ref<engine::Button> _applyInboxRequestBtn;
  engine::Ref<engine::Button> _rejectInboxRequestBtn;
  engine::Ref<engine::Button> _cancelOutboxRequestBtn;
  engine::Ref<engine::Button> _removeFriendBtn;
  engine::Ref<engine::TextInput> _chatInput;
  engine::Ref<engine::TextInput> _sendFriendRequestUserIDInput;

  // User ids; 0 in an empty list, whose buttons are disabled.
  int _selectedFriend = 0;
  int _selectedInboxRequest = 0;
  int _selectedOutboxRequest = 0;

  COMPONENT(BattleModesFriendsTab, TabView)
  FIELDS(_friendsScroll, _chatScroll, _inboxScroll, _outboxScroll, _searchScroll, _applyInboxRequestBtn,
         _rejectInboxRequestBtn, _cancelOutboxRequestBtn, _removeFriendBtn, _chatInput, _sendFriendRequestUserIDInput)
  METHODS(OnApplyInboxFriendRequestBtnClicked, OnRejectInboxFriendRequestBtnClicked,
          OnCancelOutboxFriendRequestBtnClicked, OnSendOutboxFriendRequestBtnClicked, OnRemoveFriendBtnClicked,
          OnSubmitChatMessage, OnSearchBtnClicked)
};

}  // namespace GameUI::BattleModes::Dev
