#pragma once

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class TextureWidget;
}

namespace GameUI {

// The glow behind the model of the selected item, in the colour of its rarity.
class ItemRarityFogTexture : public engine::Component {
 public:
  void SetVisibility(bool visible);
  // Fades to its colour.
  void SetRarity(ItemRarityType rarity);

 protected:
  void OnCreated() override;

 private:
  engine::Routine FadeTo(engine::Colour target);

  engine::Ref<engine::Object> _mainGO;
  engine::Ref<engine::TextureWidget> _tex;
  float _colorChangingSpeed = 1;  // whole fades a second
  engine::RoutineHandle _fade;

  COMPONENT(ItemRarityFogTexture, engine::Component)
  FIELDS(_mainGO, _tex, _colorChangingSpeed)
};

}  // namespace GameUI
