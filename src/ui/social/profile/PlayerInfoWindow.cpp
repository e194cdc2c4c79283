/*
 * Loads the record of one player and spreads it over two tabs, the profile and the weapons.
 * LoadAndFill asks StatisticManager and passes the answer to Fill, which decides whether the
 * record counts as missed and sets up buttons and panels accordingly. While the window is enabled
 * it also listens for later updates of the same record and for friend events, which redraw the
 * friend button alone. The fields _lastViewedUserID and _awaitedUserID tell which player is shown
 * and which is still being loaded.
 */
#include "ui/social/profile/PlayerInfoWindow.h"

#include "engine/ui/LocalisedLabel.h"
#include "foundation/Listening.h"
#include "network/realtime/ConnectionManager.h"
#include "platform/social_platforms/BaseSocialPlatform.h"
#include "profile/LocalUser.h"
#include "progression/StatisticManager.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/medals/BattleRewardsWindow.h"
#include "ui/social/profile/ProfileInfoPanel.h"
#include "ui/social/profile/ProfileWpnInfoPanel.h"

namespace GameUI {

REGISTER(PlayerInfoWindow)

void PlayerInfoWindow::Open(int userID) {
  WindowsManager::Instance()->Show(WindowType::PlayerInfo).Cast<PlayerInfoWindow>()->LoadAndFill(userID);
}

void PlayerInfoWindow::LoadAndFill(int userID) {
  const engine::Ref<PlayerInfoWindow> self(this);
  _updateOnEnable = false;
  // Set before View, since the callback compares against it and may run before View returns. An
  // answer overtaken by a later request is dropped: after asking for 7 and then 9, the one for 7
  // finds 9 here and does nothing.
  _awaitedUserID = userID;
  const bool isThere = StatisticManager::Instance().View(userID, [self, userID](const StatisticManager::Rating& ur) {
    if (self && self->_awaitedUserID == userID) {
      self->_awaitedUserID = 0;
      self->Fill(userID, ur);
    }
  });
  if (!isThere) {
    // The popup's condition turns false once the answer is taken or the window is gone.
    Popups::WaitingPopup::ShowPopupWhile([self] { return self && self->_awaitedUserID != 0; }, 300);
  }
}

void PlayerInfoWindow::Fill(int userID, const StatisticManager::Rating& ur) {
  // IsOwn compares this field, so it has to be set before the lines below ask.
  _lastViewedUserID = userID;
  // What of his own record is missing, the game knows anyway.
  _missedNote->SetActive(ur == nullptr || (ur->UserID() != userID && !IsOwn()));
  const bool hasPlatform = IsOwn() && SocialPlatforms::BaseSocialPlatform::IsAvailable();
  _googlePlayBtn->SetActive(hasPlatform);
  _achievementBtn->SetActive(hasPlatform);
  _medalsBtn->SetActive(!IsMissed());
  FillAddToFriendsBtn();
  // IsMissed reads the note switched above. Where it is false, ur isn't null and may be
  // dereferenced.
  if (!IsMissed()) {
    _profileInfoPanel->Fill(ur, IsOwn());
    _profileWpnInfPanel->FillWeapons(ur->WeaponStat());
  }
  ShowProfileTab();
}

bool PlayerInfoWindow::IsOwn() const {
  return _lastViewedUserID == LocalUser::UserID();
}

void PlayerInfoWindow::OnEnabled() {
  WindowBase::OnEnabled();
  // After a hiding, the last player is loaded afresh. The first enabling skips this, as OnDisabled
  // hasn't set the flag yet.
  if (_updateOnEnable && _lastViewedUserID > 0) {
    LoadAndFill(_lastViewedUserID);
  }
  Listen(true);
  if (_lastViewedUserID > 0 && IsOwn()) {
    StatisticManager::Instance().Refresh();  // his battles haven't told all of it
  }
}

void PlayerInfoWindow::OnDisabled() {
  WindowBase::OnDisabled();
  _updateOnEnable = true;
  // Listen goes through ConnectionManager for the friend events, so it needs an instance.
  if (ConnectionManager::HasInstance()) {
    Listen(false);
  }
}

void PlayerInfoWindow::Listen(bool listens) {
  SetListening(listens, StatisticManager::OnUserHasBeenUpdatedEvent, this, &PlayerInfoWindow::OnUserHasBeenUpdated);
  SocialNetworkManager& link = ConnectionManager::SocialNetworkManager();
  SetRedrawing(listens, this, &PlayerInfoWindow::FillAddToFriendsBtn, link.OnFriendsListInitedOpDone,
               link.OnFriendInboxRequestAcceptanceOpDone, link.OnFriendInboxRequestRejectionOpDone,
               link.OnFriendRemovalOpDone, link.OnFriendOutboxRequestSendOpDone,
               link.OnOutboxFriendRequestAcceptedEvent, link.OnOutboxFriendRequestRejectedEvent,
               link.OnOutboxFriendRequestCanceledEvent, link.OnInboxFriendRequestReceivedEvent,
               link.OnInboxFriendRequestCanceledEvent, link.OnRemovedFromFriendsEvent);
}

void PlayerInfoWindow::FillAddToFriendsBtn() {
  const FriendsManager& friends = FriendsManager::Instance();
  const bool canAsk = friends.CanSendFriendRequest(_lastViewedUserID);
  // Needs _lastViewedUserID and the missed note to be up to date, which is why Fill calls this
  // after setting both.
  _addToFriendsBtn._mainGO->SetActive(_lastViewedUserID > 0 && !IsOwn() && !IsMissed());
  _addToFriendsBtn._addState->SetActive(canAsk);
  _addToFriendsBtn._alreadyInFriendsState->SetActive(!canAsk);
  _addToFriendsBtn._stateLabel->SetTerm(friends.IsFriend(_lastViewedUserID)           ? "Profile/txtFriend"
                                        : friends.HaveInboxRequest(_lastViewedUserID) ? "Profile/txtAsksYou"
                                                                                      : "Profile/txtAsked");
}

void PlayerInfoWindow::OnUserHasBeenUpdated(const StatisticManager::Rating& ur) {
  // While a load is awaited its own callback does the filling, and updates about other players
  // don't concern this window.
  if (_awaitedUserID != 0 || ur->UserID() != _lastViewedUserID) {
    return;
  }
  // A record that was missed needs the full Fill to bring the panels and buttons back. Otherwise
  // the panels alone are refilled, so the player stays on the tab he has open.
  if (IsMissed()) {
    Fill(_lastViewedUserID, ur);
  } else {
    _profileInfoPanel->Fill(ur, IsOwn());
    _profileWpnInfPanel->FillWeapons(ur->WeaponStat());
  }
}

void PlayerInfoWindow::ShowTab(bool ofWeapons) {
  // For a missed record both panels stay hidden, yet the tab buttons still show which one is
  // selected.
  _profileInfoPanel->Owner().SetActive(!ofWeapons && !IsMissed());
  _profileWpnInfPanel->Owner().SetActive(ofWeapons && !IsMissed());
  _profileInfoTabBtn.SetSelectedState(!ofWeapons);
  _profileInfoWpnTabBtn.SetSelectedState(ofWeapons);
}

void PlayerInfoWindow::OnAddToFriendsBtnClicked() {
  // Asked again at the click, since the friend state may have changed after the button was drawn.
  if (!IsOwn() && FriendsManager::Instance().CanSendFriendRequest(_lastViewedUserID)) {
    ConnectionManager::SocialNetworkManager().SendOpAddFriendRequest(_lastViewedUserID);
  }
}

void PlayerInfoWindow::OnGooglePlayBtnClicked() {
  SocialPlatformFactory::Get().ShowLeaderboardsUI();
}

void PlayerInfoWindow::OnAchievementsBtnClicked() {
  SocialPlatformFactory::Get().ShowAchievementsUI();
}

void PlayerInfoWindow::OnShowMedalsWindowbtnClicked() {
  const auto rewards = WindowsManager::Instance()->Show(WindowType::BattleRewards).Cast<BattleRewardsWindow>();
  IsOwn() ? rewards->FillLocalUser() : rewards->FillUser(_lastViewedUserID);
}

}  // namespace GameUI
