/*
 * Turns the anchor in steps for as long as the routine runs, with a pause after each. The mode is
 * chosen when the component is enabled; the index and the angle are fields, so a new routine goes
 * on from where they stand.
 */
#include "ui/framework/widgets/LoadingCircle.h"

namespace GameUI {

REGISTER(LoadingCircle)

void LoadingCircle::OnEnabled() {
  StartRoutine(_transformBySteps ? TurnBySteps() : Turn());
}

engine::Routine LoadingCircle::TurnBySteps() {
  const int count = static_cast<int>(_angels.size());
  // An empty list ends the routine at once, which also avoids a remainder by zero.
  while (count > 0) {
    // The index may be negative: -1 with four angles gives (-1 + 4) % 4 = 3, the last one.
    RotateByZAxis(_angels[static_cast<std::size_t>((_index % count + count) % count)]);
    co_await engine::Seconds(_stepsDelayInSec);
    ++_index;
  }
}

engine::Routine LoadingCircle::Turn() {
  while (true) {
    RotateByZAxis(_startAngle);
    co_await engine::Seconds(_stepsDelayInSec);
    _startAngle -= _anglesStep;
    // Past either end the angle jumps to the other one and the excess is dropped: 10 less a step
    // of 30 becomes 360, not 340.
    if (_startAngle > 360) {
      _startAngle = 0;
    } else if (_startAngle < 0) {
      _startAngle = 360;
    }
  }
}

void LoadingCircle::RotateByZAxis(float angel) {
  if (_centerAnchorTr) {
    const engine::Vec3 angles = _centerAnchorTr->LocalAngles();
    _centerAnchorTr->SetLocalAngles({angles.x, angles.y, angel});
  }
}

}  // namespace GameUI
