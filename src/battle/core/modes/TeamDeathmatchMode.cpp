/*
 * Tells friend from foe by comparing teams alone, for players, combat units and a mix of both;
 * nobody is his own enemy, and neither argument may be null.
 */
#include "battle/core/modes/TeamDeathmatchMode.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/units/combat/BaseCombatUnit.h"

bool TeamDeathmatchMode::ArePlayersEnemies(const BattlePlayerRef& player1, const BattlePlayerRef& player2) const {
  return player1->Team() != player2->Team();
}

bool TeamDeathmatchMode::AreEnemies(const CombatUnitRef& unit1, const CombatUnitRef& unit2) const {
  return unit1->Team() != unit2->Team();
}

bool TeamDeathmatchMode::IsPlayerEnemyForCombatUnit(const BattlePlayerRef& player, const CombatUnitRef& unit) const {
  return player->Team() != unit->Team();
}
