/*
 * Declares the window that holds the list of friends and passes the one clicked there to the chat
 * tab. It also shows two counters, whether the link is up, and a button that leads to the squads.
 */
#pragma once

#include "social/friends/FriendsNotificationsManager.h"
#include "ui/framework/windows/TabsWindowBase.h"

class SmallNotificationView;

namespace engine {
class Button;
}

namespace GameUI {

class FriendsListPanel;
// Defined in the .cpp, so this header can hold just a reference to it.
class FriendsWindowChatTab;

// The friends beside three tabs: the chat, the requests and the search.
class FriendsWindow : public TabsWindowBase {
 public:
  void OnCreateSquadBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Listen(bool listens);
  void FillCounters();
  void ShowLinkState();
  // Bound to the list in OnCreated.
  void OnFriendClickedHandler(const Friends::FriendPtr& f);

  engine::Ref<SmallNotificationView> _messageNotificationView;
  engine::Ref<SmallNotificationView> _requestsNotificationView;
  engine::Ref<FriendsListPanel> _friendsListPanel;
  engine::Ref<FriendsWindowChatTab> _chatTab;
  engine::Ref<engine::Button> _createSquadBtn;
  engine::Ref<engine::Object> _activeState;
  engine::Ref<engine::Object> _inactiveState;
  // Falls at the first OnEnabled and never rises again, so the jump to the search tab can happen
  // once in the life of this window.
  bool _isFirstShowing = true;

  COMPONENT(FriendsWindow, TabsWindowBase)
  FIELDS(_messageNotificationView, _requestsNotificationView, _friendsListPanel, _chatTab, _createSquadBtn,
         _activeState, _inactiveState)
  METHODS(OnCreateSquadBtnClicked)
};

}  // namespace GameUI
