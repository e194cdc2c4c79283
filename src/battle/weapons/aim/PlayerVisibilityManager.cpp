/*
 * Compares what the local player sees now with what he saw at the last update, and raises events
 * on the changes. Update takes the candidates from ShotAssistant and has each one's VisibilityInfo
 * recalculated, which also holds the state to compare with. Init must come first: without a local
 * player, Reset and Update do nothing.
 */
#include "battle/weapons/aim/PlayerVisibilityManager.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"

namespace Battle {

namespace {

// These layers are left out of the sight checks, so what lies on them hides nobody.
constexpr int SEE_THROUGH_LAYERS = 1 << GameLayers::IGNORE_MY_PHYSICS | 1 << GameLayers::IGNORE_RAYCAST;

}  // namespace

void PlayerVisibilityManager::Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                                   IPlayersRelationshipsController& relationships, IBattlePlayersList& players,
                                   IBattleUnitsList* units) {
  _localPlayer = localPlayer;
  _relationships = &relationships;
  _players = &players;
  _units = units;
}

void PlayerVisibilityManager::Reset() {
  // This also guards the pointers below, which are null until Init.
  if (!_localPlayer) {
    return;
  }
  for (const ShotAssistant::Target& target : ShotAssistant::GetTargets(*_players, _units, *_relationships)) {
    if (target) {
      target->VisibilityInfo().ResetVisibility();
    }
  }
}

void PlayerVisibilityManager::Update(const engine::Ref<engine::Camera>& camera) {
  if (!_localPlayer) {
    return;
  }
  // A copy: a handler may have the list rebuilt.
  const ShotAssistant::Targets targets = ShotAssistant::GetTargets(*_players, _units, *_relationships);
  for (const ShotAssistant::Target& target : targets) {
    if (!target) {
      continue;
    }
    // While the player is dead only distances are renewed, measured from the camera. Visibility
    // keeps its last value and no event is raised.
    if (!_localPlayer->IsDead()) {
      UpdateVisibility(*target);
    } else if (camera) {
      target->VisibilityInfo().CalculateDistance(camera->Owner(), target->Owner());
    }
  }
}

void PlayerVisibilityManager::UpdateVisibility(BaseThirdLookCombatUnit& target) {
  VisibilityInfo& info = target.VisibilityInfo();
  // Both must be read before the calculations below overwrite them.
  const bool wasVisible = info.IsVisible;
  const bool wasClose = info.IsClose;
  info.CalculateDistance(_localPlayer->Owner(), target.Owner());
  info.CalculateVisibility(*_localPlayer, target, *_relationships, SEE_THROUGH_LAYERS);
  if (info.IsVisible != wasVisible) {
    OnPlayerVisibilityStateChangeEvent(target);
  }
  // Closeness is announced for players only; for other combat units the cast gives null.
  if (auto* player = dynamic_cast<ThirdLookBattlePlayer*>(&target); player != nullptr && info.IsClose != wasClose) {
    OnPlayerIsCloseEvent(*player);
  }
}

void PlayerVisibilityManager::SetAutoTarget(bool hasTarget) {
  // Repeated calls with the same value raise nothing. The new value is stored before the event, so
  // a handler already finds it in place.
  if (hasTarget != _hasAutoTarget) {
    _hasAutoTarget = hasTarget;
    OnAutoAimTargetSetEvent(hasTarget);
  }
}

}  // namespace Battle
