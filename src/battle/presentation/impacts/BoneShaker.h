#pragma once

#include "engine/core/Component.h"

// The flinch of one bone; it works through the BoneTransformWeight on the same object. No model of the game has it.
class BoneShaker : public engine::Component {
 public:
  // Degrees for each unit of a hit's direction.
  float ShakePower() const { return _shakePower; }
  void SetTargetRotation(const engine::Vec3& degrees) { _targetRotation = degrees; }
  void ShakeBone();
  void Abort();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine Flinch();

  float _shakeSpeed = 0.05f;  // of the whole way, in a frame
  float _shakePower = 20;
  float _compensationPrecision = 0.5f;
  int _involvedParentsLevel = 0;
  engine::Vec3 _targetRotation;
  engine::RoutineHandle _flinch;

  COMPONENT(BoneShaker, engine::Component)
  FIELDS(FIELD_AS(_shakeSpeed, "shakeSpeed"), FIELD_AS(_shakePower, "shakePower"),
         FIELD_AS(_compensationPrecision, "compensationPrecision"),
         FIELD_AS(_involvedParentsLevel, "involvedParentsLevel"))
};
