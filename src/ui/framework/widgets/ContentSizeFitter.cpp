/*
 * Measures the content below its object and sets a widget's height from it, at once or at the end
 * of the frame. The bounds taken at creation stay as the origin, and each fit replaces the current
 * ones. The difference between the two is the growth.
 */
#include "ui/framework/widgets/ContentSizeFitter.h"

#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/ui/UI.h"
#include "engine/ui/Widget.h"

REGISTER(ContentSizeFitter)

void ContentSizeFitter::OnCreated() {
  origin = current = engine::UI::RelativeBounds(Owner());
}

engine::Vec2 ContentSizeFitter::difference() const {
  const engine::Vec3 growth = current.Size() - origin.Size();
  return {growth.x, growth.y};
}

bool ContentSizeFitter::HasWidget() const {
  if (!widgetToFit) {
    engine::Log::Error("unassigned widget to fit");
  }
  return static_cast<bool>(widgetToFit);
}

void ContentSizeFitter::Fit() {
  if (HasWidget()) {
    Fit(widgetToFit);
  }
}

void ContentSizeFitter::Fit(const engine::Ref<engine::Widget>& widget) {
  current = engine::UI::RelativeBounds(Owner());
  const engine::Vec3 size = current.Size();
  engine::Log::Info(Format("[ContentSizeFitter.Fit] size=({0}, {1})", size.x, size.y));
  // Content 240 high with an offset of 10 makes the widget 250 high.
  widget->SetHeight(offset + engine::ToInt(size.y));
}

void ContentSizeFitter::FitOnFrameEnd(std::function<void()> callback) {
  // Without a widget no routine starts, so the callback isn't called either.
  if (HasWidget()) {
    StartRoutine(WaitAndFit(std::move(callback)));
  }
}

// The callback is taken by value, so that the routine still holds it after the wait.
engine::Routine ContentSizeFitter::WaitAndFit(std::function<void()> callback) {
  co_await engine::EndOfFrame();
  Fit(widgetToFit);
  if (callback) {
    callback();
  }
}
