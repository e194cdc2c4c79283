#pragma once

#include "engine/reflect/Enum.h"

// Why the client doesn't even ask to join a room. The names are parts of terms.
NAMED_ENUM(ClientJoiningErrorType, OK, HaveNotJoinedToLobby, CurrentJoiningRoomIsNull, UserLvlIsTooLowForGameMode,
           UserLvlIsTooHighForGameMode, UserLvlIsTooLowForRoom, UserLvlIsTooHighForRoom, RoomIsFull, WrongPassword,
           MapIsDisabled, UserLvlIsTooLowForMap, UserLvlIsTooHighForMap)
