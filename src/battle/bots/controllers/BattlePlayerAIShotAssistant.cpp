/*
 * Rebuilds the list of what one bot may aim at, from the players and the other units of the
 * battle. The list is emptied first, so whoever has died since the last call drops out.
 */
#include "battle/bots/controllers/BattlePlayerAIShotAssistant.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/BattleUnitsManager.h"

namespace BattlePlayerAI {

void BattlePlayerAIShotAssistant::UpdateTargets() {
  _targets.clear();
  for (const BattlePlayerRef& other : _battleMngr.Players()) {
    // Where all fight all, it would be an enemy of itself.
    const bool isSelf = other->ActorID() == _player->ActorID();
    if (!isSelf && !other->IsDead() && _battleMngr.GameMode()->ArePlayersEnemies(_player, other)) {
      _targets.emplace_back(other->CombatUnit());
    }
  }
  // Without a manager the list holds players alone. Units aren't asked for their side, and one
  // that has no view yet is passed over.
  if (const std::shared_ptr<BattleUnitsManager>& units = _battleMngr.BattleUnitsManager()) {
    for (const auto& unit : units->Units()) {
      if (unit->BattleUnitView()) {
        _targets.emplace_back(unit->BattleUnitView());
      }
    }
  }
}

}  // namespace BattlePlayerAI
