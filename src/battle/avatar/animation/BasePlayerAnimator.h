#pragma once

#include "battle/avatar/control/MotorSettings.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"

// Animates the body of a player.
class BasePlayerAnimator : public engine::Component {
 public:
  virtual void Init(const engine::Ref<engine::Animator>& animator, const std::optional<MotorSettings>& motorSettings,
                    const engine::Ref<engine::Collider>& characterCollider);

 protected:
  // Parameters and states can only be set while this holds.
  bool IsAnimatorActive() const;
  // To his right and forward, -1 to 1.
  void Move(const engine::Vec2& direction, float damping);

  engine::Ref<engine::Animator> _animator;
  std::optional<MotorSettings> _motorSettings;

  COMPONENT(BasePlayerAnimator, engine::Component)
  FIELDS(_animator)
};

// The local player sees nothing of his body that would move by itself. The game itself doesn't use it.
class FirstLookPlayerAnimator : public BasePlayerAnimator {
  COMPONENT(FirstLookPlayerAnimator, BasePlayerAnimator)
  FIELDS()
};
