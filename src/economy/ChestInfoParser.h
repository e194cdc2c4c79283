#pragma once

#include "engine/reflect/Enum.h"

// What the information on a chest lists.
class ChestInfoParser {
 public:
  // From 100 on they stand for a whole kind of items.
  NAMED_ENUM_IN_CLASS(FakeChestDrop, VCUR = 1, RCUR = 2, EXP = 3, PCUR = 4, ENHANCER = 10, WEAPON_PART = 12,
                      BOOSTER = 18, CARD = 19, BLUEPRINT_WEAR = 20, BLUEPRINT_WEAPON = 21, WEAPON = 22, WEAR = 23,
                      GRENADE = 24, WEAPON_TEMPORAL = 25, KILLSTRIKE = 26, LOGO = 27, FAKE_MASKS = 100,
                      FAKE_ARMOR = 101, FAKE_WEAPON = 102, FAKE_BLUEPRINT_WEAPON = 103, FAKE_BLUEPRINT_WEAR = 104,
                      FAKE_WEAPON_TEMPORAL = 105, FAKE_BLUEPRINT_MASK = 106, FAKE_BLUEPRINT_ARMOR = 107,
                      FAKE_KILLSTRIKE = 108, FAKE_CARD = 109, FAKE_WEAPON_PART_SKIN = 110, FAKE_WEAPON_PART = 111,
                      FAKE_LOGO = 112)
};
