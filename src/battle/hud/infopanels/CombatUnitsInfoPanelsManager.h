#pragma once

#include <vector>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace Battle::CombatUnitsInfoView {

// Decides which panels over the other fighters are shown, and keeps them up to date. What it is given outlives it.
class CombatUnitsInfoPanelsManager : public engine::EventTarget {
 public:
  CombatUnitsInfoPanelsManager(const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                               PlayerVisibilityManager& playerVisibilityMngr, IBattleEventsManager& battleEvents,
                               IBattlePlayersList& battlePlayersList, IBattleUnitsList& battleUnitsList,
                               BattleCameraManager& battleCamerasMngr,
                               IPlayersRelationshipsController& playersRelationshipsCtrl,
                               const engine::Ref<engine::Component>& routineHost);

  // Looks four times a second at whom the player is looking.
  void StartUpdateRoutine();
  // After each frame of a running battle.
  void CustomLateUpdate();
  void Clean();
};

}  // namespace Battle::CombatUnitsInfoView
