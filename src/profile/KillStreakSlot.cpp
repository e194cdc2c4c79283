#include "profile/KillStreakSlot.h"

#include "data/catalogue/Supplies.h"

KillStreakSlot::Slot KillStreakSlot::IsSet(const KillStreak& killstreak) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    if (GetSlotItemModel(slot).get() == &killstreak) {
      return static_cast<Slot>(slot);
    }
  }
  return Slot::None;
}
bool KillStreakSlot::IsSet(const KillStreak& killstreak, Slot slot) const {
  const SlotData* place = Find(static_cast<int>(slot));
  return place != nullptr && place->ItemID == killstreak.ItemID();
}
bool KillStreakSlot::IsSet(Slot slot) const {
  const SlotData* place = Find(static_cast<int>(slot));
  return place != nullptr && place->ItemID != 0;
}
