/*
 * Moves and scales a part of the HUD and keeps a cached box of the place it takes up, which
 * overlap tests read. The methods that change the place refresh the box themselves; code that
 * moves the object directly has to call UpdateBoundsCache. Touches are passed on to the listener,
 * which may undo a move, and the derived class decides what the box covers.
 */
#include "battle/hud/layout/DraggableItemWithBounds.h"

#include <algorithm>

#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"

namespace GameHUDLayoutConstruction {

using engine::Box;
using engine::Ref;
using engine::Vec3;

REGISTER(BaseDraggableItemWithBounds)
REGISTER(DraggableItemWithWexaBounds)

void BaseDraggableItemWithBounds::Init(IDraggableItemWithBoundsEventsListener* listener) {
  _listener = listener;
  if (_forceChangeStateToActive) {
    Owner().SetActive(true);
  }
  UpdateBoundsCache();
}

bool BaseDraggableItemWithBounds::MayMeet(const BaseDraggableItemWithBounds& other) const {
  const auto placeOf = [](const BaseDraggableItemWithBounds& item) {
    // An item that follows none stands for itself, so a follower may meet its leader and the
    // leader's other followers. Only one step is taken: if A follows B and B follows C, that alone
    // doesn't let A meet B.
    return item._followedItem ? item._followedItem.Get() : &item;
  };
  return _canStayInIntersections || other._canStayInIntersections || placeOf(*this) == placeOf(other);
}

void BaseDraggableItemWithBounds::SetPositionAndScale(const Vec3& position, const Vec3& scale) {
  // The first call freezes the present scale, and later calls write the same one back. After
  // SetLocalScale it would take the new scale for the template's.
  _initScale = InitScale();
  Owner().SetLocalPosition(position);
  Owner().SetLocalScale(scale);
  UpdateBoundsCache();
}

void BaseDraggableItemWithBounds::SetScaleMultiplayer(float multiplier) {
  if (Interactable()) {
    // Starts from the template's scale and not the current one, so calls don't add up: 1.5 set
    // twice is still 1.5 times.
    SetPositionAndScale(Owner().LocalPosition(), InitScale() * multiplier);
  }
}

void BaseDraggableItemWithBounds::StoreStartPositionAndScale() {
  if (Interactable()) {
    _startPosition = Owner().LocalPosition();
    _startScale = Owner().LocalScale();
  }
}

void BaseDraggableItemWithBounds::RestoreStartPosition() {
  if (Interactable()) {
    SetPositionAndScale(_startPosition, Owner().LocalScale());
  }
}

void BaseDraggableItemWithBounds::RestoreStartScale() {
  if (Interactable()) {
    SetPositionAndScale(Owner().LocalPosition(), _startScale);
  }
}

void BaseDraggableItemWithBounds::ReturnToScreen() {
  const Ref<engine::UIRoot> root = GetInParents<engine::UIRoot>();
  if (!root) {
    return;
  }
  const engine::Rectangle screen = root->ScreenRect();
  const Vec3 low = root->Owner().PointToWorld({screen.x, screen.y, 0});
  const Vec3 high = root->Owner().PointToWorld({screen.Right(), screen.Top(), 0});
  const Box& own = Bounds();
  // The shift along one axis. On a screen from 0 to 100, an item from -10 to 20 gets 10, one from
  // 90 to 115 gets -15, and one inside gets 0. If both ends stick out, the low edge is aligned.
  const auto inward = [](float low, float high, float ownLow, float ownHigh) {
    return ownLow < low ? low - ownLow : std::min(high - ownHigh, 0.0f);
  };
  const Vec3 way(inward(low.x, high.x, own.Lowest().x, own.Highest().x),
                 inward(low.y, high.y, own.Lowest().y, own.Highest().y), 0);
  if (way != Vec3::Zero()) {  // else its place would only be rounded
    Owner().Move(way);
    UpdateBoundsCache();
  }
}

void BaseDraggableItemWithBounds::OnItemPress(bool pressed) {
  if (pressed) {
    // Stored before the listener hears of the press, so that a refused drag can go back to here.
    StoreStartPositionAndScale();
  }
  if (_listener != nullptr) {
    _listener->OnPress(*this, pressed);
    UpdateBoundsCache();
  }
}

void BaseDraggableItemWithBounds::OnItemMove(const Vec3& delta) {
  DragItem::OnItemMove(delta);
  // Has to come before OnDrag, as the listener tests overlaps with the cached box.
  UpdateBoundsCache();
  if (_listener != nullptr) {
    _listener->OnDrag(*this, delta);
  }
}

void BaseDraggableItemWithBounds::OnItemDropped(const Ref<engine::Object>& /*surface*/) {
  if (_listener != nullptr) {
    _listener->OnDragEnd(*this);
  }
}

void DraggableItemWithWexaBounds::AddCollider() {
  engine::UI::AddTouchArea(Owner());
}

Box DraggableItemWithWexaBounds::CalculateBounds() const {
  Box box = _calculateSelfAndChildrenBounds ? engine::UI::AbsoluteBounds(Owner()) : Box{};
  for (const Ref<engine::Object>& panel : _panels) {
    if (!panel) {
      continue;
    }
    // No extent means that nothing was gathered yet; growing such a box would pull its bare centre
    // into the result.
    if (box.Extents == Vec3::Zero()) {
      box = engine::UI::AbsoluteBounds(panel);
    } else {
      box.Grow(engine::UI::AbsoluteBounds(panel));
    }
  }
  return box;
}

}  // namespace GameHUDLayoutConstruction
