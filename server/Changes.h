#pragma once

namespace server {

// The changes of a player that the web server signs and the game-logic server takes, by their operation codes.
enum Change {
  UPGRADE_COMPLETE = 90,
  BUY_KILLSTREAK_UPGRADE = 91,
  BUY_KILLSTREAK = 92,
  SET_KILLSTREAK = 93,
  BUY_KIT = 94,
  SET_WEAPON_PART = 95,
  SET_BOOSTER = 96,
  SET_GRENADE = 97,
  SET_WEAR = 98,
  SET_WEAPON = 99,
  SET_CLAN = 100,
  OPEN_CHEST = 101,
  BUY_WEAPON = 102,
  BUY_WEAPON_PART = 103,
  BUY_WEAR = 104,
  BUY_PACK = 105,
  SET_CARD = 106,
  SET_FLAG = 107,
  BUY_GRENADE = 108,
  BUY_BOOSTER = 109,
  CRAFT_BLUEPRINT = 110,
  BUY_WEAPON_UPGRADE = 111,
  BUY_WEAR_UPGRADE = 112,
  SET_NAME = 113,
  CONFIRM_EVENT = 115,
  COMPLETE_SEASON_STEP = 116,
  BATTLE_REWARD_X2 = 117,
  SET_MEDALS = 118,
  SET_LOGO = 119,
  COMPLETE_ACHIEVEMENT = 120,
};

}  // namespace server
