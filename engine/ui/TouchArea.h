#pragma once

#include "engine/core/Component.h"
#include "engine/math/Box.h"
#include "engine/math/Rectangle.h"

namespace engine {

// Lets its object be touched: a box, or a circle when it has a radius, in the object's own units.
class TouchArea : public Component {
 public:
  // The enabled ones.
  static const std::vector<TouchArea*>& All();

  Vec2 Centre() const { return _centre; }
  Vec2 Size() const { return _size; }
  void SetBox(const Vec2& centre, const Vec2& size);
  float Radius() const { return _radius; }
  void SetRadius(float radius) { _radius = radius; }
  Rectangle LocalRect() const;
  Box WorldBounds() const;
  bool Contains(const Vec3& worldPoint) const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 _centre;
  Vec2 _size;  // zero = that of the widget
  float _radius = 0;
  float _reach = 0;  // beyond the widget, for those that are thinner than a finger

  COMPONENT(TouchArea, Component)
  FIELDS(FIELD_AS(_centre, "Centre"), FIELD_AS(_size, "Size"), FIELD_AS(_radius, "Radius"), FIELD_AS(_reach, "Reach"))
};

}  // namespace engine
