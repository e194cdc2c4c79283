#pragma once

#include <optional>

#include "engine/ui/Widget.h"

namespace GameUI::Additional {

// Anchors the sides of a widget to an object. The game itself doesn't use it: engine::Dock does the job.
class UIWidgetAnchors {
 public:
  // None, or one that isn't used, leaves the side free.
  struct Side {
    bool Use = false;
    int Offset = 0;  // units
  };
  using OptionalSide = std::optional<Side>;

  UIWidgetAnchors(engine::Ref<engine::Widget> widget, OptionalSide left, OptionalSide right, OptionalSide bottom,
                  OptionalSide top);

  // The widget takes its new place at once.
  void ResizeByGameObject(const engine::Ref<engine::Object>& target);
  // The nearest panel on the object or above it.
  void ResizeByParentsPanel(const engine::Ref<engine::Object>& object);
  void SetAnchor(engine::AnchorSide anchor, const OptionalSide& side, const engine::Ref<engine::Object>& target);

 private:
  engine::Ref<engine::Widget> _widget;
  OptionalSide _left;
  OptionalSide _right;
  OptionalSide _bottom;
  OptionalSide _top;
};

}  // namespace GameUI::Additional
