/*
 * Puts a user's name and ID into a popup, and lays out its grid of buttons again when asked.
 */
#include "ui/social/UserActionPopup.h"

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(UserActionPopup)

void UserActionPopup::Fill(const std::string& userName, int id) {
  _userNameLabel->SetText(userName);
  _userIDLocParams->Set("value", std::to_string(id));
}

void UserActionPopup::RescalePopup() {
  _btnsGrid->Reposition();
}

}  // namespace GameUI::Popups
