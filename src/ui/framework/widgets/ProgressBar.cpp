/*
 * Shows a value by moving and scaling the fill along one axis, and switches the whole bar on or
 * off.
 */
#include "ui/framework/widgets/ProgressBar.h"

#include "engine/math/Scalars.h"
#include "foundation/Utils.h"

REGISTER(ProgressBar)

namespace {

// Returns a reference, so that an assignment changes the vector itself. Any axis other than 0 and
// 1 means z.
float& Part(engine::Vec3& vector, int axis) {
  return axis == 0 ? vector.x : axis == 1 ? vector.y : vector.z;
}

}  // namespace

void ProgressBar::SetValue(float f) {
  // A value that comes while the bar is off is dropped, not kept for later.
  if (!isEnabled) {
    return;
  }
  f = engine::Clamp01(f);
  engine::Vec3 left = leftTransform->LocalPosition();
  engine::Vec3 right = rightTransform->LocalPosition();
  engine::Vec3 position = lifeMeterFill->LocalPosition();
  engine::Vec3 scale = lifeMeterFill->LocalScale();
  // With marks at -1 and 0, a value of 0.5 gives position -0.5 + 0.25 = -0.25 and scale 0.5. A
  // fill one unit long around its origin thus keeps its left end at -0.5, as it does at 1.
  Part(position, axis) = engine::Lerp(Part(left, axis), Part(right, axis), f) + (1 - f) * 0.5f;
  Part(scale, axis) = f;
  lifeMeterFill->SetLocalPosition(position);
  lifeMeterFill->SetLocalScale(scale);
}

void ProgressBar::Switch(bool enabled) {
  isEnabled = enabled;
  for (const engine::Ref<engine::Object>& object :
       Vexil::Utils::FindTransformChilds(Owner(), [](auto&) { return true; })) {
    Vexil::Utils::ChangeGameObjectActiveState(object, enabled);
  }
  Vexil::Utils::ChangeGameObjectActiveState(Owner(), enabled);
}
