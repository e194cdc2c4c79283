/*
 * Leads the player through a battle without rounds by following the states of its timers. A death
 * starts the timers and hands the killer to the camera; the timers then call OnTimersStateChanged,
 * which picks the popup for their state or, once they are done, removes the popup and asks for the
 * spawn.
 */
#include "battle/hud/flow/BattleUISequence.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"

namespace GameUI::Battle::UISequences {

BattleUISequence::BattleUISequence(BattleManager& battleMngr, const engine::Ref<engine::Component>& owner,
                                   std::shared_ptr<HUDManager> hudManager)
    : BaseUISequence(battleMngr, owner, std::move(hudManager)),
      _timersManager(owner, battleMngr.GameMode(), battleMngr.LocalPlayer()) {
  _timersManager.InitCallback([this] { OnTimersStateChanged(); });
}

// The respawn popup counts down by itself through the other states.
void BattleUISequence::OnTimersStateChanged() {
  switch (_timersManager.CurrentState()) {
    using enum BattleTimersManager::State;
    case FirstSpawn:
      TotalyHideHUD();
      return ShowRespawnPopup(RespawnState::None);
    case KillerInfoPopup:
      return ShowKillerInfoPopup();
    case WaitingForSpawnAbilityAfterDeath:
      return ShowRespawnPopup(RespawnState::None);
    case Done:
      DestroyCurrentComposedPopupIfExist();
      return SendSpawnRequest();
    default:
      return;
  }
}

void BattleUISequence::OnLocalPlayerKilled(const engine::Ref<engine::Object>& killer, KillerType) {
  _timersManager.OnLocalPlayerHasBeenKilled();
  _battleMngr.BattleCameraController()->KillCamProcess(killer);
}

void BattleUISequence::SendSpawnRequest() {
  // If the player can't spawn at this moment the request is simply dropped: there is no fade and
  // nothing here tries again.
  if (_battleMngr.LocalPlayer()->CanSpawn()) {
    FadeAndSpawn();
  }
}

}  // namespace GameUI::Battle::UISequences
