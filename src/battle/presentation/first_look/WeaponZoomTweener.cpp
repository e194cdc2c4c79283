/*
 * Blends the object's local pose each frame by a factor that runs between 0 and 1. Setup chooses
 * the target, direction and speed, while the base pose is recorded at the start and becomes the
 * target again at later enablings.
 */
#include "battle/presentation/first_look/WeaponZoomTweener.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

REGISTER(WeaponZoomTweener)

void WeaponZoomTweener::Setup(bool forward, const engine::Vec3& position, const engine::Vec3& rotation, float speed) {
  _forward = forward;
  _target = {position, rotation};
  _speed = speed;
}

void WeaponZoomTweener::OnStarted() {
  _base = _target = {Owner().LocalPosition(), Owner().LocalAngles()};
  _hasBase = true;
  engine::Log::Info(Format("Tweener Base Position: {0}", _base.Position));
}

void WeaponZoomTweener::OnEnabled() {
  // Before OnStarted there is no recorded pose to return to.
  if (_hasBase) {
    _target = _base;
    engine::Log::Info(Format("Tweener Reset Base Position: {0}", _base.Position));
  }
}

void WeaponZoomTweener::OnFrame() {
  // At speed 4 a frame of 0.05 s moves the factor by 0.2, so the whole way takes five frames. A
  // change of direction goes on from the factor reached.
  _timeFactor = engine::Clamp01(_timeFactor + engine::Time::Frame() * (_forward ? _speed : -_speed));
  const auto angle = [this](float engine::Vec3::* axis) {
    return engine::LerpAngle(_base.Angles.*axis, _target.Angles.*axis, _timeFactor);
  };
  Owner().SetLocalPosition(Lerp(_base.Position, _target.Position, _timeFactor));
  Owner().SetLocalAngles({angle(&engine::Vec3::x), angle(&engine::Vec3::y), angle(&engine::Vec3::z)});
}
