/*
 * Picks idle animations by chance when a state is left, sorts a model's movement into kinds of
 * gait, and moves an object frame by frame. The sorting first smooths speeds in a State that the
 * caller keeps between calls, then Classify turns the stronger one into a KeyState. A model that
 * stays in place is sorted by its turning instead.
 */
#include "battle/avatar/animation/AnimationUtilities.h"

#include <cmath>

#include "data/config/Configuration.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"

REGISTER(TapeIdleController)
REGISTER(MenuIdleController)
REGISTER(SpeedTracer)
REGISTER(WeaponLook)

namespace {

// The kinds of movement along one axis, from fast backwards to fast forwards.
struct Gaits {
  KeyState RunBack, WalkBack, Walk, Run;
};
constexpr Gaits SIDEWAYS{KeyState::RunStrafeLeft, KeyState::WalkStrafeLeft, KeyState::WalkStrafeRight,
                         KeyState::RunStrafeRight};
constexpr Gaits ALONG{KeyState::RuningBack, KeyState::WalkBack, KeyState::Walking, KeyState::Runing};

void Classify(AdaptiveAnimationControl::State& state, float speed, float walksAbove, float runsAbove,
              const Gaits& gaits) {
  if (std::abs(speed) <= walksAbove) {
    // Clears the speeds too, so the next smoothing starts from 0.
    state = {};
    return;
  }
  state.walk = std::abs(speed) <= runsAbove;
  state.keyState = speed > 0 ? (state.walk ? gaits.Walk : gaits.Run) : (state.walk ? gaits.WalkBack : gaits.RunBack);
}

bool FeelsLikeAChange(const engine::Animator& animator) {
  // The upper end is excluded, so 0, 1 and 2 are three of ten values.
  return engine::Random::Range(0, 10) <= 2 && animator.Owner().ActiveInHierarchy();
}

}  // namespace

void MenuIdleController::OnExit(engine::Animator& animator, const engine::StateInfo&, int layer) {
  // A layer that is mostly blended out must not start an animation.
  if (animator.LayerWeight(layer) > 0.9f && FeelsLikeAChange(animator)) {
    const std::vector<int> allowed =
        Configuration::AllowedIdleAnimations().empty() ? std::vector{0, 2} : Configuration::AllowedIdleAnimations();
    animator.Play("IDLE_" + std::to_string(allowed[engine::Random::Range(0, static_cast<int>(allowed.size()))]), layer);
  }
}

void TapeIdleController::OnExit(engine::Animator& animator, const engine::StateInfo&, int) {
  if (FeelsLikeAChange(animator)) {
    animator.Play("IDLE_0", 0);
  }
}

void AdaptiveAnimationControl::CalculateAnimationState(float timeDelta, float currentDeltaR,
                                                       const engine::Vec3& positionDelta,
                                                       const engine::Object& transform, State& state) {
  if (timeDelta <= 0) {
    return;
  }
  // With a smoothing of 1 only the new rate counts: 3 degrees in 0.1 seconds make 30 per second,
  // which is above 4 and up to 100, thus WalkStrafeRight.
  state.deltaR =
      engine::AngleDifference(0, engine::LerpAngle(state.deltaR, currentDeltaR / timeDelta, DELTA_ROTATION_SMOOTH));
  // Compares a squared length, so the model idles below 0.01 units of movement.
  if (positionDelta.SquaredLength() < IDLE_THRESHOLD) {
    state.deltaX = state.deltaZ = 0;
    Classify(state, state.deltaR, ROTATION_IDLE_THRESHOLD, ROTATION_WALK_THRESHOLD, SIDEWAYS);
    return;
  }
  const engine::Vec3 velocity = transform.DirectionToLocal(positionDelta) / timeDelta;
  // Moves three tenths of the way to the new speed: from 0 towards 10 gives 3.
  state.deltaX = engine::Lerp(state.deltaX, velocity.x, DELTA_SMOOTH);
  state.deltaZ = engine::Lerp(state.deltaZ, velocity.z, DELTA_SMOOTH);
  const bool sideways = std::abs(state.deltaX) > std::abs(state.deltaZ);
  // A speed of exactly 15 still walks; -20 along the model's axis gives RuningBack.
  Classify(state, sideways ? state.deltaX : state.deltaZ, STRAFE_THRESHOLD, WALK_THRESHOLD,
           sideways ? SIDEWAYS : ALONG);
}

void SpeedTracer::OnFrame() {
  // The step was multiplied by _flatSpeed once, at the start; a later SetSpeed is used as given.
  if (_active && _speed != engine::Vec3::Zero()) {
    Owner().SetLocalPosition(Owner().LocalPosition() + _speed);
  }
}
