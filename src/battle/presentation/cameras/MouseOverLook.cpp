/*
 * Orbits a camera around its parent. Each frame the wheel, the keys and the touches change _offset
 * and _rotation; the offset is then turned into world space and added to the parent's position.
 * AvoidObstacles comes last, because it replaces the position just set, and it runs even while
 * rotation is disabled.
 */
#include "battle/presentation/cameras/MouseOverLook.h"

#include <algorithm>

#include "battle/hud/input/TRInput.h"
#include "data/OptionsManager.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "foundation/GameLayers.h"

REGISTER(MouseOverLook)

using engine::Input;
using engine::Quat;
using engine::Vec3;

// Takes off one turn at most before the clamp: 370 becomes 10, but 800 becomes 440 and then max.
float MouseOverLook::ClampAngle(float angle, float min, float max) {
  return std::clamp(angle < -360 ? angle + 360 : angle > 360 ? angle - 360 : angle, min, max);
}

void MouseOverLook::OnStarted() {
  if (const engine::Ref<engine::RigidBody> body = Get<engine::RigidBody>()) {
    body->SetFreezeRotation(true);
  }
  _originalRotation = Owner().LocalRotation();
  _offset = Owner().LocalPosition();
}

void MouseOverLook::OnFrame() {
  if (_rotationEnabled) {
    Zoom();
    Turn();
  }
  if (const engine::Ref<engine::Object> parent = Owner().Parent()) {
    if (_rotationEnabled) {
      Owner().SetPosition(parent->Position() + Owner().DirectionToWorld(_offset));
    }
    AvoidObstacles(parent->Position());
  }
}

void MouseOverLook::Zoom() {
  const float keys = Input::KeyDown(TRInput::RollOut) ? -1 : Input::KeyDown(TRInput::RollIn) ? 1 : 0;
  const float step = 10 * Input::Axis("Mouse ScrollWheel") + keys;
  // With the defaults z stays between -19 and 3; a step that would leave this range is dropped
  // whole.
  if (std::abs(_offset.z + step - _minZ) < _maxZ) {
    _offset.z += step;
    // Beyond _minZ the camera rises as it backs off: from z -8 to -9, y goes from 2 to 2.3.
    _offset.y = _offset.z < _minZ ? _offset.y - step * 0.3f : _minY;
  }
}

void MouseOverLook::Turn() {
  for (const engine::Touch& touch : Input::Touches()) {
    const engine::Vec2 drag(touch.Movement.x, OptionsManager::InvertMouseY() ? -touch.Movement.y : touch.Movement.y);
    _rotation += drag * (_sensitivityX * engine::Time::Frame() * 0.1f);
  }
  _rotation = {ClampAngle(_rotation.x, _minimumX, _maximumX), ClampAngle(_rotation.y, 2 * _minimumY, 2 * _maximumY)};
  Owner().SetLocalRotation(_originalRotation * Quat::FromAngles(-_rotation.y, _rotation.x, 0));
}

void MouseOverLook::AvoidObstacles(const Vec3& centre) {
  using namespace GameLayers;
  constexpr int OBSTACLES = ~(1 << IGNORE_RAYCAST | 1 << IGNORE_MY_PHYSICS | 1 << IGNORE_PHYSICS);
  const Vec3 head = centre + Vec3::Up() * 1.5f;
  if (const engine::Hit hit = engine::Physics::Linecast(head, centre + Owner().DirectionToWorld(_offset), OBSTACLES)) {
    // One unit from the obstacle, towards the head.
    Owner().SetPosition(hit.Point + (head - hit.Point).Normalised());
  }
}
