/*
 * Keeps the highest characteristics seen so far by raising stored maxima one item at a time, so
 * the order of the items doesn't matter. Weapons are kept twice, by type and all together, while
 * grenades and first-aid kits give one number each. The getters return what has been gathered up
 * to then, zero at the start, so the items have to be processed before anything is read.
 */
#include "data/catalogue/MaxItemsCharacteristics.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace {

using Values = MaxItemsCharacteristics::WeaponsValues;

void Raise(float& value, float other) {
  value = std::max(value, other);
}

void RaiseAll(Values& values, const Values& others) {
  // Pointers to members let one loop treat the six fields alike. A new field of WeaponsValues has
  // to be added here, or it stays at 0.
  for (const auto value : {&Values::MaxPowerPoints, &Values::MaxDamagePoints, &Values::MaxAccuraryPoints,
                           &Values::MaxFireratePoints, &Values::MaxRangePoints, &Values::MaxReloadSpeedPoints}) {
    Raise(values.*value, others.*value);
  }
}

}  // namespace

void MaxItemsCharacteristics::ProcessWeapon(const Weapon& weapon) {
  const Weapon& best = weapon.LastUpgrade();
  WeaponsValues& ofType = _byType[weapon.WeaponType()];
  RaiseAll(ofType, {best.Power(), best.Damage(), best.Accurary(), best.Firerate(), best.Range(), best.ReloadSpeed()});
  // ofType already holds the new weapon, so merging it is enough.
  RaiseAll(_all.Weapons, ofType);
  _all.MovementSpeed = 100;
}

void MaxItemsCharacteristics::ProcessGrenade(const Grenade& grenade) {
  Raise(_all.GrenadeDamage, static_cast<float>(grenade.Damage()));
}
void MaxItemsCharacteristics::ProcessBooster(const Booster& booster) {
  if (booster.BoosterType() == Booster::Type::First_AidKit) {
    Raise(_all.HealBoosterValue, static_cast<float>(booster.Value()));
  }
}

const Values& MaxItemsCharacteristics::GetWeaponsValues(WeaponType type) {
  if (!_byType.contains(type)) {
    engine::Log::Error(Format("[MaxItemsCharacteristics] Cant find values for weapon type = {0}", type));
  }
  // operator[] adds a zeroed entry for a missing type, so a second request for it isn't logged.
  return _byType[type];
}
