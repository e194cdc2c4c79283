#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Where the widget of its object lies in what surrounds it, and how large it is there. A row, a column or a list reads
// it for its children; elsewhere it becomes anchors to the nearest rectangle above, once there is one.
class Dock : public Component {
 public:
  // A width or a height is the widget's own, or a part of the container's, or all that is left of it.
  static constexpr float OWN = 0;
  static constexpr float FILL = -1;

  // Holds it at this side or corner, also inside of a row or column.
  bool HasSide = false;
  WidgetPivot Side = WidgetPivot::Center;
  Vec2 Share;   // OWN, FILL, or 0 to 1; of width and height
  Vec2 Offset;  // right and up from where it would be
  // Kept free around it: left and bottom, right and top.
  Vec2 LowMargin;
  Vec2 HighMargin;

  // Of the widget in a container of this length; axis 0 = x, 1 = y.
  float LengthIn(float container, int axis) const;

 protected:
  void OnFieldsSet() override;
  void OnEnabled() override;
  void OnStarted() override;

 private:
  void Attach();
  void AttachAxis(UIRect& rect, const Ref<Object>& container, int axis) const;

  bool _attached = false;

  COMPONENT(Dock, Component)
  FIELDS(HasSide, Side, Share, Offset, LowMargin, HighMargin, _attached)
};

inline float& OnAxis(Vec2& pair, int axis) {
  return axis == 0 ? pair.x : pair.y;
}
inline float OnAxis(const Vec2& pair, int axis) {
  return axis == 0 ? pair.x : pair.y;
}

}  // namespace engine
