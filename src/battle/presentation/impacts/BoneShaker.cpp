/*
 * Makes a bone flinch by stepping its weight down towards 0 and back to 1, one step a frame.
 * ShakeBone hands over the settings and restarts the movement; aborting or disabling restores the
 * full weight at once.
 */
#include "battle/presentation/impacts/BoneShaker.h"

#include "battle/avatar/kinematics/BoneTransformWeight.h"
#include "foundation/Utils.h"

REGISTER(BoneShaker)

void BoneShaker::ShakeBone() {
  const engine::Ref<BoneTransformWeight> bone = Get<BoneTransformWeight>();
  if (!bone) {
    return;
  }
  bone->SetCompensationPrecision(_compensationPrecision);
  bone->SetAdditionalRotation(_targetRotation);
  bone->SetInvovledParentsLevel(_involvedParentsLevel);
  // Two routines would step the same weight against each other. The new one goes on from the
  // weight reached.
  StopRoutine(_flinch);
  _flinch = StartRoutine(Flinch());
}

engine::Routine BoneShaker::Flinch() {
  const engine::Ref<BoneTransformWeight> bone = Get<BoneTransformWeight>();
  for (const float step : {-_shakeSpeed, _shakeSpeed}) {
    while (bone->Weight() + step >= 0 && bone->Weight() + step <= 1) {
      bone->SetWeight(bone->Weight() + step);
      co_await engine::NextFrame();
    }
  }
  // Rounding or an uneven step can end the climb just below 1.
  bone->SetWeight(1);
}

void BoneShaker::Abort() {
  StopRoutine(_flinch);
  if (const engine::Ref<BoneTransformWeight> bone = Get<BoneTransformWeight>()) {
    bone->SetWeight(1);
  }
}

void BoneShaker::OnEnabled() {
  Vexil::Utils::ChangeComponentEnableState(Get<BoneTransformWeight>(), true);
}
void BoneShaker::OnDisabled() {
  Abort();
  Vexil::Utils::ChangeComponentEnableState(Get<BoneTransformWeight>(), false);
}
