#pragma once

#include "battle/core/movement/NetworkTransform.h"
#include "engine/realtime/Values.h"
#include "tutorial/battle/TutorialKit.h"

namespace Tutorial {

// Writes the kit as a battle server would, for the battle's ordinary readers.
class TutorialUtils {
 public:
  // The rotation is in degrees.
  static NetworkTransform NetworkTransfromFrom(const engine::Vec3& position, const engine::Vec3& rotation);
  static engine::Table CreateWeaponDataHashtable(const Battle::TutorialWeapon& weapon);
  static engine::Parameters CreateWeaponDataDictionary(const Battle::TutorialWeapon& weapon);
  static engine::Table CreateGrenadeDataHashtable(const Battle::TutorialGrenade& grenade);
  static engine::Table CreateWearDataHashtable(const Battle::TutorialWear& wear);
  static engine::Parameters CreateWeaponKillstreaksData(const Battle::TutorialKillstreakWeapon& weapon);
};

}  // namespace Tutorial
