/*
 * Looks up players by name on the web server and offers to ask them to be friends. Search sends
 * the request and puts up a waiting popup, and the answer is read, filtered and drawn as rows. An
 * answer or a failure counts only if it belongs to the latest search. The rows then live on their
 * own: they follow the events of the link to decide whether their player can be asked.
 */
#include "ui/social/friends/FriendsWindowSearchTab.h"

#include "boot/accounts/AuthorizeFacebook.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "network/web/Ajax.h"
#include "platform/social_platforms/FacebookWrapper.h"
#include "profile/LocalUser.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/social/friends/PlayerSearch.h"
#include "ui/social/profile/PlayerInfoWindow.h"

using engine::Localisation;
using engine::Ref;

namespace GameUI {

// A player who was found. The row keeps his ID alone and asks the FriendsManager about him
// whenever the button has to be set.
class FriendsWindowSearchTabScrollItem : public engine::Component {
 public:
  void Fill(const FriendsTempDateManager::Player& user) {
    _userID = user.ID;
    _nameLabel->SetText(user.Name);
    _idLabel->SetText(Format("ID: {0}", user.ID));
    _lvlLabel->SetText(std::to_string(user.Level));
    // Needed here besides OnEnabled, since a row that is already enabled may be given another
    // player.
    UpdateButton();
  }

  void OnAddToFriendBtnClicked() {
    // The button goes off in two cases: the player can't be asked any more, and then nothing is
    // sent, or the request went out. If sending fails, it stays on for another try.
    if (!CanBeAsked() || ConnectionManager::SocialNetworkManager().SendOpAddFriendRequest(_userID)) {
      _addToFriendBtn->SetIsEnabled(false);
    }
  }
  void OnFriendItemClicked() { PlayerInfoWindow::Open(_userID); }

 protected:
  void OnEnabled() override {
    engine::Component::OnEnabled();
    Listen(true);
    // Catches up with the events that came while the row was disabled.
    UpdateButton();
  }
  void OnDisabled() override {
    engine::Component::OnDisabled();
    if (ConnectionManager::HasInstance()) {
      Listen(false);
    }
  }

 private:
  // A request that was declined, or lost with the link, can be made again.
  void Listen(bool listens) {
    SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
    SetRedrawing(listens, this, &FriendsWindowSearchTabScrollItem::UpdateButton, link.OnFriendsListInitedOpDone,
                 link.OnOutboxFriendRequestRejectedEvent, link.OnInboxFriendRequestReceivedEvent,
                 link.OnInboxFriendRequestCanceledEvent, link.OnFriendRemovalOpDone, link.OnRemovedFromFriendsEvent);
  }
  bool CanBeAsked() const { return FriendsManager::Instance().CanSendFriendRequest(_userID); }
  void UpdateButton() { _addToFriendBtn->SetIsEnabled(CanBeAsked()); }

  Ref<engine::Label> _nameLabel;
  Ref<engine::Label> _idLabel;
  Ref<engine::Label> _lvlLabel;
  Ref<engine::Button> _addToFriendBtn;
  int _userID = 0;

  COMPONENT(FriendsWindowSearchTabScrollItem, engine::Component)
  FIELDS(_nameLabel, _idLabel, _lvlLabel, _addToFriendBtn)
  METHODS(OnAddToFriendBtnClicked, OnFriendItemClicked)
};

REGISTER(FriendsWindowSearchTabScrollItem)
REGISTER(FriendsWindowSearchTab)

void FriendsWindowSearchTab::OnCreated() {
  TabView::OnCreated();
  // What stands here before the first search: the invitation through Facebook for those who are
  // logged in there, else the plain hint.
  SetTabViewState(FacebookWrapper::IsLoggedIn() ? ViewState::EmptyAddNewFriendsWithFacebook
                                                : ViewState::EmptyAddNewFriends);
}

void FriendsWindowSearchTab::OnEnabled() {
  TabView::OnEnabled();
  _queryInput->SetPlaceholder(Localisation::Translate("Gui/txtFriendFindNotification"));
}

void FriendsWindowSearchTab::SetTabViewState(ViewState vs) {
  // Each object belongs to one state, so a single one of the four is on at a time.
  _addNewFriendsNotification->SetActive(vs == ViewState::EmptyAddNewFriends);
  _inviteFriendsFromFacebookNotification->SetActive(vs == ViewState::EmptyAddNewFriendsWithFacebook);
  _nothingHasBeenFoundNotification->SetActive(vs == ViewState::EmptyNothingHasBeenFound);
  _results.Rows->Owner().SetActive(vs == ViewState::NotEmpty);
}

bool FriendsWindowSearchTab::Search(const std::string& name) {
  const AjaxRequestPtr request = PlayerSearch::MakeRequest(name);
  // Leaves before anything is changed, so a blank name puts up no popup and OnFindBtnClicked keeps
  // its button enabled.
  if (request == nullptr) {
    return false;
  }
  // Lowered before the request is made and the popup starts to ask for it.
  _isSearchingComplere = false;
  // The same search may be open since before a battle.
  const AjaxRequestPtr pending = Ajax::Request(request);
  SetListening(true, pending->OnComplete, this, &Self::OnSearchCompleted);
  // Both kinds of failure just end the waiting and free the button. The earlier results stay on
  // screen.
  SetListening(true, pending->OnError, this, &Self::OnSearchEnded);
  SetListening(true, pending->OnFail, this, &Self::OnSearchEnded);
  // From here on, older requests fail IsLastSearch. The pointer is weak, so the tab doesn't keep
  // the request alive.
  _lastSearch = pending;
  // The condition turns false when the search ends or when the tab itself is gone, so the popup
  // can't outlive either.
  Popups::WaitingPopup::ShowPopupWhile([self = Ref<Self>(this)] { return self && !self->_isSearchingComplere; }, 300);
  return true;
}

void FriendsWindowSearchTab::OnSearchEnded(const std::string&, AjaxRequest& request) {
  if (IsLastSearch(request)) {
    _isSearchingComplere = true;
    _searchBtn->SetIsEnabled(true);
  }
}

void FriendsWindowSearchTab::OnSearchCompleted(const std::string& answer, AjaxRequest& request) {
  // If the player searches for "Ann" and then for "Bob", a late answer for "Ann" changes nothing.
  if (!IsLastSearch(request)) {
    return;
  }
  // Ends the waiting before the answer is read, so an unreadable one can't leave the popup up.
  OnSearchEnded(answer, request);
  PlayerSearch::Players players;
  try {
    // players is still empty here, so a refusal by the server gives an empty list. So does an
    // error thrown while reading, and both end as nothing found.
    players = PlayerSearch::ReadAnswer(answer).value_or(players);
  } catch (const engine::Error& error) {
    engine::Log::Warning("[FriendsWindowSearchTab.OnSearchCompleted] " + error.Message());
  }
  // Takes out the player himself and those he can't ask. If five are found, among them himself and
  // one who can't be asked, three rows remain, and if nobody remains it counts as nothing found.
  std::erase_if(players, [](const FriendsTempDateManager::Player& player) {
    return player.ID == LocalUser::UserID() || !FriendsManager::Instance().CanSendFriendRequest(player.ID);
  });
  SetTabViewState(players.empty() ? ViewState::EmptyNothingHasBeenFound : ViewState::NotEmpty);
  _results.Fill<FriendsWindowSearchTabScrollItem>(players, [](auto& row, const auto& player) { row.Fill(player); });
}

void FriendsWindowSearchTab::OnInviteFacebookFriendsBtnClicked() {
  // The name of the game is translated by itself and then put into the translated invitation.
  SocialPlatformAuthorizations::AuthorizeFacebook::Instance().InviteFriendsToGame(engine::ReplaceAll(
      Localisation::Translate("Friends/txtInvitation"), "{[GAME]}", Localisation::Translate("Gui/txtGameName")));
}

}  // namespace GameUI
