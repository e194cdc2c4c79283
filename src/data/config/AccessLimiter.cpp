/*
 * Decides from a player's level whether maps, game modes and windows are open. Modes are judged by
 * their entry in GameModeTraits, windows by the minimum levels in Configuration, and maps by their
 * own level. Nothing is stored here, so each answer follows the current settings.
 */
#include "data/config/AccessLimiter.h"

#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "data/config/GameModeTraits.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "ui/framework/WindowType.h"

using Traits = GameModeTraits;

bool AccessLimiter::IsMapAccessible(const Map& map, int playerLevel, bool /*isAdmin*/) {
  return playerLevel >= map.NeedLvl();
}

// For callers that don't need the level; it drops the one that the overload reports.
bool AccessLimiter::IsGameModeAccessible(GameModeType mode, int playerLevel) {
  int neededLevel = 0;
  return IsGameModeAccessible(mode, playerLevel, neededLevel);
}
// The level is written even when the answer is false. A mode without traits gives 0 and is closed.
// With level 5, a player of level 4 is refused and one of level 5 let in, provided that the stage
// is Offered or Trial.
bool AccessLimiter::IsGameModeAccessible(GameModeType mode, int playerLevel, int& neededLevel) {
  const Traits* traits = Traits::Of(mode);
  neededLevel = traits == nullptr ? 0 : traits->Level;
  return traits != nullptr && (traits->State == Traits::Stage::Offered || traits->State == Traits::Stage::Trial) &&
         (neededLevel == 0 || playerLevel >= neededLevel);
}
// A ShownLevel takes precedence over Level, but the access check above uses Level alone.
int AccessLimiter::GetGameModeNeededLvl(GameModeType mode) {
  const Traits* traits = Traits::Of(mode);
  return traits == nullptr ? 0 : traits->ShownLevel.value_or(traits->Level);
}

// A mode in trial counts only for administrators in the DEV region. A mode without traits counts
// for everybody.
bool AccessLimiter::IsGameModeUnderDevelopment(GameModeType mode) {
  const Traits* traits = Traits::Of(mode);
  if (traits != nullptr && traits->State == Traits::Stage::Trial) {
    return LocalUser::Permission().Admin && WebUrls::CurrentRegion() == "DEV";
  }
  return traits == nullptr || traits->State == Traits::Stage::Planned;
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
    // Returns before the comparison, because neededLvl may hold anything here.
    default:
      return true;
  }
  return playerLevel >= neededLvl;
}
