#pragma once

#include <string>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"

// The terms of types of items. A type that the shop has no group for gives "unkown". The game itself doesn't use it.
class ItemLocalization {
 public:
  static std::string GetName(JexWearType type);
  static std::string GetName(WeaponType type);
};
