/*
 * Shows friends, both kinds of friend requests and the chat with the selected friend, and sends
 * commands about them to the social server. While the tab is enabled, the server link's events
 * trigger a redraw from FriendsManager, so the commands themselves don't touch the lists. Each
 * list of users has a selected id, which outlives a refill and decides whom a button acts on. The
 * friends list has to be filled before the chat, because that settles whose conversation is shown.
 */
#include "ui/menu/admin/BattleModesFriendsTab.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "network/realtime/ConnectionManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/social/friends/FindUserPopup.h"

namespace GameUI::BattleModes::Dev {

REGISTER(BattleModesFriendsTab)

using engine::Colour;

namespace {

SocialNetworkManager& Link() {
  return ConnectionManager::SocialNetworkManager();
}

Colour ColourOf(UserOnlineStatus status) {
  switch (status) {
    case UserOnlineStatus::Online:
      return Colour::FromBytes(0x58, 0xD6, 0x8D);
    case UserOnlineStatus::Offline:
      return Colour::White();
    case UserOnlineStatus::InBattle:
      return Colour::FromBytes(0xF5, 0xB0, 0x41);
  }
  // Reached just for a value outside the three cases, which then shows in red.
  return {1, 0, 0, 1};
}

}  // namespace

void BattleModesFriendsTab::OnEnabled() {
  TabView::OnEnabled();
  Listen(true);
  Fill();
}

void BattleModesFriendsTab::OnDisabled() {
  TabView::OnDisabled();
  // Listen reaches the events through ConnectionManager, so unsubscribing is skipped once that has
  // no instance.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void BattleModesFriendsTab::Listen(bool on) {
  SocialNetworkManager& link = Link();
  // One list of events serves both subscribing and unsubscribing, so an event added here is also
  // removed again.
  SetRedrawing(
      on, this, &BattleModesFriendsTab::Fill, link.OnFriendsListInitedOpDone, link.OnFriendInboxRequestAcceptanceOpDone,
      link.OnFriendInboxRequestRejectionOpDone, link.OnFriendRemovalOpDone, link.OnFriendOutboxRequestSendOpDone,
      link.OnOutboxFriendRequestCanceledEvent, link.OnOutboxFriendRequestAcceptedEvent,
      link.OnOutboxFriendRequestRejectedEvent, link.OnInboxFriendRequestReceivedEvent,
      link.OnInboxFriendRequestCanceledEvent, link.OnRemovedFromFriendsEvent, link.OnFriendOnlineStatusChangedEvent);
  // Chat events redraw the conversation alone and leave the user lists and their selections as
  // they are.
  SetRedrawing(on, this, &BattleModesFriendsTab::FillChat, link.OnFriendPrivateMsgSendOpDone,
               link.OnPrivateChatMsgReceivedEvent);
}

// ---- the lists

template <class T>
std::vector<engine::Ref<DevListItem>> BattleModesFriendsTab::FillUsers(const DevListItem::ListRef& list,
                                                                       const std::vector<std::shared_ptr<T>>& users,
                                                                       int& selectedID) {
  std::vector<int> ids;
  std::vector<std::string> texts;
  for (const std::shared_ptr<T>& user : users) {
    ids.push_back(user->UserID());
    texts.push_back(Format("[{0}] {1}", user->UserID(), user->Name()));
  }
  // With ids 7 and 9, a selected 9 stays and a selected 4 becomes 7. An empty list gives 0.
  if (std::ranges::count(ids, selectedID) == 0) {
    selectedID = ids.empty() ? 0 : ids.front();
  }
  // The handler outlives this call, so it takes its own copy of the ids, in the order of the
  // lines. The selected id is captured by reference and has to live as long as the lines do, which
  // is why callers pass fields of this tab and not locals.
  const auto lines = DevListItem::FillList(list, texts, [this, list, ids, &selectedID](std::size_t index) {
    selectedID = ids[index];
    DevListItem::SelectInList(list, index);
    FillChat();
  });
  // The id is now in the list unless the list is empty, and then the index is 0.
  DevListItem::SelectInList(list, std::ranges::find(ids, selectedID) - ids.begin());
  return lines;
}

void BattleModesFriendsTab::Fill() {
  const FriendsManager& people = FriendsManager::Instance();
  if (people.IsInited()) {
    // Line i is coloured by people[i], which relies on that index following the order of
    // AllFriends().
    for (int i = 0; const auto& line : FillUsers(_friendsScroll, people.AllFriends(), _selectedFriend)) {
      line->SetTextColour(ColourOf(people[i++]->OnlineStatus()));
    }
    FillUsers(_inboxScroll, people.InboxFriendRequests(), _selectedInboxRequest);
    FillUsers(_outboxScroll, people.OutboxFriendRequests(), _selectedOutboxRequest);
    FillChat();
  }
  // Set even before the friends have arrived: the ids are still 0 at first, so the buttons start
  // out disabled.
  _removeFriendBtn->SetIsEnabled(_selectedFriend != 0);
  _applyInboxRequestBtn->SetIsEnabled(_selectedInboxRequest != 0);
  _rejectInboxRequestBtn->SetIsEnabled(_selectedInboxRequest != 0);
  _cancelOutboxRequestBtn->SetIsEnabled(_selectedOutboxRequest != 0);
}

void BattleModesFriendsTab::FillChat() {
  std::vector<std::string> texts;
  // Without a partner the texts stay empty, and filling the list with them clears an earlier
  // conversation.
  if (const Friends::FriendPtr partner = FriendsManager::Instance().FindFriend(_selectedFriend)) {
    for (const Friends::MessagePtr& message : partner->Conversation()) {
      texts.push_back(message->Text);
    }
  }
  DevListItem::FillList(_chatScroll, texts);
}

void BattleModesFriendsTab::FillSearchRes(const std::vector<FriendsTempDateManager::Player>& players) {
  std::vector<std::string> texts;
  for (const FriendsTempDateManager::Player& player : players) {
    texts.push_back(Format("[{0}] {1}", player.ID, player.Name));
  }
  DevListItem::FillList(_searchScroll, texts);
}

// ---- commands

void BattleModesFriendsTab::OnApplyInboxFriendRequestBtnClicked() {
  Link().SendOpAcceptFriendRequest(_selectedInboxRequest);
}
void BattleModesFriendsTab::OnRejectInboxFriendRequestBtnClicked() {
  Link().SendOpRejectFriendRequest(_selectedInboxRequest);
}
void BattleModesFriendsTab::OnCancelOutboxFriendRequestBtnClicked() {
  Link().SendOpCancelOutboxFriendRequest(_selectedOutboxRequest);
}
void BattleModesFriendsTab::OnRemoveFriendBtnClicked() {
  Link().SendOpRemoveFriendRequest(_selectedFriend);
}

void BattleModesFriendsTab::OnSendOutboxFriendRequestBtnClicked() {
  // Text that is no number counts as 0, so "abc", "0" and "-5" all send nothing.
  if (const int userID = engine::Parse<int>(_sendFriendRequestUserIDInput->Value()).value_or(0); userID > 0) {
    Link().SendOpAddFriendRequest(userID);
  }
}

// The input is cleared only if the send call returns true. Otherwise the text stays, ready for
// another try.
void BattleModesFriendsTab::OnSubmitChatMessage() {
  if (_selectedFriend == 0) {
    engine::Log::Error("_SelectedFriendItem is null");
  } else if (Link().SendOpSendPrivateChatMessageRequest(_selectedFriend, _chatInput->Value())) {
    _chatInput->SetValue("", false);
    _chatInput->RemoveFocus();
  }
}

void BattleModesFriendsTab::OnSearchBtnClicked() {
  const auto popup = PopupManager::Instance()->ShowPopup<Popups::FindUserPopup>(PopupType::FindUserPopup);
  // The search may answer after this tab has gone, so the callback holds a Ref and tests it before
  // use.
  popup->InitCallbacks([self = engine::Ref<BattleModesFriendsTab>(this)](const PlayerSearch::Players& players) {
    if (self) {
      self->FillSearchRes(players);
    }
  });
}

}  // namespace GameUI::BattleModes::Dev
