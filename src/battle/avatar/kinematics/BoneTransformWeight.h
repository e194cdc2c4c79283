#pragma once

#include "engine/core/Object.h"

// Turns its bone further than the animation does, lets the bones above take a share, and draws those below back towards
// where the animation had them. No model of the game has it.
class BoneTransformWeight : public engine::Component {
 public:
  // 1 = nothing changes, 0 = the whole additional rotation.
  float Weight() const { return _weight; }
  void SetWeight(float weight) { _weight = weight; }
  // Degrees.
  const engine::Vec3& AdditionalRotation() const { return _additionalRotation; }
  void SetAdditionalRotation(const engine::Vec3& degrees) { _additionalRotation = degrees; }
  // 0 to 1: how far the bone and those below it are drawn back.
  void SetCompensationPrecision(float precision) { _compensationPrecision = precision; }
  void SetInvovledParentsLevel(int levels) { _invovledParentsLevel = levels; }

 protected:
  void OnCreated() override;
  void OnAfterFrame() override;

 private:
  void Cache(engine::Object& object);
  void Turn(engine::Object& bone, float share) const;

  float _weight = 1;
  engine::Vec3 _additionalRotation;
  float _compensationPrecision = 0;
  int _invovledParentsLevel = 0;

  std::vector<engine::Ref<engine::Object>> _cachedChilds;

  COMPONENT(BoneTransformWeight, engine::Component)
  FIELDS(FIELD_AS(_weight, "weight"), FIELD_AS(_additionalRotation, "additionalRotation"),
         FIELD_AS(_compensationPrecision, "compensationPrecision"),
         FIELD_AS(_invovledParentsLevel, "invovledParentsLevel"))
};
