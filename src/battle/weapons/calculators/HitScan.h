#pragma once

#include <optional>
#include <span>

#include "battle/weapons/Shot.h"
#include "battle/weapons/WeaponServices.h"
#include "engine/physics/Physics.h"

namespace Battle {
class IBattlePlayer;
}

// What lies under the crosshair.
struct ScanResult {
  bool hasTarget = false;
  float distanceToTarget = 0;  // between the two, not along the ray
  ShotTargetType TargetType = ShotTargetType::NONE;
  int TargetID = -1;
};

// Sends one shooter's rays into the world and tells what they strike: a player, a battle unit, or else a wall.
class HitScan {
 public:
  static constexpr float SCAN_CYLINDER = 0.05f;
  static constexpr float HAND_WEAPON_SCAN_CYLINDER = 1.5f;

  HitScan(const WeaponServices& services, Battle::IBattlePlayer& shooter);

  // The target test. It forgives a near miss, but for sniper rifles and shotguns.
  ScanResult Scan(const engine::Ray& ray, WeaponType type, float distance = engine::UNLIMITED) const;
  // A record for each ray that struck something; none when all went into the sky. The first ray places the shot.
  std::optional<Shot> StraightShotV2(std::span<const engine::Ray> rays, WeaponType type) const;

  int LayerMask() const { return _layerMask; }
  static bool IsPlayerCollider(const engine::Hit& hit);

 private:
  engine::Hit Cast(const engine::Ray& ray, WeaponType type, float distance) const;
  ScanResult ScanPlayer(const engine::Hit& hit) const;
  ScanResult ScanBattleUnit(const engine::Hit& hit) const;
  ScanResult Found(const ShotTarget& target, const engine::Object& object) const;
  std::optional<ShotTarget> ShotTargetFromRaycastHit(const engine::Hit& hit) const;
  std::optional<ShotTarget> StraightShotPlayer(const engine::Hit& hit) const;
  std::optional<ShotTarget> StraightShotBattleUnit(const engine::Hit& hit) const;

  Battle::IPlayersRelationshipsController& _relationships;
  Battle::IBattlePlayer& _shooter;
  int _layerMask;
};
