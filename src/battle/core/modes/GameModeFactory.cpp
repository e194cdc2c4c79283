/*
 * Builds the rules object for a requested game mode. A single switch makes a new object on each
 * call and returns it as a shared pointer to the common base, so callers own it and the factory
 * keeps nothing. Both managers go to every constructor, while the map root goes only to the
 * control point and bomb modes.
 */
#include "battle/core/modes/GameModeFactory.h"

#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/modes/GunGameMode.h"
#include "battle/core/modes/PickWeaponMode.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

std::shared_ptr<BaseGameMode> GameModeFactory::Create(GameModeType mode, const engine::Ref<engine::Object>& gameRoot,
                                                      const engine::Ref<BattleManager>& battleMngr,
                                                      const engine::Ref<BattleNetworkManager>& battleNetMngr) {
  switch (mode) {
    case GameModeType::DEATHMATCH:
      return std::make_shared<DeathmatchMode>(battleMngr, battleNetMngr);
    case GameModeType::TEAM_DEATHMATCH:
      return std::make_shared<TeamDeathmatchMode>(battleMngr, battleNetMngr);
    case GameModeType::CONTROL_POINTS:
      return std::make_shared<ControlPointGameMode>(battleMngr, battleNetMngr, gameRoot);
    case GameModeType::DEATHMATCH_KNIVES:
      return std::make_shared<DeathMatchKnivesMode>(battleMngr, battleNetMngr);
    case GameModeType::BOMB:
      return std::make_shared<GameLogic::GameMods::Bomb::BombGameMode>(battleMngr, battleNetMngr, gameRoot);
    case GameModeType::GUN_GAME:
      return std::make_shared<GunGameMode>(battleMngr, battleNetMngr);
    case GameModeType::PICK_WEAPON:
      return std::make_shared<PickWeaponMode>(battleMngr, battleNetMngr);
    case GameModeType::TUTORIAL:
      return std::make_shared<TutorialGameMode>(battleMngr, battleNetMngr);
    // Takes enumerators without a case above as well as numbers outside the enum, so a caller gets
    // a playable mode and never null. A new mode that lacks its case ends up here at run time.
    default:
      engine::Log::Error(
          Format("[BaseGameMode.CreateGameMode] Can't create game mode '{0}'. TDM will be created instead!", mode));
      return std::make_shared<TeamDeathmatchMode>(battleMngr, battleNetMngr);
  }
}
