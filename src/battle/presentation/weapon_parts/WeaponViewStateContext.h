#pragma once

#include "data/catalogue/Weapon.h"
#include "engine/core/Object.h"

// What the parts on a weapon's view need to know of it.
struct WeaponViewStateContext {
  bool IsfirstLook = false;
  engine::Vec3 correctionRotation;
  // Both only in first look; the container is that of the muzzle slot.
  engine::Ref<engine::Object> weaponRootTransform;
  engine::Ref<engine::Object> containerTransform;
  bool IsAim = false;
  bool IsDefaultOptic = true;

  void UpdateAtachment(WeaponPart::Type type, bool isAttached) {
    if (type == WeaponPart::Type::OPTIC) {
      IsDefaultOptic = !isAttached;
    }
  }
};
