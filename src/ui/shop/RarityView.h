/*
 * Declares a small view that shows a rarity as a sprite. Visibility is set apart from the rarity,
 * so changing one leaves the other alone.
 */
#pragma once

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"

namespace engine {
class SpriteWidget;
}

namespace GameUI {

// The flag of an item's rarity.
class RarityView : public engine::Component {
 public:
  void SetRarity(ItemRarityType rarity);
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 private:
  engine::Ref<engine::SpriteWidget> _rarityIconSprite;

  COMPONENT(RarityView, engine::Component)
  FIELDS(_rarityIconSprite)
};

}  // namespace GameUI
