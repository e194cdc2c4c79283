#pragma once

#include "engine/reflect/Enum.h"

namespace Bank {

// Items and currencies that the bank sells together.
class BankSetPack {
 public:
  NAMED_ENUM_IN_CLASS(BankPackageItemType, NONE = 0, WEAPON = 1, ENHANCER = 2, WEAR = 3, BLUEPRINT = 5, GRENADE = 7,
                      WEAPON_PART = 8, BOOSTER = 9, KILLSTREAK = 10, CARD = 11, LOGO = 12, VCUR = 20, RCUR = 21,
                      PCUR = 22)
};

}  // namespace Bank
