/*
 * Measures how an object moved and turned between two calls and reduces the movement to
 * directions. calculateControllDirection calls calculateDelta, which also moves the reference pose
 * on, so calling both in one step leaves the second with only what happened since the first.
 */
#include "foundation/TransformDelta.h"

#include "engine/text/Format.h"

using engine::Vec3;

Vec3 TransformDelta::NormalizedWorldDelta() const {
  const Vec3 unit = WorldDelta.Normalised();
  return {WorldDelta.x <= 1 ? WorldDelta.x : unit.x, WorldDelta.y <= 1 ? WorldDelta.y : unit.y,
          WorldDelta.z <= 1 ? WorldDelta.z : unit.z};
}
std::string TransformDelta::ToText() const {
  return Format("localDelta:{0}, worldDelta:{1}, angularDelta:{2}", localDelta, WorldDelta, angularDelta);
}

namespace {
// Movement from -0.1 to 0.1 counts as none: a local delta of x = 0.5 and z = -0.05 gives right and
// none.
MoveDirection Choose(float movement, MoveDirection positive, MoveDirection negative) {
  return movement > 0.1f ? positive : movement < -0.1f ? negative : MoveDirection::none;
}
}  // namespace

TwoSideControllDirection::TwoSideControllDirection(const TransformDelta& delta)
    : vertical(Choose(delta.localDelta.x, MoveDirection::right, MoveDirection::left)),
      horizontal(Choose(delta.localDelta.z, MoveDirection::forward, MoveDirection::backward)) {}
std::string TwoSideControllDirection::ToText() const {
  return Format("horizontal:{0},vertical:{1}", horizontal, vertical);
}

// The object must exist, as its position is read here; starting from it keeps the first delta from
// counting the way from the origin.
TransformDeltaAndDirection::TransformDeltaAndDirection(const engine::Ref<engine::Object>& object)
    : _transf(object), _lastPosition(object->Position()) {}
// The returned reference is to a member that the next call overwrites.
const TransformDelta& TransformDeltaAndDirection::calculateDelta() {
  const Vec3 moved = _transf->Position() - _lastPosition;
  _handle = {_transf->DirectionToLocal(moved), moved, _transf->Rotation().Angles() - _lastRotation.Angles()};
  _lastPosition = _transf->Position();
  _lastRotation = _transf->Rotation();
  return _handle;
}
const TwoSideControllDirection& TransformDeltaAndDirection::calculateControllDirection() {
  return _controllDirection = TwoSideControllDirection(calculateDelta());
}
