#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

engine::Colour UIUtils::GetColorByRarityType(ItemRarityType rarity) {
  switch (rarity) {
    case ItemRarityType::Rare:
      return engine::Colour::FromBytes(207, 87, 255);
    case ItemRarityType::Legendary:
      return engine::Colour::FromBytes(255, 190, 76);
    case ItemRarityType::Supreme:
      return engine::Colour::FromBytes(224, 68, 36);
    case ItemRarityType::Ancient:
      return engine::Colour::FromBytes(211, 105, 237);
    default:
      return engine::Colour::FromBytes(198, 199, 204);
  }
}

}  // namespace GameUI
