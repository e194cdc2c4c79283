#include "profile/GrenadeSlot.h"

#include "data/catalogue/Supplies.h"

bool GrenadeSlot::IsSet(const Grenade& grenade) const {
  const SlotData* place = Find(static_cast<int>(grenade.Slot()));
  return place != nullptr && place->ItemID == grenade.ItemID();
}
bool GrenadeSlot::IsSet(int slot) const {
  const ItemRef held = GetSlotItemModel(slot);
  return held != nullptr && IsSet(*held);
}
