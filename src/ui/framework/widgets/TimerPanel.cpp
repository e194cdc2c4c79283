/*
 * Shows the time left of one item and calls a handler when it runs out. While enabled, the panel
 * listens to the shared DurationManager, whose events name the item they are for, so each one
 * passes through IsMine first. The clock view beside it turns its arrow frame by frame and doesn't
 * depend on the panel.
 */
#include "ui/framework/widgets/TimerPanel.h"

#include <typeinfo>

#include "engine/core/Time.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"
#include "profile/DurationManager.h"

namespace GameUI::Additional {

REGISTER(TimerPanel)
REGISTER(TimerClockView)

void TimerPanel::OnEnabled() {
  DurationManager& durations = DurationManager::Instance();
  durations.OnTick.Add(this, &TimerPanel::DurationManager_OnTick);
  durations.OnEnd.Add(this, &TimerPanel::DurationManager_OnEnd);
  Init(Item(_item));
  // Fills the label at once instead of leaving the old text until the next tick.
  UpdateTimer();
}

void TimerPanel::OnDisabled() {
  // The manager may be gone before the panel; asking first avoids calling for an instance just to
  // unsubscribe.
  if (DurationManager::HasInstance()) {
    DurationManager& durations = DurationManager::Instance();
    durations.OnTick.Remove(this, &TimerPanel::DurationManager_OnTick);
    durations.OnEnd.Remove(this, &TimerPanel::DurationManager_OnEnd);
  }
}

void TimerPanel::UpdateTimer() {
  // Without an item or a duration the label keeps its text.
  if (_item != nullptr && _item->Duration()) {
    TimeUtils::SetTimeLocalization(_item->Duration()->TotalSecLeft(), _timerLocLabel, _timerParams);
  }
}

bool TimerPanel::IsMine(const Item& sender) const {
  if (_item == nullptr || sender == nullptr) {
    return false;
  }
  const IItemWithDuration& own = *_item;
  const IItemWithDuration& other = *sender;
  // Items are matched by class and hash, not by address, so another object for the same thing
  // still counts. The class is compared too, because items of different classes could share a
  // hash.
  return typeid(own) == typeid(other) && own.HashForDurationManager() == other.HashForDurationManager();
}

void TimerPanel::DurationManager_OnTick(const Item& sender) {
  if (IsMine(sender)) {
    UpdateTimer();
  }
}

void TimerPanel::DurationManager_OnEnd(const Item& sender) {
  if (IsMine(sender) && _onEndHandler) {
    // It may be replaced in its own call.
    const std::function<void()> handler = _onEndHandler;
    handler();
  }
}

// ---- the clock

void TimerClockView::SetState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(Owner(), active);
}

void TimerClockView::OnFrame() {
  // Scaled by the frame time, so the speed is per second whatever the frame rate.
  _arrowTr->RotateLocal({0, 0, _rotSpeed * engine::Time::Frame()});
}

}  // namespace GameUI::Additional
