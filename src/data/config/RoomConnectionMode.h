#pragma once

#include "engine/reflect/Enum.h"

// How a room is reached: chosen from a list, found by the game, made anew, or by following a friend.
NAMED_ENUM(RoomConnectionMode, None = 0, Join = 1, Fast = 2, Create = 3, Friend = 4)
