#pragma once

#include "data/catalogue/Cards.h"
#include "profile/BaseSlot.h"

// The two medals of a profile. A place without one shows the default medal.
class MedalSlot : public BaseSlot<Medal> {
 public:
  using Slot = MedalSlotNumber;
  explicit MedalSlot(int first = 0, int second = 0) : BaseSlot("Medal", {first, second}) {}

  ItemRef operator[](Slot slot) const;
  bool IsSetToAnySlot(const Medal& medal) const;
};
