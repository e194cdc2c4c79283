/*
 * Lookups and bulk actions over the map of carried grenades that a concrete controller supplies
 * through Grenades().
 */
#include "battle/units/grenades/IBaseGrenadesController.h"

#include <algorithm>

#include "battle/weapons/BattleGrenade.h"
#include "engine/core/Random.h"
#include "foundation/Lookup.h"

IBaseGrenadesController::GrenadeRef IBaseGrenadesController::operator[](Slot slot) const {
  return ValueOr(Grenades(), slot);
}

int IBaseGrenadesController::GetRandomSlotNumber() const {
  // A map has no random access, so the iterator walks a random number of steps; the check for an
  // empty map keeps end() from being dereferenced.
  return SlotsCount() == 0 ? 0 : static_cast<int>(std::next(begin(), engine::Random::Range(0, SlotsCount()))->first);
}

void IBaseGrenadesController::ReloadGrenades() {
  for (const auto& [slot, grenade] : Grenades()) {
    grenade->ReloadGrenade();
  }
}

bool IBaseGrenadesController::IsAnyHeldInAction() const {
  return std::ranges::any_of(Grenades(), [](const auto& held) { return held.second->IsInAction(); });
}
