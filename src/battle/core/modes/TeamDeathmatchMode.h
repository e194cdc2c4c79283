#pragma once

#include "battle/core/modes/BaseGameMode.h"

// Two teams: whoever belongs to the other one is an enemy.
class TeamDeathmatchMode : public BaseGameMode {
 public:
  using BaseGameMode::BaseGameMode;

  bool ArePlayersEnemies(const BattlePlayerRef& player1, const BattlePlayerRef& player2) const override;
  bool AreEnemies(const CombatUnitRef& unit1, const CombatUnitRef& unit2) const override;
  bool IsPlayerEnemyForCombatUnit(const BattlePlayerRef& player, const CombatUnitRef& unit) const override;
};

// The offline training, which begins with the knife in hand.
class TutorialGameMode : public TeamDeathmatchMode {
 public:
  using TeamDeathmatchMode::TeamDeathmatchMode;

  std::uint8_t GetDefaultWeaponIndex() const override { return KNIFE_SLOT; }
};
