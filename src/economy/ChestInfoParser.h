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
  using FakeChestDrop = ::FakeChestDrop;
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
