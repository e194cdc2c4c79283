/*
 * Moves tracers to a known target. BulletTracer is started by Play and moves in frames; Tracer and
 * ArrowTracer are started by SetTarget and move in physics steps until Arrive, which returns them
 * to the pool or leaves the arrow where it stuck. ResetState ends the flight, so that a reused
 * object doesn't go on with it.
 */
#include "battle/presentation/effects/Tracers.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/render/Lines.h"
#include "engine/render/Particles.h"

REGISTER(BulletTracer)
REGISTER(Tracer)
REGISTER(ArrowTracer)

using engine::Vec3;

void BulletTracer::Play(const Vec3& startPos, const Vec3& target) {
  _target = target;
  Owner().SetPosition(startPos);
  Owner().LookAt(target);
  Restore();
  _pSystem->Play();
  _isPlaying = true;
  _curFrameDelayCount = _frameDelayCount;
}

void BulletTracer::OnFrame() {
  if (!_isPlaying) {
    return;
  }
  // With a count of 2 it rests for three frames, at 2, 1 and 0, and moves in the fourth.
  if (_curFrameDelayCount >= 0) {
    --_curFrameDelayCount;
    return;
  }
  // It has been seen at its end for a frame.
  if (Owner().Position() == _target) {
    _pSystem->StopAndClear();
  }
  Owner().SetPosition(MoveTowards(Owner().Position(), _target, _movementSpeed * engine::Time::Frame()));
  ReturnToPoolAfterSeconds::OnFrame();
}

void BulletTracer::ResetState() {
  _isPlaying = false;
  _pSystem->StopAndClear();
  ReturnToPoolAfterSeconds::ResetState();
}

engine::Ref<engine::TrailRenderer> Tracer::Trail() const {
  return Get<engine::TrailRenderer>();
}

void Tracer::SetTarget(const Vec3& target) {
  const Vec3 way = target - Owner().Position();
  _target = target;
  _speed = way.Normalised() * _flatSpeed;
  _lastDist = way.SquaredLength();
  // Squares are compared: at a flat speed of 1, a target 2 metres away (4 < 5) counts as reached,
  // and one 3 metres away (9) is flown to. _target and _speed are set before this, since
  // ArrowTracer::Arrive reads both.
  if (_lastDist < 5 * _flatSpeed * _flatSpeed || _speed == Vec3::Zero()) {
    Arrive();
  }
}

Vec3 Tracer::Step() const {
  return _speed * 0.02f / engine::Time::PhysicsStep();
}

void Tracer::OnPhysicsStep() {
  if (_target == Vec3::Zero()) {
    return;
  }
  Owner().Move(Step());
  const float distance = (_target - Owner().Position()).SquaredLength();
  // A step longer than _flatSpeed can jump over the near range, but then the distance grows.
  const bool hasPassed = distance > std::exchange(_lastDist, distance);
  if (hasPassed || distance < _flatSpeed * _flatSpeed) {
    Arrive();
  }
}

void Tracer::ResetState() {
  _target = {};
  if (const engine::Ref<engine::TrailRenderer> trail = Trail()) {
    trail->Clear();
  }
  ReturnToPoolAfterSeconds::ResetState();
}

void ArrowTracer::Restore() {
  Tracer::Restore();
  SetFlatSpeed(1);
  _canMove = true;
}
void ArrowTracer::SetTarget(const Vec3& target) {
  if (_canMove) {
    Tracer::SetTarget(target);
  }
}
void ArrowTracer::Arrive() {
  if (_returnToPool) {
    Tracer::Arrive();
  } else {
    // Clearing _target also ends the flight in OnPhysicsStep. With a depth of 2, an arrow flying
    // along x to 10 rests at 8.
    Owner().SetPosition(std::exchange(_target, {}) - _speed.Normalised() * _deepToTarget);
    _canMove = false;
  }
}
