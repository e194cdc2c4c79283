/*
 * Turns a unit's wish to fire into the data of one shot. Fire() checks the server's clock, spreads
 * a ray from the camera, casts it and has TargetOf() sort what was hit into player, unit, wall or
 * shield. The shot count and the next allowed time carry over between calls: the count feeds the
 * spread, the time sets the pace. A cast that hits nothing changes neither.
 */
#include "battle/units/targeting/BattleUnitShotCalculator.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/combat/PlayerBodyParts.h"
#include "battle/units/combat/ShootingUtils.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/calculators/WeaponSpreadCalculator.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"

using WeaponCalculation::ShootingUtils;

namespace {

// The radius of the cast, so a shot is slightly thicker than a line.
constexpr float CAST_CYLINDER = 0.05f;

// A shield has no owner in the result: the ID is 0 and the zone is that of a metal wall.
BattleUnitShotTarget ShieldTarget() {
  return {0, ShotTargetType::PLAYER_ITEM, static_cast<std::uint8_t>(WallHitZone::METAL)};
}

bool IsPartOfPlayer(const engine::Object& object) {
  return object.Name().starts_with(ShootingUtils::PLAYER_COLLIDER_NAME_PREFIX);
}

}  // namespace

BattleUnitShotCalculator::BattleUnitShotCalculator(std::shared_ptr<BattleWeapon> wpn,
                                                   const engine::Ref<engine::Camera>& calculateCamera,
                                                   const BattleUnitBase::PlayerRef& calculatePlayer,
                                                   const Battle::IPlayersRelationshipsController& relationships,
                                                   int layerMaskToHit)
    : _wpn(std::move(wpn)),
      _calculateCamera(calculateCamera),
      _calculatePlayer(calculatePlayer),
      _relationships(relationships),
      _layerMaskToHit(layerMaskToHit) {}

bool BattleUnitShotCalculator::CanFire() const {
  // The exact moment counts as allowed already.
  return BattleServerTimeManager::Since(_nextShootWillBeAllowedTime) >= 0;
}

std::optional<BattleUnitShotData> BattleUnitShotCalculator::Fire() {
  if (!CanFire()) {
    return std::nullopt;
  }
  // Uses the count before this shot, which is raised only once something is hit.
  const float spread = WeaponSpreadCalculator::CalculateSpreadAngleByPreset(_shotCount, _wpn->WeaponSpread());
  const engine::Ray ray = WeaponSpreadCalculator::CalculateRay(spread, *_calculateCamera, SpreadDistribution::Angular);
  // The longest of the three, whichever it is, so the cast doesn't rely on their order.
  const float range = std::max({_wpn->ShortRange(), _wpn->MediumRange(), _wpn->LongRange()});
  const engine::Hit hit = engine::Physics::SphereCast(ray.Origin, CAST_CYLINDER, ray.Direction, range, _layerMaskToHit);
  // Nothing in range means no shot and no wait: the next call may try again at once.
  if (!hit) {
    return std::nullopt;
  }
  ++_shotCount;
  // In a series the next one doesn't wait for what this one had to wait for its step.
  const bool isInSeries = BattleServerTimeManager::Since(_nextShootWillBeAllowedTime) < _wpn->ShotDurMSec();
  // With 100 ms a shot, allowed at 1000 and fired at 1020, the next is due at 1100, not 1120, so
  // the rate holds. Fired at 1500 after a pause, it is due at 1600, so missed shots aren't made up
  // for.
  _nextShootWillBeAllowedTime =
      (isInSeries ? _nextShootWillBeAllowedTime : BattleServerTimeManager::ServerTimestamp()) + _wpn->ShotDurMSec();
  return BattleUnitShotData(ray.Origin, hit.Point, hit.Normal, _wpn->Type(), TargetOf(hit));
}

BattleUnitShotTarget BattleUnitShotCalculator::TargetOf(const engine::Hit& hit) const {
  // Players are told by the name of the hit object, units by the tag of the collider's owner.
  // Whatever is neither counts as a wall.
  if (IsPartOfPlayer(*hit.Object)) {
    return PlayerTargetOf(hit);
  }
  if (hit.Collider->Owner().Tag() == ShootingUtils::BATTLE_UNIT_TAG) {
    return UnitTargetOf(hit);
  }
  return {0, ShotTargetType::WALLS, static_cast<std::uint8_t>(ShootingUtils::GetWallHitZoneByTag(hit.Object->Tag()))};
}

// What takes no damage rings like a shield.
BattleUnitShotTarget BattleUnitShotCalculator::PlayerTargetOf(const engine::Hit& hit) const {
  const auto part = hit.Object->Get<WeaponCalculation::BasePlayerBodyPart>();
  // The collider must belong to a player as well as the object, so a thing that he carries with a
  // collider of its own counts as a shield.
  if (!IsPartOfPlayer(hit.Collider->Owner()) || !part) {
    return ShieldTarget();
  }
  const BattleUnitBase::PlayerRef player = part->Player();
  // The unit's own player, those whom the rules protect and real shields end up the same: the shot
  // lands but names no player.
  if (player == _calculatePlayer || !ShootingUtils::CanPlayerBeShot(player, _calculatePlayer, _relationships) ||
      ShootingUtils::IsItShield(*part, player)) {
    return ShieldTarget();
  }
  return {player->ActorID(), ShotTargetType::PLAYER, part->HitZone()};
}

BattleUnitShotTarget BattleUnitShotCalculator::UnitTargetOf(const engine::Hit& hit) const {
  const auto collider = hit.Collider->Get<BattleUnitHitCollider>();
  // The shot still goes out with its hit point, but with a default target instead of the unit.
  if (!collider || !ShootingUtils::CanBattleUnitBeShot(collider->View(), _calculatePlayer, _relationships)) {
    return {};
  }
  return {collider->View()->BattleUnitID(), ShotTargetType::BATTLE_UNIT,
          static_cast<std::uint8_t>(collider->HitZone())};
}
