/*
 * Moves its object to a point on a container's rectangle, going through world space because the
 * two may have different parents. Place does the work, and runs on a changed container or side, on
 * enabling and after a frame.
 */
#include "engine/ui/Anchor.h"

#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(Anchor)

void Anchor::SetContainer(const Ref<Object>& container) {
  _container = container;
  Place();
}

void Anchor::SetSide(WidgetPivot side) {
  _side = side;
  Place();
}

void Anchor::Place() {
  const Ref<UIRoot> root = GetInParents<UIRoot>();
  // Without a container of its own, it takes the UIRoot above it; with neither, the object stays
  // put.
  const Ref<Object> container = _container ? _container : root ? Ref<Object>(root->Owner()) : nullptr;
  if (!container) {
    return;
  }
  const Ref<UIRect> rect = container->Get<UIRect>();
  const Ref<UIRoot> screen = container->Get<UIRoot>();
  const Rectangle place = rect ? rect->LocalRect() : screen ? screen->ScreenRect() : Rectangle();
  const Vec2 part = PivotPlace(_side);
  const Vec3 point = container->PointToWorld({place.x + place.width * part.x, place.y + place.height * part.y, 0});
  const Ref<Object> parent = Owner().Parent();
  const Vec3 at = (parent ? parent->PointToLocal(point) : point) + Vec3(_offset);
  const Vec3 before = Owner().LocalPosition();
  // Written only when x or y differ; the depth is kept.
  if (at.x != before.x || at.y != before.y) {
    Owner().SetLocalPosition({at.x, at.y, before.z});
  }
}

void Anchor::OnEnabled() {
  Component::OnEnabled();
  Place();
}

void Anchor::OnAfterFrame() {
  Place();
  if (_runOnce) {
    SetEnabled(false);
  }
}

}  // namespace engine
