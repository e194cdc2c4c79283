/*
 * Declares a row whose status is a translated term in a colour, both set by one virtual call that
 * derived rows can replace.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "social/Player.h"

namespace GameUI {

// The base of the rows that show another user, and where he is.
class BaseUsersListPanelScrollItem : public engine::Component {
 public:
  virtual void UpdateMemberStatus(UserOnlineStatus s, bool isInSquadLobbyNow);
  // Does nothing unless a derived row overrides it.
  virtual void OnItemClicked() {}

 protected:
  engine::Ref<engine::Label> _nameLabel;

 private:
  // Both labels are needed for a status; with either one missing, UpdateMemberStatus leaves the
  // row alone.
  engine::Ref<engine::LocalisedLabel> _userStatusLocLabel;
  engine::Ref<engine::Label> _userStatusLabel;
  // Used when the user is online but not in a squad lobby.
  engine::Colour _userOnlineColor = engine::Colour::FromBytes(0x2F, 0xCA, 0x31);
  engine::Colour _userInBattleColor = engine::Colour::FromBytes(0xE7, 0x47, 0x47);
  engine::Colour _userInLobbyColor = engine::Colour::FromBytes(0x58, 0xB9, 0xEF);
  engine::Colour _userOfflineColor = engine::Colour::FromBytes(0x8A, 0x8A, 0x8F);

  COMPONENT(BaseUsersListPanelScrollItem, engine::Component)
  FIELDS(_nameLabel, _userStatusLocLabel, _userStatusLabel, _userOnlineColor, _userInBattleColor, _userInLobbyColor,
         _userOfflineColor)
  METHODS(OnItemClicked)
};

}  // namespace GameUI
