#pragma once

#include "data/catalogue/ItemTypes.h"
#include "profile/BaseSlot.h"
#include "profile/ChangeSender.h"

class Medal;

// The two medals of a profile. An empty place shows its default medal.
class MedalSlot : public BaseSlot<Medal> {
 public:
  using Slot = MedalSlotNumber;

  // In place of what it held.
  void Init(int mID1, int mID2);
  ItemRef operator[](Slot slot) const;
  // A default medal counts while its place is empty.
  bool IsSetToAnySlot(const Medal& medal) const;
  int GetSlotID(int slot) const override;

 protected:
  const char* ClassName() const override { return "MedalSlot"; }
};

// Those of the player.
class LocalMedalSlot : public MedalSlot {
 public:
  LocalMedalSlot();

  // Medals that the player doesn't own and default ones empty their place. Tells the servers; false when nothing
  // changed.
  bool SetMedals(const ItemRef& m1, const ItemRef& m2);

 protected:
  const char* ClassName() const override { return "LocalMedalSlot"; }

 private:
  ChangeSender _sender;
};
