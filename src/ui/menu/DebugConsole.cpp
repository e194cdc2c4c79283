/*
 * Watches pointer releases for a fixed sequence of corner taps and shows the console once it is
 * complete. OnFrame keeps the place in STEPS and the taps made in that step.
 */
#include "ui/menu/DebugConsole.h"

#include <array>

#include "engine/core/App.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"

REGISTER(DebugConsole)

namespace {

struct Step {
  bool IsRight;
  bool IsTop;
  int Clicks;
};
constexpr std::array STEPS = {Step{false, true, 3}, Step{true, true, 2}, Step{true, false, 3}};
constexpr float CORNER_SIZE = 0.2f;  // of the screen's height
constexpr float LONGEST_PAUSE_SEC = 1.5f;

// Both distances are measured against the height, so the corner is square on any screen. At 2000
// by 1000 it is 200 pixels wide, and upper right means x from 1800 and y from 800.
bool IsIn(const Step& step, const engine::Vec2& position) {
  const auto width = static_cast<float>(engine::App::ScreenWidth());
  const auto height = static_cast<float>(engine::App::ScreenHeight());
  const float fromSide = step.IsRight ? width - position.x : position.x;
  const float fromEdge = step.IsTop ? height - position.y : position.y;
  return fromSide <= CORNER_SIZE * height && fromEdge <= CORNER_SIZE * height;
}

}  // namespace

void DebugConsole::Init() {
  engine::DebugConsole::Show(false);
}

void DebugConsole::OnFrame() {
  if (!engine::Input::PointerUp()) {
    return;
  }
  const float now = engine::Time::RealNow();
  // The very first tap has no predecessor, so the pause isn't checked for it.
  const bool isFirst = _currentStep == 0 && _clickCount == 0;
  if (!IsIn(STEPS[_currentStep], engine::Input::PointerPosition()) || (!isFirst && now > _nextClickTimeout)) {
    // The failing tap only resets; it doesn't count as the first of a new try.
    _currentStep = 0;
    _clickCount = 0;
    return;
  }
  _nextClickTimeout = now + LONGEST_PAUSE_SEC;
  if (++_clickCount == STEPS[_currentStep].Clicks) {
    _clickCount = 0;
    if (++_currentStep == STEPS.size()) {
      _currentStep = 0;
      engine::DebugConsole::Show(true);
    }
  }
}
