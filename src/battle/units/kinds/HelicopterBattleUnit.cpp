/*
 * Flies a helicopter and fires its gun, either from relayed data or by itself. The remote form
 * passes poses to the rigid body and turns the gun along each shot it is told of. The controllable
 * form picks a path in Start, and then each UpdateUnit aims, moves along the spline and fires,
 * reporting moves and shots through its callbacks. Both forms move the model by the same
 * SetPositionAndRotation.
 */
#include "battle/units/kinds/HelicopterBattleUnit.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "engine/physics/RigidBody.h"
#include "foundation/SplineAgent.h"

REGISTER(HelicopterBattleUnitView)

namespace {

struct PathPoint {
  float Progress = 0;
  float Distance = std::numeric_limits<float>::infinity();
};

// Infinitely far without a path.
PathPoint NearestPoint(const engine::Ref<Spline>& path, const engine::Vec3& position) {
  constexpr int SAMPLES = 256;
  PathPoint nearest;
  for (int i = 0; path && !path->points.empty() && i < SAMPLES; ++i) {
    // Runs from 0 to 255/256, so the path's very end isn't sampled; i = 64 gives 0.25.
    const float progress = static_cast<float>(i) / SAMPLES;
    const float distance = engine::Distance(path->Sample(progress), position);
    // Strictly nearer, so of equally near samples the earliest wins.
    if (distance < nearest.Distance) {
      nearest = {progress, distance};
    }
  }
  return nearest;
}

}  // namespace

void HelicopterBattleUnitView::MovePosition(const engine::Vec3& position) {
  _rigidBody->MoveTo(position);
}

void HelicopterBattleUnitView::MoveRotation(const engine::Quat& rotation) {
  _rigidBody->TurnTo(rotation);
}

// ---- the remote form

HelicopterBattleUnit::HelicopterBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability,
                                           std::shared_ptr<BattleWeapon> wpn,
                                           IBattleUnitsGameDataProvider& gameDataProvider)
    : ArmedBattleUnit(owner, unitID, BattleUnitType::Copter, KillStreakType::HelicopterTurret, durability,
                      std::move(wpn), gameDataProvider) {}

void HelicopterBattleUnit::SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                                                  const std::optional<engine::Vec3>& rotation) {
  const engine::Ref<HelicopterBattleUnitView> view = View();
  if (view && position) {
    view->MovePosition(*position);
  }
  if (view && rotation) {
    view->MoveRotation(engine::Quat::FromAngles(*rotation));
  }
}

void HelicopterBattleUnit::ProcessShootingData(const BattleUnitShotData& shot) {
  if (const engine::Ref<HelicopterBattleUnitView> view = View()) {
    view->SetTurretGunOrientationForceWithoutOrbitalTransform(engine::Quat::LookAlong(shot.HitPoint - shot.ShotOrigin));
  }
  ArmedBattleUnit::ProcessShootingData(shot);
}

void HelicopterBattleUnit::DestroyUnit(DestroyReason /*reason*/) {
  RemoveUnit();
  BattleEffectManager::Instance().HelicopterExplosionEffect(CurrentPosition(), engine::Vec3::Up());
}

std::shared_ptr<BattleUnitBase> HelicopterBattleUnit::TurnIntoControllable(
    const BattleUnitsCreationData& creationData) {
  return std::make_shared<HelicopterBattleUnitControllable>(*this, creationData);
}

// ---- the controllable form

HelicopterBattleUnitControllable::HelicopterBattleUnitControllable(const HelicopterBattleUnit& remote,
                                                                   BattleUnitsCreationData creationData)
    : HelicopterBattleUnit(remote), _reports(std::move(creationData)) {
  // TakeOver calls Start, which reads _reports; the initialiser list has filled it by now.
  TakeOver();
}

void HelicopterBattleUnitControllable::Start(const engine::Vec3& position, const engine::Vec3& /*rotation*/) {
  // Without a weapon there is no gunner: the unit flies but neither tracks nor fires.
  if (_wpn) {
    _gunner.emplace(ArmedView(), _wpn, _gameDataProvider, MIN_SHOOT_ANGLE);
  }
  _splineAgent = View()->Get<SplineAgent>();
  const PathPoint entry = NearestPoint(_reports.Waypoints, position);
  const PathPoint circle = NearestPoint(_reports.LoopedWaypoints, position);
  // With the loop 12 away and the first path 40, it joins the loop at once; on a tie it takes the
  // first path. Both distances are infinite when neither path has points, and then Follow isn't
  // called.
  if (circle.Distance < entry.Distance) {
    Follow(_reports.LoopedWaypoints, circle.Progress);
  } else if (std::isfinite(entry.Distance)) {
    Follow(_reports.Waypoints, entry.Progress);
  }
  _splineAgent->UpdateAgentBySpline();
  _splineAgent->UseDirection = true;
}

void HelicopterBattleUnitControllable::Follow(const engine::Ref<Spline>& path, float progress) {
  _splineAgent->Init(path);
  _splineAgent->currentProgress = progress;
  // Only the loop repeats, and Fly reads this flag to tell which path it is on.
  _splineAgent->RepeatProgress = path == _reports.LoopedWaypoints;
}

void HelicopterBattleUnitControllable::UpdateUnit() {
  if (!BattleUnitView()) {
    return;
  }
  // The result guards Fire below: it can be true only with a gunner, so _gunner needs no second
  // check there.
  _isTargetTracked = _gunner && _gunner->TurnToBestTarget();
  Fly();
  if (const auto shot = _isTargetTracked ? _gunner->Fire() : std::nullopt) {
    _reports.OnUnitMadeShotCallback(*this, *shot);
  }
}

// On a map without paths it hovers.
void HelicopterBattleUnitControllable::Fly() {
  if (!_splineAgent->spline) {
    return;
  }
  // Without a loop it stays on the first path even after its end. With one, it enters at progress
  // 0 and not at the nearest point, so the loop's start should lie where the first path ends.
  if (!_splineAgent->RepeatProgress && _splineAgent->currentProgress >= 1 && _reports.LoopedWaypoints) {
    Follow(_reports.LoopedWaypoints, 0);
  }
  _splineAgent->UpdateAgent();
  const engine::Vec3 position = _splineAgent->CurrentPosition();
  const engine::Vec3 rotation = _splineAgent->CurrentRotation().Angles();
  SetPositionAndRotation(position, rotation);
  _reports.OnUnitChangedPositionOrRotationCallback(*this, position, rotation);
}
