/*
 * Turns its owner smoothly towards the target, frame by frame, while the target lies within the
 * view angle and is the first thing a ray of limited length hits.
 */
#include "battle/bots/controllers/AITargetController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"

namespace BattlePlayerAI {

REGISTER(AITargetController)

using engine::Vec3;

void AITargetController::OnFrame() {
  if (!_target) {
    return;
  }
  const Vec3 direction = (_target->Position() - Owner().Position()).Normalised();
  if (engine::AngleBetween(Owner().Forward(), direction) <= _angle &&
      engine::Physics::Raycast(Owner().Position(), direction, _distance).Object == _target) {
    TurnTo(direction);
  }
}

void AITargetController::TurnTo(const Vec3& direction) {
  const Vec3 goal = engine::Quat::LookAlong(direction).Angles();
  Vec3 angles = Owner().Angles();
  for (float Vec3::* axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
    // Each axis is damped on its own. Its speed must last from frame to frame in _aimingVelocity,
    // or the turn would start afresh every time.
    angles.*axis = engine::SmoothDampAngle(angles.*axis, goal.*axis, _aimingVelocity.*axis, _smoothRate, _maxAimSpeed,
                                           engine::Time::Frame());
  }
  Owner().SetAngles(angles);
  if (Owner().Forward() == direction) {
    engine::Log::Error("can shot");
  }
}

}  // namespace BattlePlayerAI
