/*
 * Draws a laser sight as a dot on the first-look weapon and as a beam on others. Init sets which
 * of the two is visible and records the dot's scale, so it must run before the dot is updated.
 * UpdateEffect then reads the shared context afresh at each call; without a context it treats the
 * sight as a beam.
 */
#include "battle/presentation/weapon_parts/LaserSightEffectController.h"

#include "battle/presentation/weapon_parts/WeaponViewStateContext.h"
#include "data/config/Configuration.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"

REGISTER(LaserSightEffectController)

using engine::Vec3;

namespace {
// It passes what bullets pass.
constexpr int DOT_MASK =
    GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::SMOKE, GameLayers::IGNORE_MY_PHYSICS);
constexpr float DOT_RANGE = 10000;
constexpr float DOT_LIFT = 0.015f;  // above paint, as holes
}  // namespace

void LaserSightEffectController::Init(const std::shared_ptr<WeaponViewStateContext>& context) {
  _context = context;
  const bool isFirstLook = context && context->IsfirstLook;
  // Recorded only once: at a later Init the dot may already carry the scale from UpdateDot, and
  // the factors would pile up.
  if (!_originalScale) {
    _originalScale = _dot->Owner().LocalScale();
  }
  if (_beam) {
    _beam->Owner().SetActive(!isFirstLook);
    // This full length stays if tracing obstacles is switched off in the configuration.
    _beam->SetPoint(1, BeamEnd());
  }
  _dot->Owner().SetLayer(GameLayers::DEFAULT);
  _dot->Owner().SetActive(isFirstLook);
}

void LaserSightEffectController::UpdateEffect() {
  if (_context && _context->IsfirstLook) {
    UpdateDot();
  } else if (_beam && Configuration::LaserTraceObstacles()) {
    UpdateBeam();
  }
}

Vec3 LaserSightEffectController::DotDirection() const {
  if (_context->IsAim || !_context->containerTransform) {
    return Owner().VectorToWorld(BeamEnd());
  }
  // Away from aiming, the line follows the weapon's container instead of the sight itself; the
  // correction is applied first, then the container's rotation.
  return _context->containerTransform->Rotation() * engine::Quat::FromAngles(_context->correctionRotation) * BeamEnd();
}

void LaserSightEffectController::UpdateDot() {
  const engine::Ref<engine::Camera> camera = engine::Camera::Main();
  if (!camera) {
    return;
  }
  const Vec3 direction = DotDirection();
  // Zero when the sight points where the camera looks. With a camera vector of (0, 0, 1.7) and a
  // direction of (0.8, 0, 1.5) it is (-0.8, 0, 0.2), so the ray starts shifted by (0.8, 0, -0.2).
  const Vec3 offset = camera->Owner().VectorToWorld(BeamEnd()) - direction;
  const engine::Hit hit =
      engine::Physics::Raycast(camera->ViewportRay(0.5f, 0.5f).Origin - offset, direction, DOT_RANGE, DOT_MASK);
  // Aiming through any optic but the default one hides the dot, even if something is hit.
  const bool isShown = hit && !(_context->IsAim && !_context->IsDefaultOptic);

  engine::Object& dot = _dot->Owner();
  dot.SetActive(isShown);
  if (!isShown) {
    dot.SetLocalScale(*_originalScale);
    return;
  }
  dot.SetPose(hit.Point + hit.Normal * DOT_LIFT, engine::Quat::LookAlong(hit.Normal));
  // The root makes the dot grow more slowly than the distance: with a multiplier of 0.06 the
  // factor is 0.12 at distance 4 and 0.6 at 100.
  dot.SetLocalScale(*_originalScale * _dotEffectSizeMultiplier *
                    std::sqrt(Distance(camera->Owner().Position(), hit.Point)));
}

void LaserSightEffectController::UpdateBeam() {
  const engine::Hit hit =
      engine::Physics::Linecast(Owner().PointToWorld(_beam->Point(0)), Owner().PointToWorld(BeamEnd()));
  // Only the depth of the hit is kept, so that the beam stays on its axis.
  _beam->SetPoint(1, hit ? Vec3(0, 0, Owner().PointToLocal(hit.Point).z) : BeamEnd());
}
