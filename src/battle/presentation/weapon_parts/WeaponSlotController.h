#pragma once

#include "battle/presentation/weapon_parts/WeaponViewSlot.h"

// The slots of a weapon's model and the points that its parts move. What its template doesn't name is found by the
// names of the model's objects.
class WeaponSlotController : public engine::Component {
 public:
  using ObjectRef = engine::Ref<engine::Object>;

  // None when the model has no such slot.
  WeaponViewSlot* Slot(WeaponPart::Type type);
  const WeaponSlotSerializedDictionary& WeaponSlots() const { return _weaponSlots; }
  bool HasAttachedAim() const;

  // The end of the muzzle part, else of the barrel; may be none.
  ObjectRef ShotTarget() const;
  void SetShotTarget(const ObjectRef& target) { _shotTarget = target; }
  // The point of the optic, else of the open sights.
  ObjectRef AimTarget() const;
  void SetAimTarget(const ObjectRef& target) { _aimTarget = target; }
  // Where the shells fly out.
  const ObjectRef& BulletTarget() const { return _bulletTarget; }
  void SetBulletTarget(const ObjectRef& target) { _bulletTarget = target; }

 protected:
  void OnFieldsSet() override;
  // The end of the barrel, whatever is mounted on it.
  const ObjectRef& BarrelEnd() const { return _shotTarget; }

  WeaponSlotSerializedDictionary _weaponSlots;

 private:
  ObjectRef _shotTarget;
  ObjectRef _aimTarget;
  ObjectRef _bulletTarget;

  COMPONENT(WeaponSlotController, engine::Component)
  FIELDS(FIELD_AS(_weaponSlots, "weaponSlots"), _shotTarget, _aimTarget, _bulletTarget)
};
