/*
 * Builds terms from the enumerators' names after a range check.
 */
#include "data/catalogue/ItemLocalization.h"

std::string ItemLocalization::GetName(JexWearType type) {
  return type >= JexWearType::Hats && type <= JexWearType::Heads ? "Wear/" + NameOf(type) : "unkown";
}

std::string ItemLocalization::GetName(WeaponType type) {
  // The range goes by the enumeration's numbers; a type outside it needs a test of its own.
  const bool isKnown = (type >= WeaponType::ONE_HANDED_COLD_ARMS && type <= WeaponType::SNOW_GUN) ||
                       type == WeaponType::BOMB_LAUNCHER || type == WeaponType::SUB_MACHINE_GUN;
  return isKnown ? "Weapon/" + NameOf(type) : "unkown";
}
