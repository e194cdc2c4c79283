/*
 * Works out a grenade throw on this client: when the hand lets go, which path the grenade takes
 * and when it blows. Launch starts a wind-up, Update reports its end once, and ThrowAsBattleUnit
 * then finds the origin and direction, lets Fly trace the path step by step and stamps the points
 * with server time. The path is computed in full at the moment of the throw, not frame by frame.
 * The cooldown runs from that moment too, and CanLaunch and GetCooldownProgress both read it
 * through CooldownLeft.
 */
#include "battle/weapons/BattleGrenadeCalculator.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/avatar/players/PlayerMotionState.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/IBattlePlayersLayersManager.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/flight/TrajectoryCalculator.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/Utils.h"

using engine::Log;
using engine::Physics;
using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle::DataContract;

namespace {

// About 8 degrees, so that the grenade leaves in an arc a little above the line of sight.
constexpr float THROW_LIFT = 0.13962634f;  // radians above the crosshair
constexpr float AIM_LENGTH = 50;
// Tiny but not zero: Fly stops at once on a zero velocity, while this one lets gravity take over
// and the grenade drops beside the dead player.
constexpr float DEAD_HAND_VELOCITY = 0.0001f;
// A bottle has no fuse from which a number of points could be derived, so this bounds its flight
// when it meets no floor.
constexpr int MAX_POINTS_FOR_MOLOTOV = 50;
// Compared with the upward part of a surface normal. Above 0.75 the surface leans less than about
// 41 degrees and counts as floor; a steeper one makes the bottle bounce.
constexpr float MAX_DOT_PRODUCT_TO_USE_MOLOTOV_REFLECTION = 0.75f;
constexpr int POINTS_PER_TURN = 10;

std::int64_t Now() {
  return BattleServerTimeManager::ServerTimestamp();
}

// Velocities are metres in one step.
struct Throw {
  Vec3 Origin;
  Vec3 Velocity;
  int LayerMask = 0;
  // The origin counts as one of them, so 30 points are at most 29 steps.
  int MaxPoints = 0;
  bool BreaksOnFloor = false;
};

// Speed is the length after the loss, which the caller has already taken off. One step of gravity
// is subtracted here because Fly applies its own only to steps without a hit.
Vec3 Bounce(const Vec3& velocity, const Vec3& normal, float speed) {
  Vec3 result = engine::Reflect(velocity, normal).Normalised() * speed;
  const float rise = result.y - Configuration::GrenadeGravityInUnits();
  // A grenade that would no longer rise gets a small push off the surface instead: 0.1 upwards
  // from a floor, 0.1 downwards from a ceiling. Otherwise the next step would lead straight back
  // into the floor.
  result.y = rise > 0 ? rise : 0.1f * engine::Sign(normal.y);
  return result;
}

// One pass is one time step. A free step adds the whole velocity and then lowers it by gravity; a
// blocked step ends at the hit point, and the next one starts there with the bounced velocity. The
// result holds at least the origin, which TimedAndTurning relies on when it divides by the number
// of points.
std::vector<Vec3> Fly(const Throw& thrown) {
  std::vector<Vec3> points{thrown.Origin};
  Vec3 velocity = thrown.Velocity;
  while (velocity != Vec3() && std::ssize(points) < thrown.MaxPoints) {
    const engine::Hit hit = TrajectoryCalculator::FindObstacle(points.back(), velocity, thrown.LayerMask);
    if (!hit) {
      points.push_back(points.back() + velocity);
      velocity.y -= Configuration::GrenadeGravityInUnits();
      continue;
    }
    points.push_back(hit.Point);
    // The configured value is used as a factor: a speed of 0.8 with 0.5 leaves 0.4 for the next
    // step.
    const float speed = velocity.Length() * Configuration::GrenadeSpeedPercentAfterReflection();
    // The hit point is already stored, so the path ends on the surface, whether the grenade has
    // become too slow or the bottle has broken.
    if (speed <= Configuration::GrenadeMinSpeedToSleep() ||
        (thrown.BreaksOnFloor && hit.Normal.y > MAX_DOT_PRODUCT_TO_USE_MOLOTOV_REFLECTION)) {
      break;
    }
    velocity = Bounce(velocity, hit.Normal, speed);
  }
  return points;
}

// At what the lifted crosshair points, or along it when that is far.
Vec3 ThrowDirection(const engine::Camera& camera, const Vec3& origin, int layerMask) {
  // The middle of the screen. The ray starts at the camera but the grenade starts at the hand, so
  // a hit within AIM_LENGTH is aimed at from the hand; the bare ray direction would miss a near
  // target to the side.
  engine::Ray aim = camera.ViewportRay(0.5f, 0.5f);
  aim.Direction = engine::TurnTowards(aim.Direction, Vec3::Up(), THROW_LIFT, 0);
  const engine::Hit hit = Physics::Raycast(aim, AIM_LENGTH, layerMask);
  return hit ? (hit.Point - origin).Normalised() : aim.Direction;
}

// Zero is replaced too, which is what a table without the number gives. The result is positive, so
// the throw gets a real velocity.
float CheckedSpeed(float speed) {
  if (speed > 0) {
    return speed;
  }
  Log::Error("GrenadeError! Grenade initSpeed < 0. Making initSpeed = 1!");
  return 1;
}

int PointsWithin(int fuseMSec) {
  // Whole steps only: with 100 ms a step, a fuse of 3000 gives 30 points and one of 250 gives 2. A
  // fuse shorter than one step gives 0 and falls through to the replacement below.
  const int points = fuseMSec / BattleGrenadeUnitThrowingDataBase::PointDurationMSec();
  if (points >= 1) {
    return points;
  }
  Log::Error("GrenadeError! Grenade maxSteps < 0. Making maxSteps = 2!");
  return 2;
}

int TimeOfPoint(std::size_t index) {
  return static_cast<int>(Now() +
                          static_cast<std::int64_t>(index) * BattleGrenadeUnitThrowingDataBase::PointDurationMSec());
}

std::shared_ptr<BattleGrenadeUnitThrowingDataBase> Timed(const std::vector<Vec3>& points) {
  std::vector<TrajectoryPointData> way;
  for (const Vec3& point : points) {
    // The size before the push is the index of this point, so the origin gets index 0 and the
    // present time.
    way.push_back({point, TimeOfPoint(way.size())});
  }
  const auto data = std::make_shared<BattleGrenadeUnitThrowingData>();
  data->SetMoveTrajectory(std::move(way));
  return data;
}

// It tumbles about its x axis, and ends on a whole turn.
std::shared_ptr<BattleGrenadeUnitThrowingDataBase> TimedAndTurning(const std::vector<Vec3>& points) {
  const auto count = static_cast<float>(points.size());
  // One turn for each ten points begun, spread evenly. With 25 points that is 3 turns, 1080 / 25 =
  // 43.2 degrees a point, and the last point stands at 25 * 43.2 = 1080 degrees.
  const float degreesPerPoint = std::ceil(count / POINTS_PER_TURN) * 360 / count;
  std::vector<TrajectoryTransformData> way;
  for (const Vec3& point : points) {
    // Counted from 1, so the first point is already turned by one share and the last one completes
    // the turn.
    const auto turn = engine::Quat::AboutAxis(Vec3::Right(), degreesPerPoint * static_cast<float>(way.size() + 1));
    way.push_back({point, Vexil::Utils::PackRotation(turn.Angles()), TimeOfPoint(way.size())});
  }
  const auto data = std::make_shared<BattleGrenadeUnitThrowingDataWithRotation>();
  data->SetMoveTrajectory(std::move(way));
  return data;
}

// These kinds take effect where the flight ends, even if the fuse would still have time left.
bool BlowsWhenItLies(GrenadeType type) {
  return type == GrenadeType::Smoke || type == GrenadeType::Fire || type == GrenadeType::Toxic;
}

}  // namespace

bool BattleGrenadeCalculator::CanLaunch() const {
  // Thrown and Blown don't block by themselves; after the throw the cooldown alone decides.
  return _state != State::Launching && _state != State::Throwing && CooldownLeft() == 0;
}

std::int64_t BattleGrenadeCalculator::CooldownLeft() const {
  // Before the first throw there is nothing to wait for.
  if (!_lastShotTimeMSec) {
    return 0;
  }
  return std::max<std::int64_t>(_grenade.CooldownMsec() - BattleServerTimeManager::Since(*_lastShotTimeMSec), 0);
}

float BattleGrenadeCalculator::GetCooldownProgress() const {
  // The cooldown starts with the throw, so during the wind-up it may read as over. One millisecond
  // is put in its place to keep the result just below 1. In the other states, 3000 left of 5000
  // gives 0.4.
  const std::int64_t left = _state == State::Launching ? 1 : CooldownLeft();
  return 1 - static_cast<float>(left) / static_cast<float>(_grenade.CooldownMsec());
}

void BattleGrenadeCalculator::Launch() {
  _state = State::Launching;
  _timeToThrowMSec = Now() + GRENADE_LAUNCHING_DURATION_MSEC;
}

bool BattleGrenadeCalculator::Update() {
  // The comparison is strict: the hand lets go on the first update after the full wind-up. The
  // change to Throwing makes the next call return false, so the caller hears of it once.
  if (_state != State::Launching || BattleServerTimeManager::Since(_timeToThrowMSec) <= 0) {
    return false;
  }
  _state = State::Throwing;
  return true;
}

// A bot has no model of the grenade: it leaves from his hand.
std::optional<Vec3> BattleGrenadeCalculator::ThrowOrigin(Battle::IBattlePlayer& player) const {
  // A model, when there is one, wins for bots as well.
  if (const auto& view = _grenade.GrenadeView()) {
    return view->ShotTarget()->Position();
  }
  if (!player.IsLocalPlayer()) {
    return player.WeaponController()->ThrowOrigin();
  }
  // The local player has to throw from the model that he sees, so without it there is no throw.
  Log::Error(Format("Grenade WeaponView is Not Init : {0}", _grenade));
  return std::nullopt;
}

std::shared_ptr<BattleGrenadeUnitThrowingDataBase> BattleGrenadeCalculator::ThrowAsBattleUnit(
    const PlayerMotionState& motionState, const engine::Camera& camera, Battle::IBattlePlayer& player) {
  const std::optional<Vec3> origin = ThrowOrigin(player);
  if (!origin) {
    return nullptr;
  }
  // Set only once the origin is known, so a throw that fails here costs no cooldown. The state
  // isn't touched; the caller moves it on.
  _lastShotTimeMSec = Now();
  const bool turns = _grenade.MovementType() == BattleGrenade::MovementTypes::PositionAndRotation;
  // A turning grenade without a fuse breaks on the floor instead of waiting to blow.
  const bool isBottle = turns && _grenade.BlowDelayMSec() < 1;
  const int mask = _layers != nullptr ? _layers->GetGrenadeLayerMask(player) : Physics::DefaultMask();
  const float speed = motionState.Dead ? DEAD_HAND_VELOCITY : CheckedSpeed(_grenade.FlightVelocity());
  const std::vector<Vec3> points =
      Fly({.Origin = *origin,
           .Velocity = ThrowDirection(camera, *origin, mask) * speed,
           .LayerMask = mask,
           .MaxPoints = isBottle ? MAX_POINTS_FOR_MOLOTOV : PointsWithin(_grenade.BlowDelayMSec()),
           .BreaksOnFloor = isBottle});
  const auto data = turns ? TimedAndTurning(points) : Timed(points);
  // The blow comes at the end of the flight or when the fuse runs out. The end is known only
  // because SetMoveTrajectory has already computed it, so this has to follow the making of the
  // data.
  data->TimeToBlow = isBottle || BlowsWhenItLies(_grenade.GType()) ? data->FlightFinishingMSec()
                                                                   : static_cast<int>(Now() + _grenade.BlowDelayMSec());
  return data;
}
