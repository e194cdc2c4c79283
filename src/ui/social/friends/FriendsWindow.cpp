/*
 * Ties the list of friends to the tabs beside it. A click in the list fills the chat tab and
 * brings it to the front, and the chat tab itself decides between the conversation and a hint. The
 * window and the chat tab listen to the link only while they are enabled, so both bring themselves
 * up to date when they are enabled again. Counters of requests and messages, and the look for a
 * link that is up or down, belong to the window.
 */
#include "ui/social/friends/FriendsWindow.h"

#include "engine/ui/Button.h"
#include "network/realtime/ConnectionManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/widgets/SmallNotificationView.h"
#include "ui/social/friends/FriendsChatPanel.h"
#include "ui/social/friends/FriendsListPanel.h"
#include "ui/social/friends/FriendsWindowSearchTab.h"
#include "ui/social/squads/SquadWindow.h"

namespace GameUI {

// The chat, or why there is none.
class FriendsWindowChatTab : public TabView {
 public:
  // With somebody who is no friend any more, nobody is chosen.
  void Fill(const Friends::FriendPtr& f) {
    const FriendsManager& people = FriendsManager::Instance();
    // Looked up anew by ID, which gives the manager's present object, or none if the friendship
    // has ended. Through Refill, f is the panel's own pointer, so it is read here, before the
    // panel gets another.
    const Friends::FriendPtr present = f != nullptr ? people.FindFriend(f->UserID()) : nullptr;
    // With 0 friends the first message shows, with 3 friends and nobody chosen the second, and
    // with one of them chosen the chat.
    _addFriendsToUseChatWarningMsg->SetActive(people.FriendsCount() == 0);
    _selectAnyFriendToUseChatMsg->SetActive(people.FriendsCount() > 0 && present == nullptr);
    _chatPanel->Owner().SetActive(present != nullptr);
    // Called with none as well, so that the panel forgets a former friend and the next Refill
    // doesn't bring him back.
    _chatPanel->Fill(present);
  }

 protected:
  void OnEnabled() override {
    TabView::OnEnabled();
    Listen(true);
    // Friends may have come or gone while the tab wasn't listening.
    Refill();
  }

  void OnDisabled() override {
    TabView::OnDisabled();
    if (ConnectionManager::HasInstance()) {
      Listen(false);
    }
  }

 private:
  void Refill() { Fill(_chatPanel->Friend()); }

  void Listen(bool listens) {
    SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
    SetRedrawing(listens, this, &FriendsWindowChatTab::Refill, link.OnFriendRemovalOpDone,
                 link.OnRemovedFromFriendsEvent, link.OnOutboxFriendRequestAcceptedEvent,
                 link.OnFriendsListInitedOpDone);
  }

  engine::Ref<FriendsChatPanel> _chatPanel;
  engine::Ref<engine::Object> _addFriendsToUseChatWarningMsg;
  engine::Ref<engine::Object> _selectAnyFriendToUseChatMsg;

  COMPONENT(FriendsWindowChatTab, TabView)
  FIELDS(_chatPanel, _addFriendsToUseChatWarningMsg, _selectAnyFriendToUseChatMsg)
};

REGISTER(FriendsWindowChatTab)
REGISTER(FriendsWindow)

void FriendsWindow::OnCreated() {
  TabsWindowBase::OnCreated();
  // Done once at creation, so the list has its handler before a row is clicked.
  _friendsListPanel->InitCallbacks(std::bind_front(&FriendsWindow::OnFriendClickedHandler, this));
}

void FriendsWindow::OnEnabled() {
  TabsWindowBase::OnEnabled();
  // The exchange stands first, so the flag falls at the first showing even if there are friends. A
  // player who loses his last friend later isn't sent to the search when he opens this window
  // again.
  if (std::exchange(_isFirstShowing, false) && FriendsManager::Instance().FriendsCount() < 1) {
    ShowTabByType<FriendsWindowSearchTab>();
  }
  Listen(true);
  // Events that came while the window was disabled were missed, so the state and the counters are
  // read afresh.
  ShowLinkState();
  FillCounters();
  _createSquadBtn->SetIsEnabled(SquadWindow::IsOpenToLocalUser());
}

void FriendsWindow::OnDisabled() {
  TabsWindowBase::OnDisabled();
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void FriendsWindow::Listen(bool listens) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  SetRedrawing(listens, this, &FriendsWindow::ShowLinkState, link.OnConnectedEvent);
  SetRedrawing(listens, this, &FriendsWindow::FillCounters, link.OnFriendsListInitedOpDone,
               FriendsManager::Instance().NotificationsManager().OnSomeChangesOccurred);
}

void FriendsWindow::FillCounters() {
  FriendsManager& people = FriendsManager::Instance();
  _requestsNotificationView->SetCount(people.InboxFriendRequestsCount());
  _messageNotificationView->SetCount(people.NotificationsManager().GetNewMessagesCount());
}

void FriendsWindow::ShowLinkState() {
  const bool isUp = ConnectionManager::SocialNetworkManager().Connected();
  _activeState->SetActive(isUp);
  _inactiveState->SetActive(!isUp);
}

void FriendsWindow::OnFriendClickedHandler(const Friends::FriendPtr& f) {
  // The friend is handed over before the tab is shown: enabling the tab runs its Refill, which
  // takes the friend from the panel and would otherwise find the previous one.
  _chatTab->Fill(f);
  if (ActiveTab() != _chatTab) {
    ShowTab(_chatTab);
  }
}

void FriendsWindow::OnCreateSquadBtnClicked() {
  // Without a callback, since no friend was noted for an invitation, unlike in the menu of the
  // list.
  SquadWindow::Open();
}

}  // namespace GameUI
