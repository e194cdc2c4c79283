/*
 * Places its object against one side of another widget, either in each frame or when UpdateSnap is
 * called. It measures both widgets' bounds, picks a point on the chosen side in world space, turns
 * it into the parent's space and adds an offset taken from the object's own bounds.
 */
#include "ui/framework/widgets/BoundAttacher.h"

#include "engine/ui/Grid.h"
#include "engine/ui/UI.h"

namespace GameUI::Helper {

REGISTER(BoundAttacher)

using engine::Box;
using engine::Vec3;

// A grid on the same object overrules the pivot set in the field.
void BoundAttacher::OnCreated() {
  if (const engine::Ref<engine::Grid> grid = Get<engine::Grid>()) {
    gridPivot = grid->Pivot();
  }
}

void BoundAttacher::OnFrame() {
  if (_updateType == CalculateType::Update) {
    UpdateSnap();
  }
}

void BoundAttacher::UpdateSnap() {
  // Measured again at each snap, since the object's own size may have changed.
  const Box own = engine::UI::RelativeBounds(Owner());
  if (gridPivot == engine::WidgetPivot::Center) {
    _initialOffset = own.Extents;
  } else if (gridPivot == engine::WidgetPivot::Top) {
    _initialOffset = {own.Centre.x, own.Highest().y, 0};
  }
  if (!_forSnapTransform) {
    return;
  }

  const Box other = engine::UI::AbsoluteBounds(_forSnapTransform);
  // Across the side it keeps its place in the world, which is less than two units.
  Vec3 side(other.Centre.x, other.Centre.y, 0);
  Vec3 offset = Owner().Position();
  switch (_type) {
    // With the centre pivot, a side at y 100 in the parent's space and an own extent of 20 give a
    // local y of 120.
    case AttachSideType::HorizontalUpChange:
      side.y = other.Highest().y;
      offset.y = _initialOffset.y;
      break;
    case AttachSideType::HorizontalDownChange:
      side.y = other.Lowest().y;
      offset.y = -_initialOffset.y;
      break;
    case AttachSideType::VerticaLeftChange:
      side.x = other.Highest().x;
      offset.x = -_initialOffset.x;
      break;
    case AttachSideType::VerticalRightChange:
      side.x = other.Lowest().x;
      offset.x = _initialOffset.x;
      break;
  }
  const engine::Ref<engine::Object> parent = Owner().Parent();
  Owner().SetLocalPosition((parent ? parent->PointToLocal(side) : side) + offset);
}

}  // namespace GameUI::Helper
