#pragma once

#include <vector>

#include "battle/presentation/animator_events/AnimationEventData.h"
#include "battle/presentation/weapon_parts/BattleWeaponPartInfo.h"

// Marks the model of a muzzle, with the effects that it adds to its weapon's.
// The game itself doesn't use it: BattleWeaponPartInfo does the job.
class MuzzlePartInfo : public BattleWeaponPartInfo {
 public:
  std::vector<AnimationEffectData> additionalEffects;

  COMPONENT(MuzzlePartInfo, BattleWeaponPartInfo)
  FIELDS(additionalEffects)
};
