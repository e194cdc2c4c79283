/*
 * Puts the frame widget back to a plain position and scale and has its anchors worked out again.
 * This happens on creation, once more a frame after the start, and whenever a pause ends.
 */
#include "ui/framework/widgets/ScreenSafeAreaController.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Widget.h"

REGISTER(ScreenSafeAreaController)

void ScreenSafeAreaController::Process() {
  // The area read here goes only to the log; the layout itself is left to the widget's anchors.
  const engine::Rectangle area = engine::App::SafeArea();
  const auto text = [](float x, float y) { return Format("({0:0.00}, {1:0.00})", x, y); };
  engine::Log::Info(Format("[ScreenSafeAreaController.Process] position={0}, size={1}, center={2}, min={3}, max={4}",
                           text(area.x, area.y), text(area.width, area.height), text(area.Centre().x, area.Centre().y),
                           text(area.x, area.y), text(area.Right(), area.Top())));
  engine::Object& frame = _safeAreaWidget->Owner();
  // Position and scale are reset before the anchors are updated, so that nothing from an earlier
  // layout is carried into the new one.
  frame.SetPosition({});
  frame.SetLocalScale(engine::Vec3::One());
  _safeAreaWidget->ResetAndUpdateAnchors();
}

void ScreenSafeAreaController::OnStarted() {
  StartRoutine(ProcessLater());
}

engine::Routine ScreenSafeAreaController::ProcessLater() {
  co_await engine::NextFrame();
  Process();
}

void ScreenSafeAreaController::OnPaused(bool paused) {
  if (!paused) {
    Process();
  }
}
