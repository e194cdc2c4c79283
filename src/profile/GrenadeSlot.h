#pragma once

#include <array>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"
#include "profile/BaseSlot.h"
#include "profile/ChangeSender.h"

class Grenade;

// The grenades of a kit.
class GrenadeSlot : public SuppliesSlot<Grenade> {
 public:
  using Slot = GrenadeSlotNumber;
  using IDs = std::array<int, 3>;

  ItemRef GetEquippedGrenade(int slot) const { return GetSlotItemModel(slot); }

 protected:
  explicit GrenadeSlot(const IDs& itemIDs) { InitSlotsDict({itemIDs.begin(), itemIDs.end()}); }
};

// Those of a kit of the player: each change goes to the servers at once, as the whole set.
class LocalGrenadeSlot : public GrenadeSlot {
 public:
  // The new grenade, the one before or none, and whether that changed anything.
  engine::Event<const ItemRef&, const ItemRef&, bool> OnSet;
  engine::Event<const ItemRef&, bool> OnUnset;

  LocalGrenadeSlot(int userKitSlot, const IDs& itemIDs);
  // The kit's number.
  int UserKitSlot() const { return _userKitSlot; }

  // Who changes several places sends only with the last one.
  void Set(const ItemRef& grenade, bool sendChanges);
  void Unset(const ItemRef& grenade);
  void Unset(int slot);
  // In the selected kit, whichever this belongs to: others of the same place for grenades that are used up.
  static void EquipNotEmptyGrenades();

 protected:
  const char* ClassName() const override { return "LocalGrenadeSlot"; }
  // Also moves the grenades that stand at a wrong place.
  void SyncWithInventory(const List& items) override;

 private:
  void TryFixGrenadesInInvalidSlots();

  int _userKitSlot;
  ChangeSender _sender;
};
