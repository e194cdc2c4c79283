/*
 * Writes a characteristic and its change into a row of labels. The public fills turn numbers into
 * text and decide whether the row is visible, and all end in Show, which copes with absent labels.
 */
#include "ui/shop/upgrades/CharacteristicValue.h"

#include "engine/ui/Label.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(CharacteristicValue)

namespace {

const char* SignOf(float difference) {
  return difference > 0 ? "+" : "-";
}

}  // namespace

void CharacteristicValue::Fill(float currentValue, float diffValue, bool isInProgress) {
  // The sign is written separately, so the absolute value keeps a minus from doubling: 40 and -5
  // become "40" and "-5".
  Show(currentValue != 0 && diffValue != 0, Format("{0}", currentValue),
       Format("{0}{1}", SignOf(diffValue), std::abs(diffValue)), isInProgress);
}

void CharacteristicValue::Fill(float currentValue) {
  Show(currentValue != 0, Format("{0}", currentValue), "", false);
}

void CharacteristicValue::FillAsAmmo(int loaded, int reserve, int loadedDiff, int reserveDiff) {
  // A negative number brings its own minus, so just the plus is added. It depends on the loaded
  // part alone: 0 and 20 give "+0/20".
  Show(loadedDiff != 0 || reserveDiff != 0, Format("{0}/{1}", loaded, reserve),
       Format("{0}{1}/{2}", loadedDiff < 0 ? "" : "+", loadedDiff, reserveDiff), false);
}

void CharacteristicValue::Show(bool isShown, const std::string& value, const std::string& difference, bool hasArrow) {
  Owner().SetActive(isShown);
  if (_currentValue) {
    _currentValue->SetText(value);
  }
  if (_diffLabel) {
    _diffLabel->SetText(difference);
  }
  Vexil::Utils::ChangeGameObjectActiveState(_arrowGO, hasArrow);
}

}  // namespace GameUI
