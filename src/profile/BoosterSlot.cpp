#include "profile/BoosterSlot.h"

#include "data/catalogue/Supplies.h"

bool BoosterSlot::IsSet(const Booster& booster) const {
  const SlotData* place = Find(booster.Slot());
  return place != nullptr && place->ItemID == booster.ItemID();
}
bool BoosterSlot::IsSet(int slot) const {
  const ItemRef held = GetSlotItemModel(slot);
  return held != nullptr && IsSet(*held);
}
