#pragma once

#include <array>

#include "engine/core/Event.h"
#include "profile/BaseSlot.h"
#include "profile/ChangeSender.h"

class Booster;

// The boosters of a kit.
class BoosterSlot : public SuppliesSlot<Booster> {
 public:
  enum class Slot { None, First, Last };
  using IDs = std::array<int, 2>;

 protected:
  explicit BoosterSlot(const IDs& itemIDs) { InitSlotsDict({itemIDs.begin(), itemIDs.end()}); }
};

// Those of a kit of the player: each change goes to the servers at once, as the whole set.
class LocalBoosterSlot : public BoosterSlot {
 public:
  // The new booster, the one before or none, and whether that changed anything.
  engine::Event<const ItemRef&, const ItemRef&, bool> OnSet;
  engine::Event<const ItemRef&, bool> OnUnset;

  LocalBoosterSlot(int userKitSlot, const IDs& itemIDs);
  // The kit's number.
  int UserKitSlot() const { return _userKitSlot; }

  void Set(const ItemRef& booster);
  void Unset(const ItemRef& booster);

 protected:
  const char* ClassName() const override { return "LocalBoosterSlot"; }

 private:
  int _userKitSlot;
  ChangeSender _sender;
};
