#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Keeps its object at a side or corner of a container: a widget, a panel, or the screen when there is none.
class Anchor : public Component {
 public:
  const Ref<Object>& Container() const { return _container; }
  void SetContainer(const Ref<Object>& container);
  WidgetPivot Side() const { return _side; }
  void SetSide(WidgetPivot side);
  Vec2 Offset() const { return _offset; }
  // Disables itself after it has placed the object.
  bool RunsOnce() const { return _runOnce; }
  void SetRunsOnce(bool once) { _runOnce = once; }
  void Place();

 protected:
  void OnEnabled() override;
  void OnAfterFrame() override;

 private:
  Ref<Object> _container;
  WidgetPivot _side = WidgetPivot::Center;
  Vec2 _offset;
  bool _runOnce = true;

  COMPONENT(Anchor, Component)
  FIELDS(FIELD_AS(_container, "Container"), FIELD_AS(_side, "Side"), FIELD_AS(_offset, "Offset"),
         FIELD_AS(_runOnce, "RunsOnce"))
};

}  // namespace engine
