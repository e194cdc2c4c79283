/*
 * Keeps one record for each finger that is down, by its id. UpdateTouches adds it when the touch
 * begins, refreshes it while the finger moves or rests, and drops it when the touch ends or is
 * cancelled.
 */
#include "battle/hud/input/InputManager.h"

#include "engine/ui/Touch.h"

using engine::TouchPhase;

REGISTER(InputManager)
REGISTER(PCBattleInputController)

TouchInstance::TouchInstance(const engine::Touch& began)
    : _startPosition(began.Position), _pressed(engine::Touches::PressedBy(began.FingerId)) {}

void InputManager::UpdateTouches() {
  for (const engine::Touch& touch : engine::Input::Touches()) {
    switch (touch.Phase) {
      case TouchPhase::Began:
        TryAddTouch(touch);
        break;
      case TouchPhase::Moved:
      case TouchPhase::Stationary:
        TryUpdateTouch(touch);
        break;
      case TouchPhase::Ended:
      case TouchPhase::Cancelled:
        _touches.erase(touch.FingerId);
        break;
    }
  }
}

void InputManager::TryAddTouch(const engine::Touch& touch) {
  // A repeated start for the same id keeps the first position and pressed object.
  if (!_touches.contains(touch.FingerId)) {
    _touches[touch.FingerId] = TouchInstance(touch);
  }
}

void InputManager::TryUpdateTouch(const engine::Touch& touch) {
  // Indexing adds a missing id, as TryAddTouch relies on; without this check a cleared finger
  // would come back with no true start.
  if (_touches.contains(touch.FingerId)) {
    _touches[touch.FingerId].Update(touch);
  }
}
