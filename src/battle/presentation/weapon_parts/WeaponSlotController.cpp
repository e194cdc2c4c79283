/*
 * Completes the slots and points that a weapon's template left unset, then tells where the shot
 * and the sight points are. What the template names wins; the search by object name fills the
 * gaps. The targets are worked out from the mounted parts at the time of the call, so nothing has
 * to be refreshed when a part changes.
 */
#include "battle/presentation/weapon_parts/WeaponSlotController.h"

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"
#include "foundation/Utils.h"

REGISTER(WeaponSlotController)

using ObjectRef = engine::Ref<engine::Object>;
using WeaponEditorDescription::WeaponDescription;

void WeaponSlotController::OnFieldsSet() {
  const auto find = [this](ObjectRef& point, std::string_view name) {
    point = point ? point : Vexil::Utils::FindTransformRecursively(Owner(), name);
  };
  find(_shotTarget, WeaponDescription::Standart_Weapon_Target_Name);
  find(_aimTarget, WeaponDescription::Aim_dummy_name);
  find(_bulletTarget, WeaponDescription::Standart_Weapon_Bullet_dummy_Name);

  using enum WeaponPart::Type;
  for (const WeaponPart::Type type : {OPTIC, MUZZLE, UNDERBARREL, MAGAZINE, BUTT, TRINKET}) {
    // A slot that the template gave is kept with its compatibility. A type without a container
    // gets no entry.
    if (const ObjectRef container = Slot(type) ? nullptr : WeaponDescription::FindSlotContainer(Owner(), type)) {
      _weaponSlots[type] = WeaponViewSlot(container, container->ChildCount() > 0 ? container->Child(0) : nullptr);
    }
  }
}

WeaponViewSlot* WeaponSlotController::Slot(WeaponPart::Type type) {
  const auto slot = _weaponSlots.find(type);
  return slot == _weaponSlots.end() ? nullptr : &slot->second;
}
bool WeaponSlotController::HasAttachedAim() const {
  return static_cast<bool>(AttachedPart(_weaponSlots, WeaponPart::Type::OPTIC));
}

ObjectRef WeaponSlotController::ShotTarget() const {
  const engine::Ref<WeaponPartViewController> muzzle = AttachedPart(_weaponSlots, WeaponPart::Type::MUZZLE);
  // A mounted muzzle part decides alone: if its target is none, the barrel end doesn't step in.
  return muzzle ? muzzle->Target() : BarrelEnd();
}
ObjectRef WeaponSlotController::AimTarget() const {
  const engine::Ref<WeaponPartViewController> optic = AttachedPart(_weaponSlots, WeaponPart::Type::OPTIC);
  return optic ? optic->Target() : _aimTarget;
}
