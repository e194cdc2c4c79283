/*
 * Fills the labels of a player's window, with real values only for the local user.
 */
#include "ui/social/PlayerInfoWindow.h"

#include "engine/ui/Label.h"
#include "engine/ui/UI.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

namespace GameUI {

REGISTER(PlayerInfoWindow)

void PlayerInfoWindow::LoadAndFill(int userID) {
  _idLabel->SetText(std::to_string(userID));
  // Of others nothing is known here.
  const bool isLocal = userID == LocalUser::UserID();
  // The local value is passed in even for another user, and only here gives way to a dash.
  const auto number = [isLocal](int value) {
    return isLocal ? Vexil::Utils::GetMoneyFormattedStr(value) : std::string("-");
  };
  // Escaped, so that brackets in a name aren't read as markup.
  _nameLabel->SetText(isLocal ? engine::UI::EscapeMarkup(LocalUser::Name()) : "-");
  _levelLabel->SetText(number(LocalUser::Level()));
  _expLabel->SetText(number(LocalUser::Exp()));
  _tropiesCountLabel->SetText(number(LocalUser::Trophies()));
}

}  // namespace GameUI
