/*
 * Casts a shooter's rays and turns what they strike into target records. Scan answers what is
 * under the crosshair and may use a thick cast, while StraightShotV2 uses thin rays for a real
 * shot, so a target can show under the crosshair and still be missed. Both go through
 * StraightShotPlayer and StraightShotBattleUnit, which decide whether the victim may be shot by
 * this shooter.
 */
#include "battle/weapons/calculators/HitScan.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersLayersManager.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "battle/units/combat/ShootingUtils.h"
#include "battle/weapons/WeaponTypeHelper.h"
#include "battle/weapons/calculators/RaycastUtils.h"

using engine::Hit;
using engine::Physics;
using WeaponCalculation::BasePlayerBodyPart;
using WeaponCalculation::ShootingUtils;

namespace {

bool IsBone(const engine::Object& object) {
  return object.Name().starts_with(ShootingUtils::PLAYER_COLLIDER_NAME_PREFIX);
}

bool IsBattleUnitCollider(const Hit& hit) {
  return hit.Collider->Owner().Tag() == ShootingUtils::BATTLE_UNIT_TAG;
}

// Adds the struck point to a finished record. Shield records don't pass through here, so they get
// no point from the ray.
ShotTarget At(const Hit& hit, ShotTarget target) {
  target.HitPoint = hit.Point;
  return target;
}

}  // namespace

// The mask is read once, so a later change of the shooter's layers needs a new HitScan. The
// shooter is held by reference and must outlive this object.
HitScan::HitScan(const WeaponServices& services, Battle::IBattlePlayer& shooter)
    : _relationships(services.Relationships), _shooter(shooter), _layerMask(services.Layers.GetLayerMask(shooter)) {}

bool HitScan::IsPlayerCollider(const Hit& hit) {
  return hit && IsBone(hit.Collider->Owner());
}

// ---- the target test

ScanResult HitScan::Scan(const engine::Ray& ray, WeaponType type, float distance) const {
  const Hit hit = Cast(ray, type, distance);
  if (IsPlayerCollider(hit)) {
    return ScanPlayer(hit);
  }
  return hit && IsBattleUnitCollider(hit) ? ScanBattleUnit(hit) : ScanResult();
}

// The radius is how far a target may lie beside the ray: 1.5 for close combat weapons, 0.05 for
// the others that use the sphere.
Hit HitScan::Cast(const engine::Ray& ray, WeaponType type, float distance) const {
  if (type == WeaponType::SNIPER_RIFLE || type == WeaponType::SHOT_GUN) {
    return Physics::Raycast(ray, distance, _layerMask);
  }
  const float radius = WeaponTypeHelper::IsCloseCombatWeapon(type) ? HAND_WEAPON_SCAN_CYLINDER : SCAN_CYLINDER;
  return Physics::SphereCast(ray.Origin, radius, ray.Direction, distance, _layerMask);
}

// A shield, or a player who may not be shot, gives an empty result, so neither counts as a target
// under the crosshair.
ScanResult HitScan::ScanPlayer(const Hit& hit) const {
  const std::optional<ShotTarget> target = StraightShotPlayer(hit);
  if (!target || target->TargetType != ShotTargetType::PLAYER) {
    return {};
  }
  const engine::Object& victim = hit.Object->Get<BasePlayerBodyPart>()->Player()->Owner();
  return Found(*target, victim);
}

ScanResult HitScan::ScanBattleUnit(const Hit& hit) const {
  const std::optional<ShotTarget> target = StraightShotBattleUnit(hit);
  // The collider component is there: StraightShotBattleUnit returns a target only after finding
  // it.
  return target ? Found(*target, *hit.Collider->Get<BattleUnitHitCollider>()->Root()) : ScanResult();
}

ScanResult HitScan::Found(const ShotTarget& target, const engine::Object& object) const {
  return {true, engine::Distance(object.Position(), _shooter.Owner().Position()), target.TargetType, target.TargetID};
}

// ---- a fired shot

std::optional<Shot> HitScan::StraightShotV2(std::span<const engine::Ray> rays, WeaponType type) const {
  const std::vector<Hit> hits = RaycastUtils::AsyncRaycast(rays, engine::UNLIMITED, _layerMask);
  // This also holds for an empty list of rays, so front() below has an element to read.
  if (std::ranges::none_of(hits, &Hit::operator bool)) {
    return std::nullopt;
  }
  Shot shot(hits.front().Point, hits.front().Normal, type);
  for (const Hit& hit : hits) {
    // A ray that missed, or that struck someone who may not be shot, adds no record. The shot can
    // therefore come back without targets.
    if (const std::optional<ShotTarget> target = hit ? ShotTargetFromRaycastHit(hit) : std::nullopt) {
      shot.AddTarget(*target);
    }
  }
  return shot;
}

// Bones are tested first, then battle units, and the rest is a wall. A victim who may not be shot
// gives no record at all, rather than a wall.
std::optional<ShotTarget> HitScan::ShotTargetFromRaycastHit(const Hit& hit) const {
  if (IsBone(*hit.Object)) {
    // What hangs below a bone without being one is a shield.
    return IsPlayerCollider(hit) ? StraightShotPlayer(hit) : ShootingUtils::CreateShieldShotTarget();
  }
  return IsBattleUnitCollider(hit) ? StraightShotBattleUnit(hit) : At(hit, ShootingUtils::CreateWallShotTarget(hit));
}

std::optional<ShotTarget> HitScan::StraightShotPlayer(const Hit& hit) const {
  const auto part = hit.Object->Get<BasePlayerBodyPart>();
  if (!part || !ShootingUtils::CanPlayerBeShot(part->Player(), _shooter, _relationships)) {
    return std::nullopt;
  }
  // A shield can be a body part too. It is sorted out before the player's record is made, so a
  // blocked hit carries neither his ID nor a hit zone.
  if (ShootingUtils::IsItShield(*part, part->Player())) {
    return ShootingUtils::CreateShieldShotTarget();
  }
  return At(hit, {part->Player()->ActorID(), ShotTargetType::PLAYER, part->HitZone()});
}

std::optional<ShotTarget> HitScan::StraightShotBattleUnit(const Hit& hit) const {
  const auto part = hit.Collider->Get<BattleUnitHitCollider>();
  if (!part || !ShootingUtils::CanBattleUnitBeShot(part->View(), _shooter, _relationships)) {
    return std::nullopt;
  }
  return At(hit,
            {part->View()->BattleUnitID(), ShotTargetType::BATTLE_UNIT, static_cast<std::uint8_t>(part->HitZone())});
}
