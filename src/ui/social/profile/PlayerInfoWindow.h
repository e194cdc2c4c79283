/*
 * Declares the window that shows a player's record on two tabs. Open and LoadAndFill start a load,
 * and its answer goes through Fill, which settles what the player may see. Whether the record was
 * missed isn't kept in a field of its own: the active state of _missedNote is that state.
 */
#pragma once

#include "ui/framework/windows/WindowBase.h"
#include "ui/progression/SelectableTab.h"

namespace engine {
class LocalisedLabel;
}
namespace Ratings {
class UserRatingAdvanced;
}

namespace GameUI {

class ProfileInfoPanel;
class ProfileWpnInfoPanel;

// The profile of any player, and what he did with each weapon.
class PlayerInfoWindow : public WindowBase {
 public:
  // Shows the window with this player.
  static void Open(int userID);
  // Also replaces a load still under way, whose answer is then ignored.
  void LoadAndFill(int userID);

  void ShowProfileTab() { ShowTab(false); }
  void ShowWeaponsTab() { ShowTab(true); }
  void OnAddToFriendsBtnClicked();
  void OnGooglePlayBtnClicked();
  void OnAchievementsBtnClicked();
  void OnShowMedalsWindowbtnClicked();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct AddToFriendsButton {
    engine::Ref<engine::Object> _mainGO;
    engine::Ref<engine::Object> _addState;
    engine::Ref<engine::Object> _alreadyInFriendsState;  // or asked
    engine::Ref<engine::LocalisedLabel> _stateLabel;
    FIELDS(_mainGO, _addState, _alreadyInFriendsState, _stateLabel)
  };

  void Listen(bool listens);
  // A null ur, or another player's record, counts as missed; only the local player's own window
  // accepts a record with a different id.
  void Fill(int userID, const std::shared_ptr<const Ratings::UserRatingAdvanced>& ur);
  void OnUserHasBeenUpdated(const std::shared_ptr<const Ratings::UserRatingAdvanced>& ur);
  void FillAddToFriendsBtn();
  void ShowTab(bool ofWeapons);
  bool IsOwn() const;
  // Valid for the current player once Fill has switched the note.
  bool IsMissed() const { return _missedNote->ActiveSelf(); }

  engine::Ref<ProfileInfoPanel> _profileInfoPanel;
  engine::Ref<ProfileWpnInfoPanel> _profileWpnInfPanel;
  engine::Ref<engine::Object> _googlePlayBtn;
  engine::Ref<engine::Object> _achievementBtn;
  engine::Ref<engine::Object> _medalsBtn;
  engine::Ref<engine::Object> _missedNote;  // shown in place of a profile that couldn't be loaded
  AddToFriendsButton _addToFriendsBtn;
  SelectableTab _profileInfoTabBtn;
  SelectableTab _profileInfoWpnTabBtn;
  // 0 until the first Fill.
  int _lastViewedUserID = 0;
  // 0 when no load is under way; otherwise the one player whose answer is accepted.
  int _awaitedUserID = 0;
  // Set on disabling, cleared by the next LoadAndFill.
  bool _updateOnEnable = false;

  COMPONENT(PlayerInfoWindow, WindowBase)
  FIELDS(_profileInfoPanel, _profileWpnInfPanel, _googlePlayBtn, _achievementBtn, _medalsBtn, _missedNote,
         _addToFriendsBtn, _profileInfoTabBtn, _profileInfoWpnTabBtn)
  METHODS(ShowProfileTab, ShowWeaponsTab, OnAddToFriendsBtnClicked, OnGooglePlayBtnClicked, OnAchievementsBtnClicked,
          OnShowMedalsWindowbtnClicked)
};

}  // namespace GameUI
