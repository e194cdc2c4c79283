/*
 * Lets parts of a model dangle from their targets. The canvas passes a fixed step to its joints; a
 * joint first falls by gravity, is then pulled back to its distance from the target, and last is
 * shifted against its lag. OnStarted measures that distance, so it has to run before the first
 * step.
 */
#include "battle/avatar/kinematics/SimulationJoint.h"

#include "engine/physics/Physics.h"

REGISTER(SimulationJoint)
REGISTER(SimulationCanvas)

using engine::Quat;
using engine::Vec3;

namespace {

// The lag grows in the direction of a movement, and fades without one.
float NextInertia(float movement, float value, float step) {
  constexpr double STILL = 0.01;
  constexpr double LARGEST = 0.17;
  if (movement > STILL) {
    // The limit is tested before the step is added: with steps of 0.025 the lag goes from 0.15 to
    // 0.175 and stops there.
    return value < LARGEST ? value + step : value;
  }
  if (movement < -STILL) {
    return value > -LARGEST ? value - step : value;
  }
  // Within one step of zero the lag takes the movement itself, at most 0.01 either way, so it
  // doesn't swing about zero.
  return value > step ? value - step : value < -step ? value + step : movement;
}

}  // namespace

void SimulationJoint::OnStarted() {
  _length = Distance(_target->Position(), Owner().Position());
}

void SimulationJoint::Simulate(float deltaTime) {
  Owner().Move(engine::Physics::Gravity() * _mass * deltaTime);
  DoConstraint();
  DoInertia(deltaTime);
}

void SimulationJoint::DoConstraint() {
  const Vec3 toTarget = (_target->Position() - Owner().Position()).Normalised() * _length;
  Owner().SetPosition(_target->Position() - toTarget);
  const Vec3 facing = (Quat::LookAlong(toTarget, _target->Right()) * Quat::FromAngles(_rotationOffset)).Angles();
  Owner().SetAngles({facing.x, Owner().Angles().y, facing.z});
}

void SimulationJoint::DoInertia(float deltaTime) {
  const Vec3 position = Owner().Position();
  const Vec3 movement = position - std::exchange(_lastPosition, position);
  for (float Vec3::* axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
    _velocity.*axis = NextInertia(movement.*axis, _velocity.*axis, _deltaMax.*axis);
  }
  Owner().SetPosition(position - _velocity * deltaTime);
}

void SimulationCanvas::OnFrame() {
  for (const engine::Ref<SimulationJoint>& joint : _joints) {
    joint->Simulate(_smoothRate);
  }
}
