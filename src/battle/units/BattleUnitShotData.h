/*
 * Holds one shot as plain copied values, filled either from separate arguments or from a network
 * event.
 */
#pragma once

#include "data/catalogue/WeaponType.h"
#include "network/realtime/battle/ShotTarget.h"

namespace Vexil::Network::Nexar::Battle::Event {
// The forward declaration is enough for the constructor's reference parameter; code that builds a
// shot from an event needs the full definition from CombatEvents.h.
struct BattleUnitShotEvent;
}

// One shot of a battle unit's weapon.
struct BattleUnitShotData {
  // Hits nothing unless told otherwise.
  BattleUnitShotData(const engine::Vec3& shotOrigin, const engine::Vec3& hitPoint, const engine::Vec3& hitNormal,
                     ::WeaponType weaponType, const BattleUnitShotTarget& shotTarget = {})
      : ShotOrigin(shotOrigin),
        HitPoint(hitPoint),
        HitNormal(hitNormal),
        WeaponType(weaponType),
        ShotTarget(shotTarget) {}
  explicit BattleUnitShotData(const Vexil::Network::Nexar::Battle::Event::BattleUnitShotEvent& event);

  engine::Vec3 ShotOrigin;
  engine::Vec3 HitPoint;
  engine::Vec3 HitNormal;
  ::WeaponType WeaponType;
  BattleUnitShotTarget ShotTarget;
};
