/*
 * Writes a player's ID, level, name and trophies as one line.
 */
#include "social/Player.h"

#include "engine/text/Format.h"

std::string Player::ToText() const {
  return Format("[Player] UserID={0}, Level={1}, Name={2}, Trophies={3}", _userID, _level, _name, _trophies);
}
