#pragma once

#include "engine/core/Object.h"
#include "engine/math/Box.h"

// A dangling part of a model: it hangs at a fixed distance from its target, lags a little, and faces the target.
// The game itself doesn't use it.
class SimulationJoint : public engine::Component {
 public:
  void Simulate(float deltaTime);
  // How far it lags on each axis.
  const engine::Vec3& Velocity() const { return _velocity; }

 protected:
  void OnStarted() override;

 private:
  void DoConstraint();
  void DoInertia(float deltaTime);

  engine::Ref<engine::Object> _target;
  float _mass = 1;
  engine::Vec3 _rotationOffset;
  // By so much the lag grows or fades in one step.
  engine::Vec3 _deltaMax{0.025f, 0.025f, 0.025f};

  float _length = 0;
  engine::Vec3 _lastPosition;
  engine::Vec3 _velocity;

  COMPONENT(SimulationJoint, engine::Component)
  FIELDS(_target, FIELD_AS(_mass, "mass"), FIELD_AS(_rotationOffset, "rotationOffset"), _deltaMax)
};

// Steps dangling parts, once a frame and in their order. The game itself doesn't use it.
class SimulationCanvas : public engine::Component {
 public:
  engine::Vec3 closestPointOnCanvas(const engine::Vec3& point) const { return _bounds.ClosestPoint(point); }

 protected:
  void OnFrame() override;

 private:
  engine::Box _bounds;
  std::vector<engine::Ref<SimulationJoint>> _joints;
  // The length of a step, whatever that of the frame.
  float _smoothRate = 0;

  COMPONENT(SimulationCanvas, engine::Component)
  FIELDS(FIELD_AS(_bounds, "bounds"), FIELD_AS(_joints, "joints"), _smoothRate)
};
