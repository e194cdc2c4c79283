#pragma once

#include "server/battle/Rooms.h"
#include "server/battle/Wire.h"

namespace server {

// Thrown where a player doesn't get into a room.
struct NoEntry {
  ReturnCode Code;
};

// Administrators and testers.
bool MayDebug(const Player& player);
// The room that a player asks for. Throws NoEntry when it can't be played, Denied when he lacks the right.
Room RoomFrom(const Catalogue& goods, const Parameters& properties, const Player& player);
// For those who are inside.
Table PropertiesOf(const Catalogue& goods, int id, const Room& room);
// What holds in all rooms: the rewards, the settings of the modes, the delays of automatic fire.
Parameters ServerConfiguration(const Catalogue& goods);

}  // namespace server
