#pragma once

#include <vector>

#include "battle/core/BattleFwd.h"

namespace BattlePlayerAI {

// Keeps the units that one bot may aim at.
class BattlePlayerAIShotAssistant {
 public:
  using UnitRef = engine::Ref<Battle::BaseCombatUnit>;

  BattlePlayerAIShotAssistant(const engine::Ref<ThirdLookBattlePlayer>& player, const BattleManager& battleMngr)
      : _player(player), _battleMngr(battleMngr) {}

  const std::vector<UnitRef>& GetTargets() const { return _targets; }
  // The living players who are its enemies, then all battle units.
  void UpdateTargets();

 private:
  engine::Ref<ThirdLookBattlePlayer> _player;
  const BattleManager& _battleMngr;
  std::vector<UnitRef> _targets;
};

}  // namespace BattlePlayerAI
