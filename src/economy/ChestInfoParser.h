#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "engine/render/Texture.h"

// Reads what a chest may contain from the text that the localisation keeps for its type.
class ChestInfoParser {
 public:
  static constexpr const char* RES_ICONS_PATH = "Gui/Icons/FakeChestDropItems/";
  // Items of the catalogue from 10 to 99; the others are only pictures.
  NAMED_ENUM_IN_CLASS(FakeChestDrop, VCUR = 1, RCUR = 2, EXP = 3, PCUR = 4, ENHANCER = 10, WEAPON_PART = 12,
                      BOOSTER = 18, CARD = 19, BLUEPRINT_WEAR = 20, BLUEPRINT_WEAPON = 21, WEAPON = 22, WEAR = 23,
                      GRENADE = 24, WEAPON_TEMPORAL = 25, KILLSTRIKE = 26, LOGO = 27, FAKE_MASKS = 100,
                      FAKE_ARMOR = 101, FAKE_WEAPON = 102, FAKE_BLUEPRINT_WEAPON = 103, FAKE_BLUEPRINT_WEAR = 104,
                      FAKE_WEAPON_TEMPORAL = 105, FAKE_BLUEPRINT_MASK = 106, FAKE_BLUEPRINT_ARMOR = 107,
                      FAKE_KILLSTRIKE = 108, FAKE_CARD = 109, FAKE_WEAPON_PART_SKIN = 110, FAKE_WEAPON_PART = 111,
                      FAKE_LOGO = 112)
  struct ParsedItem {
    int ID = 0;
    FakeChestDrop DropType{};
    std::string Name;  // a term
    engine::Ref<engine::Texture> Texture;
    ItemRarityType Rarity = ItemRarityType::None;
    std::string CountInfo;
    bool IsRealItem() const { return static_cast<int>(DropType) >= 10 && static_cast<int>(DropType) <= 99; }
    std::string ToText() const;
  };

  // What can't be read is reported and left out.
  std::vector<ParsedItem> Parse(std::string_view json) const;
};
