#pragma once

#include <string>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Label;
class LocalisedLabel;
class Slider;
class SpriteWidget;
}  // namespace engine

// Each of these shows one characteristic of an item; their owners compute the values.
namespace GameUI {

namespace Additional {
NAMED_ENUM(TextFormat, Number, Percent, MultiplyingFactor, Meters)
// "{0}%"; none for an unknown one.
const char* PatternOf(TextFormat format);
}  // namespace Additional

// What an item adds or takes, with its unit and in a colour that tells which.
class ItemCharacteristicItem : public engine::Component {
 public:
  void SetCaption(const std::string& term);
  // Whether it is shown.
  bool Fill(float value, Additional::TextFormat format, bool showZeroValues);
  void Fill(float value, const std::string& pattern, bool addSign);
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 private:
  engine::Ref<engine::LocalisedLabel> _caption;
  engine::Ref<engine::SpriteWidget> _icon;
  engine::Ref<engine::Label> _value;
  engine::Colour _iconPositiveColor = engine::Colour::FromBytes(0x46, 0x8A, 0xFA);
  engine::Colour _iconNegativeColor = engine::Colour::FromBytes(0xE6, 0x36, 0x22);
  engine::Colour _valuePositiveColor = engine::Colour::FromBytes(0xFB, 0xC9, 0x00);
  engine::Colour _valueNegativeColor = engine::Colour::FromBytes(0xE6, 0x36, 0x22);

  COMPONENT(ItemCharacteristicItem, engine::Component)
  FIELDS(_caption, _icon, _value, _iconPositiveColor, _iconNegativeColor, _valuePositiveColor, _valueNegativeColor)
};

// A number with two decimals at most.
class ItemCharacteristicLabel : public engine::Component {
 public:
  virtual void Fill(float currentValue, float maxValue);
  void SetVisibility(bool visible) { Owner().SetActive(visible); }
  const engine::Ref<engine::Label>& ValueLabel() const { return _valueLabel; }

 private:
  engine::Ref<engine::Label> _valueLabel;

  COMPONENT(ItemCharacteristicLabel, engine::Component)
  FIELDS(_valueLabel)
};

// The same with a bar; hidden when either value is 0.
class ItemCharacteristicSlider : public ItemCharacteristicLabel {
 public:
  void Fill(float currentValue, float maxValue) override;

 private:
  engine::Ref<engine::Slider> _slider;

  COMPONENT(ItemCharacteristicSlider, ItemCharacteristicLabel)
  FIELDS(_slider)
};

// "30/90"
class ItemCharacteristicAmmoLabel : public engine::Component {
 public:
  void Fill(int loadedAmmo, int ammoReserve, int maxPossibleTotalAmmo);
  void SetContainerState(bool active) { Owner().SetActive(active); }

 private:
  engine::Ref<engine::Label> _valueLabel;
  engine::Ref<engine::Slider> _slider;

  COMPONENT(ItemCharacteristicAmmoLabel, engine::Component)
  FIELDS(_valueLabel, _slider)
};

// Marks that a hit has this effect.
class ImpactCharacteristicItem : public engine::Component {
 public:
  ImpactType Type() const { return _impactType; }
  void SetVisibility(bool visible) { Owner().SetActive(visible); }

 private:
  ImpactType _impactType = ImpactType::None;

  COMPONENT(ImpactCharacteristicItem, engine::Component)
  FIELDS(_impactType)
};

}  // namespace GameUI
