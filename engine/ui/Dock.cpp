/*
 * Turns a share, a side and margins into anchors on the nearest rectangle or root above. Attach is
 * tried at three moments, since the rectangle or the parent may not be there at first, and
 * _attached ends the tries after a success.
 */
#include "engine/ui/Dock.h"

#include "engine/ui/Grid.h"
#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(Dock)

float Dock::LengthIn(float container, int axis) const {
  const float share = OnAxis(Share, axis);
  // Half of 200 with margins of 10 and 10 gives 80.
  return std::floor(container * (share == FILL ? 1 : share) - OnAxis(LowMargin + HighMargin, axis));
}

void Dock::OnFieldsSet() {
  Component::OnFieldsSet();
  Attach();
}

void Dock::OnEnabled() {
  Component::OnEnabled();
  Attach();
}

void Dock::OnStarted() {
  Component::OnStarted();
  Attach();
}

void Dock::Attach() {
  // Without a side, a parent that arranges its children is left to place this one.
  const Ref<UIRect> rect = _attached ? nullptr : Get<UIRect>();
  Ref<Object> container = Owner().Parent();
  // What code has anchored stays as it is.
  if (!rect || rect->IsAnchored() || !container || (!HasSide && container->Get<Arranger>())) {
    return;
  }
  while (container && !container->Get<UIRect>() && !container->Get<UIRoot>()) {
    container = container->Parent();
  }
  if (container) {
    _attached = true;
    AttachAxis(*rect, container, 0);
    AttachAxis(*rect, container, 1);
    rect->ResetAndUpdateAnchors();
  }
}

void Dock::AttachAxis(UIRect& rect, const Ref<Object>& container, int axis) const {
  const float share = OnAxis(Share, axis) == FILL ? 1 : OnAxis(Share, axis);
  const float place = OnAxis(PivotPlace(Side), axis);
  const float offset = OnAxis(Offset, axis);
  const float low = OnAxis(LowMargin, axis);
  const float high = OnAxis(HighMargin, axis);
  const auto hold = [&](bool highSide, float relative, float units) {
    // Sides count as x low 0, x high 1, y low 2, y high 3.
    rect.SetAnchorSilently(static_cast<AnchorSide>(2 * axis + (highSide ? 1 : 0)),
                           {container, relative, static_cast<int>(std::floor(units + offset))});
  };
  if (share != OWN) {
    // A share of 0.5 in the middle spans 0.25 to 0.75.
    hold(false, place * (1 - share), low);
    hold(true, place * (1 - share) + share, -high);
  } else if (HasSide && place == 0.5f) {
    const Rectangle own = rect.LocalRect();
    const float half = (axis == 0 ? own.width : own.height) / 2;
    hold(false, place, -half);
    hold(true, place, half);
  } else if (HasSide) {
    // Only one edge is held, so the widget keeps its own length.
    hold(place == 1, place, place == 1 ? -high : low);
  }
}

}  // namespace engine
