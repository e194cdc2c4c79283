#pragma once

#include "engine/core/Component.h"

namespace BattlePlayerAI {

// Turns its object after a target that it sees within a cone, as a camera on a wall does. Bots aim by themselves.
// The game itself doesn't use it.
class AITargetController : public engine::Component {
 public:
  const engine::Ref<engine::Object>& ActiveTarget() const { return _target; }

 protected:
  void OnFrame() override;

 private:
  void TurnTo(const engine::Vec3& direction);

  engine::Ref<engine::Object> _target;
  float _angle = 0;  // degrees from the middle of the cone to its edge
  float _distance = 50;
  float _smoothRate = 0;   // seconds
  float _maxAimSpeed = 0;  // degrees per second
  engine::Vec3 _aimingVelocity;

  COMPONENT(AITargetController, engine::Component)
  FIELDS(_target, FIELD_AS(_angle, "angle"), FIELD_AS(_distance, "distance"), _smoothRate, _maxAimSpeed)
};

}  // namespace BattlePlayerAI
