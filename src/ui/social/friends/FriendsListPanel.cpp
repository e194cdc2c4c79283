/*
 * Draws the friends as two groups of rows, and lets the player choose one for the chat or open a
 * menu of actions on him. Fill forgets the earlier order and scrolls back to the start, while
 * UpdateRows redraws after single changes and builds on the order already shown. A click on a row
 * goes through the panel to the handler from InitCallbacks, and the settings button of a row opens
 * the one menu that the rows share. The choice is kept as a user ID, so it doesn't depend on a row
 * or a friend object.
 */
#include "ui/social/friends/FriendsListPanel.h"

#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Tween.h"
#include "engine/ui/UI.h"
#include "network/realtime/ConnectionManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/BaseSideActionMenu.h"
#include "ui/social/BaseUsersListPanelScrollItem.h"
#include "ui/social/profile/PlayerInfoWindow.h"
#include "ui/social/squads/SquadWindow.h"

using engine::Localisation;
using engine::Ref;
using Friends::FriendPtr;

namespace GameUI {

class FriendsListPanelScrollItem : public BaseUsersListPanelScrollItem {
 public:
  using Handler = FriendsListPanel::ClickHandler;

  // Given anew with each fill of the row, before the friend himself.
  void InitCallbacks(Handler onItemClicked, Handler onSettingsBtnClicked) {
    _onItemClicked = std::move(onItemClicked);
    _onSettingsBtnClicked = std::move(onSettingsBtnClicked);
  }
  void Fill(const FriendPtr& f) {
    _friendData = f;
    _nameLabel->SetText(f->Name());
    UpdateMemberStatus(f->OnlineStatus(), false);
  }
  void SetSelectedState(bool selected) { _selectedState->SetActive(selected); }
  void UpdateUnreadMessageMarkerState(bool visible) { _msgMarker->SetActive(visible); }

  // With copies, since the click fills the row anew.
  void OnItemClicked() override { Handler{_onItemClicked}(FriendPtr(_friendData)); }
  // Leads to the menu, which keeps its own pointer to the friend and fills no row.
  void OnSettingsBtnClicked() { _onSettingsBtnClicked(_friendData); }

 private:
  Ref<engine::Object> _msgMarker;
  Ref<engine::Object> _selectedState;
  FriendPtr _friendData;
  Handler _onItemClicked;
  Handler _onSettingsBtnClicked;

  COMPONENT(FriendsListPanelScrollItem, BaseUsersListPanelScrollItem)
  FIELDS(_msgMarker, _selectedState)
  METHODS(OnSettingsBtnClicked)
};

// One menu serves the whole list, so the friend it acts on is the one from the last Show. Before
// the first Show there is none, and the buttons do nothing.
class FriendActionMenu : public Additional::BaseSideActionMenu {
 public:
  void Show(const FriendPtr& f) {
    _friend = f;
    _userNameLabel->SetText(f->Name());
    // Worked out at the moment of showing: an invitation needs a friend who isn't offline and a
    // squad window that is open to the player.
    _squadBtn->SetIsEnabled(f->OnlineStatus() != UserOnlineStatus::Offline && SquadWindow::IsOpenToLocalUser());
    BaseSideActionMenu::Show();
  }

  void OnProfileBtnClicked() {
    if (_friend == nullptr) {
      return;
    }
    PlayerInfoWindow::Open(_friend->UserID());
    Hide();
  }

  void OnSquadBtnClicked() {
    if (_friend == nullptr) {
      return;
    }
    // The friend is noted before the window opens, so that the note is there by the time a squad
    // is created. The callback handed to Open takes the note back.
    SquadController::Instance().SetInviteFriendOnSquadCreated(_friend);
    SquadWindow::Open([] { SquadController::Instance().SetInviteFriendOnSquadCreated(nullptr); });
    Hide();
  }

  void OnRemoveFriendsBtnClicked() {
    if (_friend == nullptr) {
      return;
    }
    Hide();
    const std::string terms = "Gui/doYouReallyWantToRemoveFriend_";
    const auto prompt = PopupManager::Instance()->ShowPopup<Popups::PromptPopup>(PopupType::PromptPopup);
    // The name is escaped because the text may carry markup: signs in a name that look like a tag
    // are then shown as they are. The replacement comes after the translation, so each language
    // can put "{[NAME]}" where it likes.
    prompt->FillWithText(Localisation::Translate(terms + "title"),
                         engine::ReplaceAll(Localisation::Translate(terms + "desc"), "{[NAME]}",
                                            engine::UI::EscapeMarkup(_friend->Name())));
    prompt->FillButtonsWithLocalization(terms + "confirmBtn", terms + "cancelBtn");
    prompt->SetBtnsSprites("BtnRedLeave", "BtnYellowCraft");
    // Takes the ID by value, since the menu may show another friend by the time the prompt is
    // answered. The friendship is checked again for the same reason: he may have gone from the
    // list while the prompt was open, and then no request is sent.
    prompt->AddDestroyEventListener([userID = _friend->UserID()](const std::string& result, const std::any&) {
      if (result == Popups::PromptPopup::YES_BTN_CLICKED && FriendsManager::Instance().IsFriend(userID)) {
        ConnectionManager::SocialNetworkManager().SendOpRemoveFriendRequest(userID);
      }
    });
  }

 private:
  Ref<engine::Label> _userNameLabel;
  Ref<engine::Button> _squadBtn;
  FriendPtr _friend;

  COMPONENT(FriendActionMenu, Additional::BaseSideActionMenu)
  FIELDS(_userNameLabel, _squadBtn)
  METHODS(OnProfileBtnClicked, OnSquadBtnClicked, OnRemoveFriendsBtnClicked)
};

REGISTER(FriendsListPanelScrollItem)
REGISTER(FriendActionMenu)
REGISTER(FriendsListPanel)

void FriendsListPanel::OnEnabled() {
  engine::Component::OnEnabled();
  // Before the list has arrived there is nothing to draw, and OnFriendsListInitedOpDone calls Fill
  // later.
  if (FriendsManager::Instance().IsInited()) {
    Fill();
  }
  Listen(true);
}

void FriendsListPanel::OnDisabled() {
  engine::Component::OnDisabled();
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void FriendsListPanel::Listen(bool listens) {
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  // The arrival of the whole list starts the table afresh. The events below change single friends
  // or counts, so they go to UpdateRows and don't send the player back to the start of the list.
  SetRedrawing(listens, this, &FriendsListPanel::Fill, link.OnFriendsListInitedOpDone);
  SetRedrawing(listens, this, &FriendsListPanel::UpdateRows, link.OnFriendOnlineStatusChangedEvent,
               link.OnRemovedFromFriendsEvent, link.OnFriendRemovalOpDone, link.OnFriendInboxRequestAcceptanceOpDone,
               link.OnOutboxFriendRequestAcceptedEvent,
               FriendsManager::Instance().NotificationsManager().OnSomeChangesOccurred);
}

void FriendsListPanel::Fill() {
  if (!FriendsManager::Instance().IsInited()) {
    return engine::Log::Error("ERROR! [FriendsListPanel.Fill] FriendsManager is not inited!");
  }
  // With nothing remembered, KeepPlaces has no earlier places to hold on to.
  _online.Shown.clear();
  _offline.Shown.clear();
  UpdateRows();
  _mainTable.View->ResetPosition();
}

void FriendsListPanel::UpdateRows() {
  const FriendsManager& people = FriendsManager::Instance();
  // A friend who was removed can't stay chosen. 0 stands for nobody.
  if (!people.IsFriend(_selectedUserID)) {
    _selectedUserID = 0;
  }
  std::vector<FriendPtr> online;
  std::vector<FriendPtr> offline;
  // Any status but Offline puts a friend into the first group, so with statuses of online, in
  // battle and offline the groups get two and one.
  for (const FriendPtr& f : people.AllFriends()) {
    (f->OnlineStatus() == UserOnlineStatus::Offline ? offline : online).push_back(f);
  }
  FillGroup(_online, std::move(online));
  FillGroup(_offline, std::move(offline));
  _noFriendsTextGO->SetActive(people.FriendsCount() == 0);
  // The rows are laid out first, because the bounds of the scrolling depend on the room they take.
  _mainTable.Rows->Reposition();
  _mainTable.View->RestrictWithinBounds(true);
}

void FriendsListPanel::FillGroup(Group& group, std::vector<FriendPtr> friends) {
  // Shown goes in with the order of the last drawing and comes out with the friends to draw now.
  // The rows and the count below are both made from it.
  KeepPlaces(group.Shown, std::move(friends));
  FillRows<FriendsListPanelScrollItem>(
      *group.Grid, group.Shown, [this](FriendsListPanelScrollItem& row, const FriendPtr& f) {
        row.InitCallbacks(std::bind_front(&FriendsListPanel::OnFriendItemClicked, this),
                          [this](const FriendPtr& chosen) { _actionMenu->Show(chosen); });
        row.Fill(f);
        row.SetSelectedState(f->UserID() == _selectedUserID);
        row.UpdateUnreadMessageMarkerState(
            FriendsManager::Instance().NotificationsManager().GetNewMessagesCount(f->UserID()) > 0);
      });
  group.CountLabel->SetText(Format("({0})", group.Shown.size()));
  // With three friends the header reads "(3)". With none the whole header is hidden, not just the
  // number.
  group.CountLabel->Owner().Parent()->SetActive(!group.Shown.empty());
}

void FriendsListPanel::OnFriendItemClicked(const FriendPtr& f) {
  // The handler comes first: in FriendsWindow it fills the chat, which reports the messages as
  // seen, so the redraw below can already drop the unread marker. The redraw also moves the
  // selection from the old row to the new one.
  _onFriendClickedHandler(f);
  _selectedUserID = f->UserID();
  UpdateRows();
}

}  // namespace GameUI
