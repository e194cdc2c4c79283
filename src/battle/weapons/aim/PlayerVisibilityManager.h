#pragma once

#include "engine/core/Event.h"

class FirstLookBattlePlayer;
class IBattlePlayersList;
class IBattleUnitsList;
class ThirdLookBattlePlayer;
namespace Battle {
class BaseThirdLookCombatUnit;
class IPlayersRelationshipsController;
}  // namespace Battle
namespace engine {
class Camera;
}

namespace Battle {

// Decides once a frame which targets the local player sees, and which he could knife.
class PlayerVisibilityManager : public engine::EventTarget {
 public:
  engine::Event<BaseThirdLookCombatUnit&> OnPlayerVisibilityStateChangeEvent;
  engine::Event<ThirdLookBattlePlayer&> OnPlayerIsCloseEvent;
  // The aim assist found a target, or lost it.
  engine::Event<bool> OnAutoAimTargetSetEvent;

  // The three outlive it.
  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer, IPlayersRelationshipsController& relationships,
            IBattlePlayersList& players, IBattleUnitsList* units);
  // Before a life begins. Who was in sight at his death and still is must be seen anew, or nothing would show him.
  void Reset();
  // The camera counts only while the player is dead.
  void Update(const engine::Ref<engine::Camera>& camera);
  void SetAutoTarget(bool hasTarget);

 private:
  void UpdateVisibility(BaseThirdLookCombatUnit& target);

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  IPlayersRelationshipsController* _relationships = nullptr;
  IBattlePlayersList* _players = nullptr;
  IBattleUnitsList* _units = nullptr;
  bool _hasAutoTarget = false;
};

}  // namespace Battle
