/*
 * Turns a user's status into the text and colour of his row.
 */
#include "ui/social/BaseUsersListPanelScrollItem.h"

namespace GameUI {

REGISTER(BaseUsersListPanelScrollItem)

void BaseUsersListPanelScrollItem::UpdateMemberStatus(UserOnlineStatus s, bool isInSquadLobbyNow) {
  // A row may lack these labels; it then shows no status.
  if (!_userStatusLocLabel || !_userStatusLabel) {
    return;
  }
  const auto show = [this](const char* term, const engine::Colour& colour) {
    _userStatusLocLabel->SetTerm(term);
    _userStatusLabel->SetColour(colour);
  };
  // Battle outranks the lobby, and the lobby is tested before plain Online, which would otherwise
  // hide it. An unlisted status leaves the labels unchanged.
  if (s == UserOnlineStatus::InBattle) {
    show("Clans/txtMemberIsInBattle", _userInBattleColor);
  } else if (s == UserOnlineStatus::Online && isInSquadLobbyNow) {
    show("Clans/txtMemberIsSquadLobbyNow", _userInLobbyColor);
  } else if (s == UserOnlineStatus::Online) {
    show("Clans/txtMemberIsOnline", _userOnlineColor);
  } else if (s == UserOnlineStatus::Offline) {
    show("Clans/txtMemberIsOffline", _userOfflineColor);
  }
}

}  // namespace GameUI
