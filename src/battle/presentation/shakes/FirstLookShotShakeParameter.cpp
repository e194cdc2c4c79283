/*
 * Draws a direction by treating the range as a Spot, and tests a weapon type against the mask.
 */
#include "battle/presentation/shakes/FirstLookShotShakeParameter.h"

#include "battle/presentation/shakes/CameraShakeParameters.h"

engine::Vec3 Vector3Range::GetRandomVector() const {
  return Spot{from, to}.GetRandomVector();
}

bool FirstLookShotShakeParameter::IsUseForWeaponType(WeaponType type) const {
  return (activateWeaponMask & WeaponTypeHelper::MaskOf(type)) != 0;
}
