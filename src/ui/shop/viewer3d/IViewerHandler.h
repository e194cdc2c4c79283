#pragma once

#include <functional>

#include "engine/core/Life.h"
#include "engine/math/Vectors.h"

namespace engine {
class Widget;
}

namespace GameUI {

// What a drag area of a window drives.
class IViewerHandler {
 public:
  using StateSetter = std::function<void(bool)>;
  using WidgetGetter = std::function<engine::Ref<engine::Widget>()>;

  virtual ~IViewerHandler() = default;
  // The first shows or hides the window's panels, the second tells where two fingers zoom.
  virtual void InitCallbacks(StateSetter setUIObjectsState, WidgetGetter getActionWidget) = 0;
  virtual void OnDragStartHandler() = 0;
  // Pixels.
  virtual void OnDragHandler(engine::Vec2 delta) = 0;
  virtual void OnDragEndHandler() = 0;
  virtual void OnAreaDisabled() = 0;
  virtual bool IsZoomed() const = 0;
};

}  // namespace GameUI
