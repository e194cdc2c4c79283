#include "data/config/AccessLimiter.h"

#include <algorithm>

#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "data/config/StaticAndConstItems.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "ui/framework/WindowType.h"

namespace {

struct ModeGate {
  GameModeType Mode;
  int Level;
  int ShownLevel;
};

// The modes that can be played.
const ModeGate* GateOf(GameModeType mode) {
  using Levels = StaticAndConstItems;
  static constexpr ModeGate gates[] = {
      {GameModeType::NONE, 0, 1},
      {GameModeType::DEATHMATCH, Levels::DM_GAME_MODE_NEED_LVL, Levels::DM_GAME_MODE_NEED_LVL},
      {GameModeType::TEAM_DEATHMATCH, 0, 10},
      {GameModeType::CONTROL_POINTS, Levels::CONTROL_POINT_GAME_MODE_NEED_LVL,
       Levels::CONTROL_POINT_GAME_MODE_NEED_LVL},
      {GameModeType::DEATHMATCH_KNIVES, Levels::DM_KNIFE_GAME_MODE_NEED_LVL, Levels::DM_KNIFE_GAME_MODE_NEED_LVL},
      {GameModeType::BOMB, Levels::BOMB_GAME_MODE_NEED_LVL, Levels::BOMB_GAME_MODE_NEED_LVL},
      {GameModeType::GUN_GAME, Levels::GUNGAME_GAME_MODE_NEED_LVL, Levels::GUNGAME_GAME_MODE_NEED_LVL},
      {GameModeType::PICK_WEAPON, Levels::DEATHMATCH_PICK_WEAPON_MODE_NEED_LVL,
       Levels::DEATHMATCH_PICK_WEAPON_MODE_NEED_LVL},
  };
  const ModeGate* found = std::ranges::find(gates, mode, &ModeGate::Mode);
  return found == std::end(gates) ? nullptr : found;
}

}  // namespace

bool AccessLimiter::IsMapAccessible(const Map& map, int playerLevel, bool /*isAdmin*/) {
  return playerLevel >= map.NeedLvl();
}

bool AccessLimiter::IsGameModeAccessible(GameModeType mode, int playerLevel) {
  int neededLevel = 0;
  return IsGameModeAccessible(mode, playerLevel, neededLevel);
}
bool AccessLimiter::IsGameModeAccessible(GameModeType mode, int playerLevel, int& neededLevel) {
  const ModeGate* gate = GateOf(mode);
  neededLevel = gate == nullptr ? 0 : gate->Level;
  return gate != nullptr && (neededLevel == 0 || playerLevel >= neededLevel);
}
int AccessLimiter::GetGameModeNeededLvl(GameModeType mode) {
  const ModeGate* gate = GateOf(mode);
  return gate == nullptr ? 0 : gate->ShownLevel;
}

bool AccessLimiter::IsGameModeUnderDevelopment(GameModeType mode) {
  if (mode == GameModeType::PICK_WEAPON) {
    return LocalUser::Permission().Admin && WebUrls::CurrentRegion() == "DEV";
  }
  return GateOf(mode) == nullptr && mode != GameModeType::TUTORIAL;
}

bool AccessLimiter::IsWindowAccessible(GameUI::WindowType type, int playerLevel, int& neededLvl) {
  switch (type) {
    case GameUI::WindowType::ClanSearch:
    case GameUI::WindowType::ClanTopList:
    case GameUI::WindowType::ClanMenu:
    case GameUI::WindowType::ClanInfo:
      neededLvl = Configuration::MinLevelToEnterClan();
      break;
    case GameUI::WindowType::RatingSelection:
      neededLvl = Configuration::MinLevelToUseLeagerboards();
      break;
    case GameUI::WindowType::BlackMarket:
      neededLvl = Configuration::MinLevelToUseBlackMarket();
      break;
    case GameUI::WindowType::SquadWindow:
      neededLvl = Configuration::MinLevelToUseSquads();
      break;
    case GameUI::WindowType::Friends:
      neededLvl = Configuration::MinLevelToUseFriends();
      break;
    default:
      return true;
  }
  return playerLevel >= neededLvl;
}
