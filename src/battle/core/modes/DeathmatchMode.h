#pragma once

#include "battle/core/modes/BaseGameMode.h"

// All against all: only a player's own battle units are his friends.
class DeathmatchMode : public BaseGameMode {
 public:
  using BaseGameMode::BaseGameMode;

  bool ArePlayersEnemies(const BattlePlayerRef&, const BattlePlayerRef&) const override { return true; }
  bool AreEnemies(const CombatUnitRef& unit1, const CombatUnitRef& unit2) const override;
  bool IsPlayerEnemyForCombatUnit(const BattlePlayerRef& player, const CombatUnitRef& unit) const override;
};

// The same with knives, and with the grenades that the server allows.
class DeathMatchKnivesMode : public DeathmatchMode {
 public:
  DeathMatchKnivesMode(const engine::Ref<BattleManager>& battleMngr,
                       const engine::Ref<BattleNetworkManager>& battleNetMngr);

  bool CanUseFirstSlotGrenades() const { return _canUseFirstSlotGrenades; }
  bool CanUseSecondSlotGrenades() const { return _canUseSecondSlotGrenades; }

  std::uint8_t GetDefaultWeaponIndex() const override { return KNIFE_SLOT; }
  bool CanUseKillstreaks() const override { return false; }
  bool CanUseBoosters() const override { return false; }
  bool CanUseGrenades(const BattleGrenade& grenade) const override;

 private:
  bool _canUseFirstSlotGrenades = true;
  bool _canUseSecondSlotGrenades = true;
};
