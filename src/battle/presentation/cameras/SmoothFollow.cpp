/*
 * After each frame it reads the drag, chooses a yaw with room behind the pivot, eases yaw and
 * height towards the wanted ones, pulls the place out of walls and looks at the target. The pivot
 * is _troughtTarget if there is one, else the target. _detour is added to the yaw in both cases,
 * _rotation only without a _troughtTarget; a new target resets both.
 */
#include "battle/presentation/cameras/SmoothFollow.h"

#include "battle/presentation/cameras/MouseLook.h"
#include "battle/presentation/cameras/MouseOverLook.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "foundation/GameLayers.h"
#include "foundation/Utils.h"

REGISTER(SmoothFollow)

using engine::Input;
using engine::Vec3;

namespace {
constexpr float MAX_DRAG = 8;  // pixels, and so degrees, in a frame
// Nearer to its target the camera would look down at his hat.
constexpr float LEAST_ROOM = 1.5f;
constexpr float ENOUGH_ROOM = 3;
}  // namespace

void SmoothFollow::OnStarted() {
  Vexil::Utils::ChangeComponentEnableState(Get<MouseLook>(), false);
  // It sets the position and rotation of the same object, so the two must not run together.
  Vexil::Utils::ChangeComponentEnableState(Get<MouseOverLook>(), false);
  _lastPointerPosition = Input::PointerPosition();
}

void SmoothFollow::SetTarget(const ObjectRef& target, const Vec3& positionOffset) {
  _target = target;
  _troughtTarget = nullptr;
  _distance = positionOffset.y;
  _rotation = _detour = 0;
}
void SmoothFollow::SetTargetImmidiate(const ObjectRef& target, const Vec3& positionOffset) {
  SetTarget(target, positionOffset);
  // Comes before the placing, because WantedYaw adds the detour found here.
  AvoidWallBehindPivot();
  Owner().SetPosition(PlaceBehindPivot(WantedYaw(), target->Position().y + _height));
}
void SmoothFollow::SetTroughTarget(const ObjectRef& target, const Vec3& positionOffset) {
  // The yaw is taken from the line between the two objects, so they must differ.
  if (target == _target) {
    engine::Log::Error("Set trought target violation");
    return;
  }
  // SetTarget clears _troughtTarget, so that is assigned only afterwards.
  SetTarget(_target, positionOffset);
  _troughtTarget = target;
}
void SmoothFollow::Abort() {
  _target = _troughtTarget = nullptr;
}

void SmoothFollow::OnAfterFrame() {
  if (!_target) {
    return;
  }
  ReadPointer();
  AvoidWallBehindPivot();
  // Eases from the yaw the camera really has: at 0.02 seconds a frame, 3 * 0.02 covers 6% of what
  // is left.
  const float yaw = engine::LerpAngle(Owner().Angles().y, WantedYaw(), _rotationDamping * engine::Time::Frame());
  const float wantedHeight = Pivot()->Position().y + _height;
  const float height = engine::Lerp(Owner().Position().y, wantedHeight, _heightDamping * engine::Time::Frame());
  Vec3 place = BeforeObstacles(PlaceBehindPivot(yaw, height));
  // A swing past a wall, or up through a floor, is a cut instead.
  if (RoomBehindPivot(yaw) < LEAST_ROOM || engine::Physics::Linecast(Eyes(), place, 1 << GameLayers::DEFAULT)) {
    place = BeforeObstacles(PlaceBehindPivot(WantedYaw(), wantedHeight));
  }
  Owner().SetPosition(place);
  Owner().LookAt(_target->Position() + Vec3::Up() * _heightShift);
}

void SmoothFollow::ReadPointer() {
  // In the frame of the press the pointer may have jumped from its last place, so that frame turns
  // nothing.
  if (Input::PointerHeld() && !Input::PointerDown()) {
    // The whole movement is shortened before x is taken: a drag of (30, 40) becomes (4.8, 6.4) and
    // turns 4.8 degrees.
    _rotation += ClampLength(Input::PointerPosition() - _lastPointerPosition, MAX_DRAG).x;
  }
  _lastPointerPosition = Input::PointerPosition();
}

float SmoothFollow::WantedYaw() const {
  return FreeYaw() + _detour;
}
float SmoothFollow::FreeYaw() const {
  return _troughtTarget ? engine::Quat::LookAlong(_target->Position() - _troughtTarget->Position()).Angles().y
                        : _target->Angles().y + _rotation;
}

// Turns to the nearest side with room, and back when there is room behind him again.
void SmoothFollow::AvoidWallBehindPivot() {
  const auto room = [this](float detour) { return RoomBehindPivot(FreeYaw() + detour); };
  // The two limits keep the camera from flipping to and fro. A detour is kept while it has 1.5 of
  // room and the straight way has less than 3; with 2 behind him, neither state changes.
  if (room(_detour) >= LEAST_ROOM && (_detour == 0 || room(0) < ENOUGH_ROOM)) {
    return;
  }
  // Zero comes first, so a detour ends as soon as it can. If no side has enough room, the present
  // detour stays.
  for (const float detour : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f}) {
    if (room(detour) >= ENOUGH_ROOM) {
      _detour = detour;
      return;
    }
  }
}

float SmoothFollow::RoomBehindPivot(float yaw) const {
  const Vec3 way = -(engine::Quat::FromAngles(0, yaw, 0) * Vec3::Forward());
  const engine::Hit wall =
      engine::Physics::SphereCast(Eyes(), _obstacleOffset, way, _distance, 1 << GameLayers::DEFAULT);
  return wall ? wall.Distance : _distance;
}

Vec3 SmoothFollow::Eyes() const {
  return Pivot()->Position() + Vec3::Up() * _heightShift;
}

Vec3 SmoothFollow::PlaceBehindPivot(float yaw, float height) const {
  const Vec3 place = Pivot()->Position() + _targetDestinationOffset -
                     engine::Quat::FromAngles(0, yaw, 0) * Vec3::Forward() * _distance;
  // The given height replaces y, so only x and z of _targetDestinationOffset count.
  return {place.x, height, place.z};
}

Vec3 SmoothFollow::BeforeObstacles(const Vec3& position) const {
  const engine::Hit hit =
      engine::Physics::SphereCast(Eyes(), _obstacleOffset, position - Eyes(), _distance, 1 << GameLayers::DEFAULT);
  // The centre of the ball where it touches the wall, which keeps the camera _obstacleOffset away
  // from the surface.
  const Vec3 free = hit ? hit.Point + hit.Normal * _obstacleOffset : position;
  return {free.x, position.y, free.z};
}
