#pragma once

#include "battle/units/BattleUnitBase.h"

namespace engine {
class Camera;
struct Hit;
}  // namespace engine

// Fires the gun of a turret or a helicopter along its camera, as often as the weapon allows.
class BattleUnitShotCalculator {
 public:
  // The mask has the layers that the owner's own shots hit.
  BattleUnitShotCalculator(std::shared_ptr<BattleWeapon> wpn, const engine::Ref<engine::Camera>& calculateCamera,
                           const BattleUnitBase::PlayerRef& calculatePlayer,
                           const Battle::IPlayersRelationshipsController& relationships, int layerMaskToHit);

  bool CanFire() const;
  // None when it is too early, or nothing in range is hit: that doesn't count as a shot.
  std::optional<BattleUnitShotData> Fire();

 private:
  BattleUnitShotTarget TargetOf(const engine::Hit& hit) const;
  BattleUnitShotTarget PlayerTargetOf(const engine::Hit& hit) const;
  BattleUnitShotTarget UnitTargetOf(const engine::Hit& hit) const;

  std::shared_ptr<BattleWeapon> _wpn;
  engine::Ref<engine::Camera> _calculateCamera;
  BattleUnitBase::PlayerRef _calculatePlayer;
  const Battle::IPlayersRelationshipsController& _relationships;
  int _layerMaskToHit;
  int _shotCount = 0;
  std::int64_t _nextShootWillBeAllowedTime = 0;
};
