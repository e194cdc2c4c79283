#pragma once

#include "economy/Chests.h"
#include "engine/core/Component.h"
#include "engine/render/Texture.h"

namespace engine {
class Label;
class LocalisedLabel;
class Slider;
class SpriteWidget;
class TextureWidget;
class Widget;
}  // namespace engine

namespace GameUI {

// What the card of a drop shows.
struct DropItemData {
  Chests::ChestResult::Item Drop;
  engine::Ref<engine::Texture> Texture;
  std::string NameTerm;
  ItemRarityType Rarity = ItemRarityType::Common;
  std::string Value;  // may be empty
  // Of a blueprint.
  int Needed = 0;
  int Collected = 0;
};

// None for what the catalogue doesn't have.
std::optional<DropItemData> GetDropItemData(const Chests::ChestResult::Item& drop);

// The card of a drop: it shuffles, turns with a flash, and counts blueprints up to what the player has now.
class ChestOpeningWindowDropItemView : public engine::Component {
 public:
  // It shuffles for so many seconds, from now or from when it is shown.
  void Fill(const DropItemData& data, bool allowToCancelOpeningAnim, float animationTime);
  void StopAnimation() { StopRoutine(_reveal); }
  void FillSlider(int value);
  // As it is after all that.
  void EndCoroutinePosition();

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  engine::Routine Reveal();
  engine::Routine Shuffle();
  engine::Routine Turn();
  engine::Routine Count();
  // By so many units beyond its own size.
  void EnlargeBackground(int units);

  engine::Ref<engine::SpriteWidget> _backgroundSprite;
  engine::Ref<engine::Widget> _content;
  engine::Ref<engine::TextureWidget> _dropItemTex;
  engine::Ref<engine::LocalisedLabel> _dropItemNameLoc;
  engine::Ref<engine::LocalisedLabel> _dropItemTypeLoc;
  engine::Ref<engine::LocalisedLabel> _dropItemRarityTypeLoc;
  engine::Ref<engine::Label> _dropItemRarityTypeLabel;
  engine::Ref<engine::Label> _dropItemValueLabel;
  engine::Ref<engine::Object> _clockSpriteGO;
  engine::Ref<engine::Object> _blueprintBg;
  engine::Ref<engine::Object> _skinBg;
  engine::Ref<engine::SpriteWidget> _animationSprite;
  engine::Ref<engine::SpriteWidget> _glowSprite;
  engine::Ref<engine::Widget> _sliderBlueprintsWidget;
  engine::Ref<engine::Slider> _itemSlider;
  engine::Ref<engine::Label> _itemSliderLabel;

  bool _allowToCancelOpeningAnim = false;
  float _animationWorkTime = 3;
  int _maxValue = 0;
  int _localValue = 0;
  engine::RoutineHandle _reveal;

  COMPONENT(ChestOpeningWindowDropItemView, engine::Component)
  FIELDS(_backgroundSprite, _content, _dropItemTex, _dropItemNameLoc, _dropItemTypeLoc, _dropItemRarityTypeLoc,
         _dropItemRarityTypeLabel, _dropItemValueLabel, _clockSpriteGO, _blueprintBg, _skinBg, _animationSprite,
         _glowSprite, _sliderBlueprintsWidget, _itemSlider, _itemSliderLabel)
};

}  // namespace GameUI
