#include "profile/MedalSlot.h"

MedalSlot::ItemRef MedalSlot::operator[](Slot slot) const {
  const ItemRef chosen = BaseSlot::operator[](static_cast<int>(slot));
  return chosen != nullptr ? chosen
                           : MedalsList::Instance().GetDefaultMedal(slot == Slot::First ? Slot::First : Slot::Second);
}

bool MedalSlot::IsSetToAnySlot(const Medal& medal) const {
  for (const Slot slot : {Slot::First, Slot::Second}) {
    const ItemRef shown = (*this)[slot];
    if (shown != nullptr && shown->ItemID() == medal.ItemID()) {
      return true;
    }
  }
  return false;
}
