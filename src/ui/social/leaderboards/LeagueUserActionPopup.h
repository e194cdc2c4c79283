/*
 * Turns each button press into a string: the four handlers pass their own constant to Destroy and
 * do nothing else. The action itself is left to whoever receives that string.
 */
#pragma once

#include "engine/ui/Button.h"
#include "ui/social/UserActionPopup.h"

namespace GameUI::Popups {

// For a player in the table of a league.
class LeagueUserActionPopup : public UserActionPopup {
 public:
  // These strings are the popup's whole answer, so compare with the constants and keep the four
  // distinct.
  static constexpr const char* ADD_TO_FRIENDS = "ADD_TO_FRIENDS";
  static constexpr const char* INSPECT_USER = "INSPECT_USER";
  static constexpr const char* INVITE_TO_CLAN = "INVITE_TO_CLAN";
  static constexpr const char* REPORT_USER = "REPORT_USER";

  void Fill(const std::string& userName, int id) override;

  void OnAddToFriendsBtnClicked() { Destroy(ADD_TO_FRIENDS); }
  void OnInspectUserBtnClicked() { Destroy(INSPECT_USER); }
  void OnInviteToClanBtnClicked() { Destroy(INVITE_TO_CLAN); }
  void OnReportPlayerBtnClicked() { Destroy(REPORT_USER); }

 private:
  // Held here because Fill switches it off after the base class has filled the rest.
  engine::Ref<engine::Button> _addToFriendBtn;

  COMPONENT(LeagueUserActionPopup, UserActionPopup)
  FIELDS(_addToFriendBtn)
  METHODS(OnAddToFriendsBtnClicked, OnInspectUserBtnClicked, OnInviteToClanBtnClicked, OnReportPlayerBtnClicked)
};

}  // namespace GameUI::Popups
