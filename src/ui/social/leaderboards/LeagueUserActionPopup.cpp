/*
 * Fills the popup as its base class does, then switches off the button that adds a friend.
 */
#include "ui/social/leaderboards/LeagueUserActionPopup.h"

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(LeagueUserActionPopup)

void LeagueUserActionPopup::Fill(const std::string& userName, int id) {
  UserActionPopup::Fill(userName, id);
  _addToFriendBtn->SetIsEnabled(false);
}

}  // namespace GameUI::Popups
