/*
 * Moves objects to the weighted mean of their sources. Enabled constraints stand in one list,
 * which a hook walks in the Constraints stage. Follow blends the sources, and the virtual Apply
 * decides whether the rotation is written too.
 */
#include "engine/core/Constraints.h"

#include "engine/core/Frame.h"
#include "engine/math/Scalars.h"

namespace engine {

REGISTER(PositionConstraint)
REGISTER(ParentConstraint)

namespace {
std::vector<PositionConstraint*> enabled;
}

const FrameHook PositionConstraint::AFTER_ALL_STEPS(Frame::Stage::Constraints, ApplyAll);

void PositionConstraint::OnEnabled() {
  enabled.push_back(this);
}
void PositionConstraint::OnDisabled() {
  std::erase(enabled, this);
}

void PositionConstraint::ApplyAll() {
  for (PositionConstraint* constraint : enabled) {
    if (constraint->_isActive) {
      constraint->Follow();
    }
  }
}

void PositionConstraint::Follow() {
  Vec3 position;
  Quat rotation;
  float whole = 0;
  for (const auto& [target, weight] : _sources) {
    if (target && weight > 0) {
      whole += weight;
      // A running mean: weights 1 and 3 give the steps 1/1 and 3/4, so the first source replaces
      // the start value and the second ends with its share of 3/4.
      position = Lerp(position, target->Position(), weight / whole);
      rotation = Lerp(rotation, target->Rotation(), weight / whole);
    }
  }
  if (whole > 0) {
    Apply(position, rotation);
  }
}

void PositionConstraint::Apply(const Vec3& position, const Quat&) {
  Owner().SetPosition(position);
}
void ParentConstraint::Apply(const Vec3& position, const Quat& rotation) {
  Owner().SetPose(position, rotation);
}

}  // namespace engine
