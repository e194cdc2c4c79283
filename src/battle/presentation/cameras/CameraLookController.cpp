/*
 * Turns a camera by the mouse, either on the spot or around a target. The base reads the settings
 * at the start and in each frame tells the derived Turn which axes count. SmoothMouseLook averages
 * its recent angles, while SmoothRotateAround computes a place on an orbit and lets a
 * SmoothFollower glide there.
 */
#include "battle/presentation/cameras/CameraLookController.h"

#include <algorithm>
#include <numeric>

#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

REGISTER(CameraLookController)
REGISTER(SmoothMouseLook)
REGISTER(SmoothRotateAround)

using engine::Input;
using engine::Quat;
using engine::Vec3;

Vec3 SmoothFollower::Update(const Vec3& target, float seconds) {
  // The first call has no position yet and takes the target itself, so there is no glide from the
  // origin.
  _position = SmoothDamp(_position.value_or(target), target, _velocity, _smoothingTime, engine::NO_LIMIT, seconds);
  return *_position;
}

float CameraLookController::ClampAngle(float angle, float min, float max) {
  // fmod keeps the sign, so 370 becomes 10 and -370 becomes -10. The limits apply after that: 350
  // with a maximum of 60 gives 60.
  return std::clamp(std::fmod(angle, 360.0f), min, max);
}

void CameraLookController::OnStarted() {
  if (const engine::Ref<engine::RigidBody> body = Get<engine::RigidBody>()) {
    body->SetFreezeRotation(true);
  }
  _originalRotation = Owner().LocalRotation();
  // Made anew here because the member was built with the default time, before the field's own
  // value was known.
  _follower = SmoothFollower(_smoothingTime);
}

void CameraLookController::OnFrame() {
  if (Input::KeyDown(engine::KeyOf('h'))) {
    engine::App::SetCursorVisible(!engine::App::CursorVisible());
  }
  Turn(_axes != RotationAxes::MouseY, _axes != RotationAxes::MouseX);
}

float SmoothMouseLook::Axis::Add(float degrees, int frames) {
  Recent.push_back(Angle += degrees);
  // With frames at 20 the mean covers at most 19 totals. The lower bound of 2 leaves at least one
  // entry, so the division below is never by zero.
  if (std::ssize(Recent) >= std::max(frames, 2)) {
    Recent.pop_front();
  }
  return std::accumulate(Recent.begin(), Recent.end(), 0.0f) / static_cast<float>(Recent.size());
}

void SmoothMouseLook::Turn(bool horizontal, bool vertical) {
  const float yaw =
      horizontal ? ClampAngle(_yaw.Add(Input::Axis("Mouse X") * _sensitivityX, _frameCounter), _minimumX, _maximumX)
                 : 0;
  const float pitch =
      vertical ? ClampAngle(_pitch.Add(Input::Axis("Mouse Y") * _sensitivityY, _frameCounter), _minimumY, _maximumY)
               : 0;
  // The angles are totals, so they are applied to the starting rotation; applying them to the
  // present one would add them up again in each frame.
  Owner().SetLocalRotation(_originalRotation * Quat::FromAngles(-pitch, yaw, 0));
}

void SmoothRotateAround::Turn(bool horizontal, bool vertical) {
  if (!_target) {
    return;
  }
  if (horizontal) {
    _yaw += Input::Axis("Mouse X") * _sensitivityX * _distance * 0.02f;
  }
  if (vertical) {
    _pitch = ClampAngle(_pitch - Input::Axis("Mouse Y") * _sensitivityY * 0.02f, _minimumY, _maximumY);
  }
  const Vec3 present = Owner().Position();
  const Vec3 orbit = Orbit();
  Owner().SetPosition(_follower.Update({horizontal ? orbit.x : present.x, vertical ? orbit.y : present.y, orbit.z},
                                       engine::Time::UnscaledFrame()));
}

Vec3 SmoothRotateAround::Orbit() {
  // The rotation is set first because Forward, read below, has to point along the new angles.
  Owner().SetRotation(Quat::FromAngles(_pitch, _yaw, 0));
  _distance = std::clamp(_distance - Input::Axis("Mouse ScrollWheel") * 5, _distanceMin, _distanceMax);
  _distance -= engine::Physics::Linecast(_target->Position(), Owner().Position()).Distance;
  return _target->Position() - Owner().Forward() * _distance;
}
