#pragma once

#include "data/catalogue/ItemTypes.h"
#include "engine/math/Colour.h"

namespace GameUI {

// One look for what all screens show.
class UIUtils {
 public:
  // Of the name of an item.
  static engine::Colour GetColorByRarityType(ItemRarityType rarity);
};

}  // namespace GameUI
