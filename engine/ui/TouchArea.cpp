/*
 * Keeps a list of the enabled areas and answers where they lie and whether a point hits them.
 * LocalRect settles the shape, and WorldBounds and the box test build on it. A radius above zero
 * wins over the size.
 */
#include "engine/ui/TouchArea.h"

#include "engine/core/Object.h"
#include "engine/ui/Rect.h"

namespace engine {

REGISTER(TouchArea)

namespace {
std::vector<TouchArea*> areas;
}  // namespace

const std::vector<TouchArea*>& TouchArea::All() {
  return areas;
}

void TouchArea::SetBox(const Vec2& centre, const Vec2& size) {
  _centre = centre;
  _size = size;
}

Rectangle TouchArea::LocalRect() const {
  // With no shape of its own, it takes the widget's, grown by the reach on each side: 100 by 20
  // with a reach of 10 becomes 120 by 40.
  if (_size.x == 0 && _size.y == 0 && _radius == 0) {
    const Ref<UIRect> rect = Get<UIRect>();
    const Rectangle own = rect ? rect->LocalRect() : Rectangle();
    return {own.x - _reach, own.y - _reach, own.width + 2 * _reach, own.height + 2 * _reach};
  }
  const Vec2 size = _radius > 0 ? Vec2(2 * _radius, 2 * _radius) : _size;
  return {_centre.x - size.x / 2, _centre.y - size.y / 2, size.x, size.y};
}

Box TouchArea::WorldBounds() const {
  const Rectangle rect = LocalRect();
  const Matrix& place = Owner().LocalToWorld();
  // Four corners are needed, since a turned object's box isn't spanned by two of them.
  const Vec3 first = place.Point({rect.x, rect.y, 0});
  Box box{first, {}};
  box.Grow(place.Point({rect.x, rect.Top(), 0}));
  box.Grow(place.Point({rect.Right(), rect.Top(), 0}));
  box.Grow(place.Point({rect.Right(), rect.y, 0}));
  return box;
}

bool TouchArea::Contains(const Vec3& worldPoint) const {
  const Vec2 point = Owner().PointToLocal(worldPoint);
  return _radius > 0 ? Distance(point, _centre) <= _radius : LocalRect().Contains(point);
}

void TouchArea::OnEnabled() {
  Component::OnEnabled();
  areas.push_back(this);
}

void TouchArea::OnDisabled() {
  std::erase(areas, this);
  Component::OnDisabled();
}

}  // namespace engine
