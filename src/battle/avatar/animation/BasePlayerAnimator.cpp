/*
 * Holds the animator and motor settings for derived animators and damps a flat direction into two
 * parameters, but only while the animator's object is active in the scene.
 */
#include "battle/avatar/animation/BasePlayerAnimator.h"

#include "engine/core/Time.h"

REGISTER(BasePlayerAnimator)
REGISTER(FirstLookPlayerAnimator)

void BasePlayerAnimator::Init(const engine::Ref<engine::Animator>& animator,
                              const std::optional<MotorSettings>& motorSettings, const engine::Ref<engine::Collider>&) {
  _animator = animator;
  _motorSettings = motorSettings;
}

bool BasePlayerAnimator::IsAnimatorActive() const {
  return _animator && _animator->Owner().ActiveInHierarchy();
}

void BasePlayerAnimator::Move(const engine::Vec2& direction, float damping) {
  if (IsAnimatorActive()) {
    _animator->SetFloat("DeltaX", direction.x, damping, engine::Time::Frame());
    // The flat vector's y is the forward share, hence DeltaZ.
    _animator->SetFloat("DeltaZ", direction.y, damping, engine::Time::Frame());
  }
}
