/*
 * Gives the numbers under which a room's properties travel; RoomSettingsRequest::Serialize writes
 * some of them into the table it sends.
 */
#pragma once

#include <cstdint>

namespace Vexil::Network::Nexar::Operations {

// The keys of a room's properties. Those from 47 to 107 stand in the table under GAME_PARAM.
enum class GameParameter : std::uint8_t {
  // The values are written out, gaps included, because both ends of the connection must mean the
  // same number. Renumbering one would break the exchange.
  AI_MODE = 2,
  TIME_LIMIT = 3,
  FRAG_LIMIT = 4,
  FRIENDLY_FIRE = 5,
  LVL_MIN = 6,
  LVL_MAX = 7,
  GAME_MODE = 8,
  MAP = 9,
  MAX_USERS = 10,
  GUEST_MODE = 11,
  PASSWORD = 12,
  USER_LEVEL = 13,
  START_TIME = 20,
  MOVE_ROTATION_DATA_SEND_KOEF = 47,
  MOTOR_PREDICTION = 48,
  MOTOR_PREDICTION_SMOOTH = 49,
  GAME_PARAM = 50,
  REMOTE_ANIMATION_SEND = 51,
  REMOTE_ANIMATION_RECEIVE = 52,
  TRANSFORM_PER_SECOND = 53,
  INTERPOLATION_MODE = 55,
  ENABLE_JUMP = 56,
  ENABLE_CROUCH = 57,
  ENABLE_RADAR = 58,
  DESTROY_GEOMETRY = 60,
  RESPAWN_NORMAL = 61,
  RESPAWN_PREMIUM = 62,
  ENABLE_ENEMYCOLLIDER = 63,
  ENABLE_TEAMMATECOLLIDER = 64,
  REWARDS = 65,
  ENABLE_WEAPON_AUTO_SWITCH = 66,
  ENABLE_AUTOSHOT = 67,
  RESPAWN_SHIELD = 95,
  RESPAWN_SHIELD_DEATHMATCH = 96,
  Run_Delay = 100,
  Zoom_Sniper = 101,
  Move_Simple = 102,
  New_Recoil_System = 103,
  Camera_Walk_Shake = 104,
  Drop_Radius = 105,
  Drop_Show_Radius = 106,
  StunningTime = 107,
  // The type is one byte, so no key can go beyond 255. A request to create a room carries zero
  // here.
  ROOM_ID = 230,
};

}  // namespace Vexil::Network::Nexar::Operations
