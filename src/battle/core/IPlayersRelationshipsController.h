#pragma once

#include "battle/core/BattleFwd.h"

namespace Battle {

// Tells friend from enemy. A combat unit is a player's body or a battle unit's view.
class IPlayersRelationshipsController {
 public:
  using CombatUnitRef = engine::Ref<BaseCombatUnit>;

  virtual ~IPlayersRelationshipsController() = default;

  virtual bool ArePlayersEnemies(const BattlePlayerRef& player1, const BattlePlayerRef& player2) const = 0;
  virtual bool AreEnemies(const CombatUnitRef& unit1, const CombatUnitRef& unit2) const = 0;
  virtual bool IsPlayerEnemyForCombatUnit(const BattlePlayerRef& player, const CombatUnitRef& unit) const = 0;
  virtual bool IsEnemyForLocalPlayer(const CombatUnitRef& unit) const = 0;
  virtual bool IsPlayerEnemyForLocalPlayer(const BattlePlayerRef& player) const = 0;
};

}  // namespace Battle
