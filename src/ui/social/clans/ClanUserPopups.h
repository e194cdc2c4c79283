/*
 * Declares two popups with actions on a person, one for a member of the clan and one for somebody
 * who asks to enter. Neither carries out the action itself: a button's handler closes the popup
 * through Destroy with a string that names the choice, and acting on it is left to the receiver.
 * The member popup chooses its visible buttons in Fill, while the request popup adds no filling of
 * its own.
 */
#pragma once

#include "social/clans/ClanMember.h"
#include "ui/social/UserActionPopup.h"

namespace GameUI::Popups {

// What the player may do with a member of his clan.
class ClanMemberOptionsPopup : public UserActionPopup {
 public:
  // One result for each button. USER_PROFILE has the same text in both popups, so the string alone
  // doesn't tell which one was closed.
  static constexpr const char* ADD_TO_FRIEND = "ADD_TO_FRIEND";
  static constexpr const char* USER_PROFILE = "USER_PROFILE";
  static constexpr const char* RAISE_USER_CLAN_LEVEL = "RAISE_USER_CLAN_LEVEL";
  static constexpr const char* DROP_USER_CLAN_LEVEL = "DROP_USER_CLAN_LEVEL";
  static constexpr const char* REMOVE_FROM_CLAN = "REMOVE_FROM_CLAN";

  using UserActionPopup::Fill;
  // Declaring this would hide the base class's overloads, so the using line brings them back; this
  // one calls the overload with a name and an id.
  void Fill(const ClansLogic::MemberPtr& member);

  void OnAddToFriendBtnClicked() { Destroy(ADD_TO_FRIEND); }
  void OnUserProfileBtnClicked() { Destroy(USER_PROFILE); }
  void OnRaiseClanLevelBtnClicked() { Destroy(RAISE_USER_CLAN_LEVEL); }
  void OnDropClanLevelClicked() { Destroy(DROP_USER_CLAN_LEVEL); }
  void OnRemoveFromClanClicked() { Destroy(REMOVE_FROM_CLAN); }

 private:
  // These take the name of the rank that the raising or dropping button would give.
  engine::Ref<engine::LocalisedParams> _raiseUserClanLvlLocParams;
  engine::Ref<engine::LocalisedParams> _dropUserClanLvlLocParams;
  engine::Ref<engine::Object> _addToFriendsBtn;
  engine::Ref<engine::Object> _raiseUserClanLvlBtn;
  engine::Ref<engine::Object> _dropUserClanLvlBtn;
  engine::Ref<engine::Object> _removeUserBtn;

  COMPONENT(ClanMemberOptionsPopup, UserActionPopup)
  FIELDS(_raiseUserClanLvlLocParams, _dropUserClanLvlLocParams, _addToFriendsBtn, _raiseUserClanLvlBtn,
         _dropUserClanLvlBtn, _removeUserBtn)
  METHODS(OnAddToFriendBtnClicked, OnUserProfileBtnClicked, OnRaiseClanLevelBtnClicked, OnDropClanLevelClicked,
          OnRemoveFromClanClicked)
};

// The same for somebody who wants to enter.
class ClanEnterRequestPopup : public UserActionPopup {
 public:
  static constexpr const char* ACCEPT_REQUEST = "ACCEPT_REQUEST";
  static constexpr const char* CANCEL_REQUEST = "CANCEL_REQUEST";
  static constexpr const char* USER_PROFILE = "USER_PROFILE";

  void OnAcceptRequestBtnClicked() { Destroy(ACCEPT_REQUEST); }
  void OnCancelRequestBtnClicked() { Destroy(CANCEL_REQUEST); }
  void OnUserProfileBtnClicked() { Destroy(USER_PROFILE); }

  COMPONENT(ClanEnterRequestPopup, UserActionPopup)
  FIELDS()
  METHODS(OnAcceptRequestBtnClicked, OnCancelRequestBtnClicked, OnUserProfileBtnClicked)
};

}  // namespace GameUI::Popups
