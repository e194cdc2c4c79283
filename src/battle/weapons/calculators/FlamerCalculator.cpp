/*
 * Adds to an ordinary straight shot the living enemies who stand within range and angle of its
 * line and not far behind cover. The base class fires first, and its hit point becomes the axis of
 * the cone.
 */
#include "battle/weapons/calculators/FlamerCalculator.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "foundation/GameLayers.h"

using engine::Vec3;

namespace {

constexpr Vec3 FLAME_OFFSET{0, 3.5f, 0};
// So far flames lick around cover.
constexpr float COVER_REACH = 5;
constexpr int BOT_COVER_MASK = GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::IGNORE_MY_PHYSICS);
constexpr int COVER_MASK = BOT_COVER_MASK & GameLayers::AllBut(GameLayers::WEAPON_CAMERA);

}  // namespace

std::optional<Shot> FlamerCalculator::Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                           Battle::IBattlePlayer& player) {
  std::optional<Shot> shot = WeaponCalculator::Fire(motionState, camera, player);
  // While _hasTarget is false, the shot leaves as the base class made it.
  if (shot && _hasTarget) {
    SegmentShot(player, *shot);
  }
  return shot;
}

void FlamerCalculator::SegmentShot(Battle::IBattlePlayer& shooter, Shot& shot) const {
  const Vec3 origin = shooter.Owner().Position() + FLAME_OFFSET;
  const Vec3 aim = shot.HitPoint - origin;
  // The enemy hit by the straight shot is skipped below, or he would be entered twice.
  const int struckAlready = shot.HasPlayerTargets() ? shot.GetTarget()->TargetID : -1;
  for (const engine::Ref<Battle::IBattlePlayer>& enemy : LivingEnemiesOf(shooter)) {
    const Vec3 way = enemy->Owner().Position() + FLAME_OFFSET - origin;
    // The servers' numbers for the cone are radians, though the spread reads the same ones as degrees.
    const bool isInCone = engine::AngleBetween(way, aim) * engine::RADIANS <= _weapon.Angle();
    // The cast comes last, so enemies out of range or outside the cone cost no ray.
    if (enemy->ActorID() != struckAlready && way.Length() <= _weapon.LongRange() && isInCone &&
        CanHitTarget({origin, way.Normalised()}, way.Length(), false)) {
      shot.AddTarget({enemy->ActorID(), ShotTargetType::PLAYER, static_cast<std::uint8_t>(PlayerHitZone::BASE)});
    }
  }
}

// For a target at 20, cover at 16 lets the flame through (16 + 5 >= 20), while cover at 14 stops
// it. A target within 5 is reached whatever stands between.
bool FlamerCalculator::CanHitTarget(const engine::Ray& ray, float distance, bool isBot) {
  const engine::Hit hit = engine::Physics::Raycast(ray, distance + COVER_REACH, isBot ? BOT_COVER_MASK : COVER_MASK);
  return !hit || hit.Distance + COVER_REACH >= distance;
}
