/*
 * Writes an item's numbers into labels, icons and bars. The signed kind of line chooses its
 * pattern by format and its colours by the value's sign; the slider reuses the plain label's text
 * and adds a bar. Icons, bars and the signed line's value label are optional and tested before
 * use, but captions and the other value labels must be set.
 */
#include "ui/shop/items/Characteristics.h"

#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Slider.h"
#include "ui/framework/windows/UIUtils.h"

namespace GameUI {

using Additional::TextFormat;

REGISTER(ItemCharacteristicItem)
REGISTER(ItemCharacteristicLabel)
REGISTER(ItemCharacteristicSlider)
REGISTER(ItemCharacteristicAmmoLabel)
REGISTER(ImpactCharacteristicItem)

const char* Additional::PatternOf(TextFormat format) {
  // In the order of TextFormat, which indexes it; a format past the end gives null, so callers
  // have to check.
  constexpr const char* PATTERNS[] = {"{0}", "{0}%", "X{0}", "{0}m"};
  const auto index = static_cast<std::size_t>(format);
  return index < std::size(PATTERNS) ? PATTERNS[index] : nullptr;
}

void ItemCharacteristicItem::SetCaption(const std::string& term) {
  _caption->SetTerm(term);
}

bool ItemCharacteristicItem::Fill(float value, TextFormat format, bool showZeroValues) {
  const bool isShown = value != 0 || showZeroValues;
  SetVisibility(isShown);
  if (const char* pattern = PatternOf(format); isShown && pattern != nullptr) {
    // A factor gets no sign, because its pattern already puts an X before the number.
    Fill(value, pattern, format != TextFormat::MultiplyingFactor);
  }
  return isShown;
}

void ItemCharacteristicItem::Fill(float value, const std::string& pattern, bool addSign) {
  if (_icon) {
    // Zero takes the negative colour.
    _icon->SetColour(value > 0 ? _iconPositiveColor : _iconNegativeColor);
  }
  if (_value) {
    _value->SetColour(value > 0 ? _valuePositiveColor : _valueNegativeColor);
    _value->SetText(Format(pattern, addSign ? UIUtils::AddSign(value) : Format("{0}", value)));
  }
}

void ItemCharacteristicLabel::Fill(float currentValue, float /*maxValue*/) {
  _valueLabel->SetText(Format("{0:0.##}", currentValue));
}

void ItemCharacteristicSlider::Fill(float currentValue, float maxValue) {
  const bool isShown = currentValue != 0 && maxValue != 0;
  SetVisibility(isShown);
  if (isShown) {
    ItemCharacteristicLabel::Fill(currentValue, maxValue);
    if (_slider) {
      _slider->SetValue(currentValue / maxValue);
    }
  }
}

void ItemCharacteristicAmmoLabel::Fill(int loadedAmmo, int ammoReserve, int maxPossibleTotalAmmo) {
  _valueLabel->SetText(Format("{0}/{1}", loadedAmmo, ammoReserve));
  if (_slider) {
    // A maximum below 1 counts as 1, which avoids dividing by zero. With 30 loaded, 60 in reserve
    // and a maximum of 120, the bar stands at 0.75.
    _slider->SetValue(static_cast<float>(loadedAmmo + ammoReserve) /
                      static_cast<float>(std::max(maxPossibleTotalAmmo, 1)));
  }
}

}  // namespace GameUI
