#pragma once

#include "engine/core/Component.h"

// Moves its object from one local position to another, in physics steps.
// The game itself doesn't use it: engine::PositionTween does the job.
class TransformTween : public engine::Component {
 public:
  // The delay is the wanted duration. It slows down towards the end unless tweenOut is set.
  void Launch(const engine::Vec3& start, const engine::Vec3& end, float delay, bool tweenOut = false);
  void Destroy() { SetEnabled(false); }
  bool Finished() const { return _finished; }

 protected:
  void OnPhysicsStep() override;

 private:
  engine::Vec3 _start;
  engine::Vec3 _end;
  float _speed = 0;  // units in a second
  bool _active = false;
  float _distance = 0;
  float _position = 0;  // distance covered
  bool _finished = false;
  bool _tweenOut = false;

  COMPONENT(TransformTween, engine::Component)
  FIELDS()
};
