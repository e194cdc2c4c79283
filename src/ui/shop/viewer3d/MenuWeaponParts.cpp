/*
 * Brings a weapon model in line with a set of parts, place by place. An empty place is detached; a
 * part is attached only where the slot is missing or shows another system name.
 */
#include "ui/shop/viewer3d/MenuWeaponParts.h"

#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "profile/WeaponPartSlot.h"

namespace GameUI {

void ShowWeaponParts(BaseWeaponViewController& view, const WeaponPartSlot& parts) {
  for (int place = 1; place <= WeaponPartSlot::SlotsCount; ++place) {
    const auto type = static_cast<WeaponPart::Type>(place);
    const WeaponViewSlot* slot = view.Slot(type);
    if (const WeaponPartSlot::PartRef part = parts[type]; !part) {
      view.Dettach(type);
    } else if (slot == nullptr || slot->AttachedPartSystemName() != part->SystemName()) {
      view.Attach(part->SystemName(), type, "WeaponCamera");
    }
  }
}

}  // namespace GameUI
