/*
 * Decides who is an enemy by the owner of a unit instead of by team, and limits grenades in the
 * knives mode. The unit checks reduce units to their owners and compare actor numbers; a unit
 * without an owner counts as an enemy. The knives mode reads its grenade switches once, in its
 * constructor.
 */
#include "battle/core/modes/DeathmatchMode.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/weapons/BattleGrenade.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using GameLogic::Config::BattleServerConfigsController;
using GameLogic::Config::GameModeConfigs;

namespace {

// None for a player's body.
BattlePlayerRef OwnerOf(const engine::Ref<Battle::BaseCombatUnit>& unit) {
  const engine::Ref<BattleUnitViewBase> view = unit.As<BattleUnitViewBase>();
  return view ? view->UnitOwner() : nullptr;
}

bool AreOne(const BattlePlayerRef& player1, const BattlePlayerRef& player2) {
  // Two missing owners are not a match, so two players' bodies are enemies.
  return player1 && player2 && player1->ActorID() == player2->ActorID();
}

}  // namespace

bool DeathmatchMode::AreEnemies(const CombatUnitRef& unit1, const CombatUnitRef& unit2) const {
  return !AreOne(OwnerOf(unit1), OwnerOf(unit2));
}

bool DeathmatchMode::IsPlayerEnemyForCombatUnit(const BattlePlayerRef& player, const CombatUnitRef& unit) const {
  // Only units that the player owns are spared: with actor 4, a unit of 4 is a friend and one of 7
  // an enemy.
  return !AreOne(player, OwnerOf(unit));
}

DeathMatchKnivesMode::DeathMatchKnivesMode(const engine::Ref<BattleManager>& battleMngr,
                                           const engine::Ref<BattleNetworkManager>& battleNetMngr)
    : DeathmatchMode(battleMngr, battleNetMngr) {
  // Without a configuration both switches keep their initial true, so both grenade slots stay
  // allowed.
  if (const auto& config =
          BattleServerConfigsController::GameModeConfigs().GetConfig<GameModeConfigs::KnivesDMModeConfig>()) {
    _canUseFirstSlotGrenades = config->AllowedToUseFirstSlotGrenades;
    _canUseSecondSlotGrenades = config->AllowedToUseSecondSlotGrenades;
  } else {
    engine::Log::Error("[DeathMatchKnivesMode.ctor] _config is null! Default values will be used!");
  }
}

bool DeathMatchKnivesMode::CanUseGrenades(const BattleGrenade& grenade) const {
  switch (grenade.Slot()) {
    case GrenadeSlotNumber::Explosive:
      return _canUseFirstSlotGrenades;
    case GrenadeSlotNumber::Tactical:
      return _canUseSecondSlotGrenades;
    default:
      engine::Log::Error(Format("[DeathmatchKnivesMode.CanThrowGrenade] Unknown grenade slot type '{0}'! GrenadeID={1}",
                                grenade.Slot(), grenade.GrenadeID()));
      // An unknown slot is refused, whatever the two switches say.
      return false;
  }
}
