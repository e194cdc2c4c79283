/*
 * Keeps a drop's data on its model and derives the model name from system name and type.
 */
#include "battle/weapons/drops/DropWeaponBehaviour.h"

REGISTER(DropWeaponBehaviour)

void DropWeaponBehaviour::Init(const DroppedWeaponData& dropData, const std::string& systemName) {
  _dropData = dropData;
  _systemName = systemName;
}

std::string DropWeaponBehaviour::ModelName() const {
  return Weapon::GetKnownModelName(_systemName, _dropData.WpnType);
}
