#pragma once

#include "engine/animation/StateBehaviour.h"
#include "engine/core/Object.h"

// On a state: when it is left, the idling starts anew three times in ten.
// The game itself doesn't use it: MenuIdleController does the job.
class TapeIdleController : public engine::StateBehaviour {
 public:
  void OnExit(engine::Animator& animator, const engine::StateInfo& state, int layer) override;

  COMPONENT(TapeIdleController, engine::StateBehaviour)
  FIELDS()
};

// On the states of the menu's soldier: when one is left, he does something else three times in ten.
class MenuIdleController : public engine::StateBehaviour {
 public:
  void OnExit(engine::Animator& animator, const engine::StateInfo& state, int layer) override;

  COMPONENT(MenuIdleController, engine::StateBehaviour)
  FIELDS()
};

NAMED_ENUM_OF(KeyState, std::uint8_t, Still, Walking, Runing, WalkBack, RuningBack, WalkStrafeLeft, WalkStrafeRight,
              RunStrafeLeft, RunStrafeRight, Jump, Reload, Change)

// Sorts the movement of a model into a few kinds. The game itself doesn't use it: ThirdLookPlayerAnimator does the job.
class AdaptiveAnimationControl {
 public:
  static constexpr float IDLE_PERIOD = 0.1f;
  static constexpr float IDLE_THRESHOLD = 0.0001f;
  static constexpr float WALK_THRESHOLD = 15;
  static constexpr float STRAFE_THRESHOLD = 0;
  static constexpr float ROTATION_WALK_THRESHOLD = 100;
  static constexpr float ROTATION_IDLE_THRESHOLD = 4;
  static constexpr float DELTA_SMOOTH = 0.3f;
  static constexpr float DELTA_ROTATION_SMOOTH = 1;

  // Kept by the caller from one interval to the next.
  struct State {
    // Per second: to the right, forward, and degrees of turning.
    float deltaX = 0;
    float deltaZ = 0;
    float deltaR = 0;
    KeyState keyState = KeyState::Still;
    bool walk = false;
  };

  // From how far the model turned and moved in so many seconds.
  static void CalculateAnimationState(float timeDelta, float currentDeltaR, const engine::Vec3& positionDelta,
                                      const engine::Object& transform, State& state);
  static engine::Vec3 GetObjectNormalizedDelta(const engine::Vec3& lastPosition, const engine::Vec3& newPosition,
                                               float speed) {
    return (newPosition - lastPosition) / speed;
  }
};

// Moves its object by the same step in every frame. The game itself doesn't use it.
class SpeedTracer : public engine::Component {
 public:
  void SetSpeed(const engine::Vec3& speed) { _speed = speed; }
  void SetIsActive(bool active) { _active = active; }

 protected:
  void OnStarted() override { _speed *= _flatSpeed; }
  void OnFrame() override;

 private:
  engine::Vec3 _speed;
  float _flatSpeed = 15;
  bool _active = true;

  COMPONENT(SpeedTracer, engine::Component)
  FIELDS(FIELD_AS(_speed, "Speed"), FIELD_AS(_flatSpeed, "flatSpeed"), FIELD_AS(_active, "active"))
};

// How fast and how far a weapon may be turned to look at it. The game itself doesn't use it.
class WeaponLook : public engine::Component {
 public:
  float sensitivityX = 200;
  float sensitivityY = 200;
  float minimumX = -360;
  float maximumX = 360;
  float minimumY = -13;
  float maximumY = 25;

  COMPONENT(WeaponLook, engine::Component)
  FIELDS(sensitivityX, sensitivityY, minimumX, maximumX, minimumY, maximumY)
};
