/*
 * Stores a new position first, then hands old and new to the handler.
 */
#include "foundation/LocalWorldPosition.h"

void LocalWorldPosition::SetPosition(const engine::Vec3& position) {
  const engine::Vec3 old = _position;
  _position = position;
  if (OnChangePosition && position != old) {
    OnChangePosition(old, position);
  }
}
