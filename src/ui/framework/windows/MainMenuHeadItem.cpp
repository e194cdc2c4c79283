/*
 * Shows a balance and can count it up or down to a new amount. Show() keeps _oldItemValue equal to
 * the label, so a count started during another goes on from the amount on screen.
 */
#include "ui/framework/windows/MainMenuHeadItem.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Label.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(MainMenuHeadItem)

namespace {
constexpr float STEPS = 10;
constexpr float STEP_SECONDS = 0.1f;
}  // namespace

void MainMenuHeadItem::Fill(int value) {
  StopRoutine(_counting);
  _newItemValue = value;
  Show(value);
}

void MainMenuHeadItem::Show(int value) {
  _oldItemValue = value;
  _itemLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(value));
}

void MainMenuHeadItem::StartAmountChanging(int value) {
  StopRoutine(_counting);
  _newItemValue = value;
  if (Owner().ActiveInHierarchy()) {
    const float distance = std::abs(static_cast<float>(value) - static_cast<float>(_oldItemValue));
    // At least 1, because Count() cuts the step to whole units: a distance of 7 would give 0.7,
    // and the amount would never move.
    _counting = StartRoutine(Count(std::max(distance / STEPS, 1.0f)));
  }
}

engine::Routine MainMenuHeadItem::Count(float step) {
  for (;;) {
    const std::int64_t left = std::int64_t{_newItemValue} - _oldItemValue;
    const std::int64_t move = std::min(static_cast<std::int64_t>(step), std::abs(left));
    // From 0 to 250 the step is 25: the label passes 25, 50 and so on to 225, then the loop ends
    // and 250 is set exactly.
    if (static_cast<float>(std::abs(left) - move) < step) {
      break;
    }
    Show(static_cast<int>(_oldItemValue + (left < 0 ? -move : move)));
    co_await engine::Seconds(STEP_SECONDS);
  }
  Show(_newItemValue);
}

void MainMenuHeadItem::SetState(bool state) {
  Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(Owner()), state);
}

}  // namespace GameUI
