/*
 * Keeps a number between two bounds, writes its text to a label and tells listeners when it
 * changes. The arrows and Init all go through SetCurrentIndex, which does the wrapping.
 */
#include "ui/framework/widgets/ValueSelectorWithButtons.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "foundation/Utils.h"

namespace GameUI::Additional {

REGISTER(ValueSelectorWithButtons)

void ValueSelectorWithButtons::Init(int currentIndex, int minValue, int maxIndex, int step,
                                    TextForValue getTextForValueHandler) {
  // The bounds and the text function must be in place before SetCurrentIndex uses them.
  _minValue = minValue;
  _maxIndex = maxIndex;
  _step = step;
  _getTextForValueHandler = std::move(getTextForValueHandler);
  SetCurrentIndex(currentIndex);
}

void ValueSelectorWithButtons::SetCurrentIndex(int value) {
  if (value == _currentIndex) {
    return;
  }
  // With bounds 0 and 5 and step 2, going right from 4 asks for 6 and lands on 0, not on 1.
  _currentIndex = value < _minValue ? _maxIndex : value > _maxIndex ? _minValue : value;
  if (_valueLabel && _getTextForValueHandler) {
    _valueLabel->SetText(_getTextForValueHandler(_currentIndex));
  }
  OnValueChangedEvent(_currentIndex);
}

void ValueSelectorWithButtons::SetButtonsStates(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_leftBtn->Owner(), active);
  Vexil::Utils::ChangeGameObjectActiveState(_rightBtn->Owner(), active);
}

}  // namespace GameUI::Additional
