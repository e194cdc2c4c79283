/*
 * Counts the seconds since the last tick; a start, a refresh and an end each set the count to
 * zero.
 */
#include "battle/units/combat/BaseImpactEffect.h"

#include "engine/core/Time.h"

namespace Battle {

void BaseImpactEffect::OnRefresh() {
  _sinceTick = 0;
}

void BaseImpactEffect::OnActivate() {
  _isActive = true;
  _sinceTick = 0;
}

void BaseImpactEffect::OnDisable() {
  _isActive = false;
  _sinceTick = 0;
}

void BaseImpactEffect::UpdateEffect() {
  _sinceTick += engine::Time::Frame();
}

}  // namespace Battle
