#pragma once

#include "battle/weapons/aim/AngleComparableProjection.h"

class FirstLookBattlePlayer;
namespace Battle {
class BaseThirdLookCombatUnit;
class IPlayersRelationshipsController;
}  // namespace Battle

namespace Battle {

// What the local player sees of one remote player or battle unit.
class VisibilityInfo {
 public:
  float DistanceToLocalPlayer = 0;  // to the camera while he is dead
  float AngleToCamera = 0;          // degrees
  ::AngleComparableProjection AngleComparableProjection;
  bool IsVisible = false;
  bool IsClose = false;  // an enemy in reach of the knife

  void ResetVisibility() { IsVisible = IsClose = false; }
  void CalculateDistance(const engine::Object& from, const engine::Object& target);
  // After the distance. The mask names the layers that hide nothing.
  void CalculateVisibility(FirstLookBattlePlayer& localPlayer, const engine::Ref<BaseThirdLookCombatUnit>& target,
                           IPlayersRelationshipsController& relationships, int layerMask);
};

}  // namespace Battle
