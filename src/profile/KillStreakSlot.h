#pragma once

#include <array>

#include "engine/core/Event.h"
#include "engine/reflect/Enum.h"
#include "profile/BaseSlot.h"
#include "profile/ChangeSender.h"

class KillStreak;

// The killstreaks of a kit. Each goes to any place, but only to one.
class KillStreakSlot : public BaseSlot<KillStreak> {
 public:
  NAMED_ENUM_IN_CLASS(Slot, None = 0, First = 1, Second = 2, Last = 3)
  using IDs = std::array<int, 3>;

  // The place that holds this very killstreak, or None.
  Slot IsSet(const KillStreak& killstreak) const;
  // By id.
  bool IsSet(const KillStreak& killstreak, Slot slot) const;
  bool IsSet(Slot slot) const;

 protected:
  explicit KillStreakSlot(const IDs& itemIDs) { InitSlotsDict({itemIDs.begin(), itemIDs.end()}); }
  // False for none, for one that the kit holds already and for a place that doesn't exist.
  bool SetSlot(const ItemRef& killstreak, Slot slot, ItemRef& previous, bool& haveBeenChanged);
  bool ResetSlot(const ItemRef& killstreak, Slot slot, bool& haveBeenChanged);
};

// Those of a kit of the player: each change goes to the servers at once, but for the last place, which they don't know.
class LocalKillStreakSlot : public KillStreakSlot {
 public:
  // What a place got, and what it held before.
  struct Change {
    ItemRef New;
    ItemRef Previous;
    KillStreakSlot::Slot Slot = KillStreakSlot::Slot::None;
  };
  // With whether it changed anything.
  engine::Event<const Change&, bool> OnSet;
  engine::Event<const Change&, const Change&, bool> OnSetGroup;
  engine::Event<const ItemRef&, Slot, bool> OnUnset;

  LocalKillStreakSlot(int userKitSlot, const IDs& itemIDs);
  // The kit's number.
  int UserKitSlot() const { return _userKitSlot; }

  // A kit holds one killstreak of each type. False when another place has one, which it tells.
  bool ValidateKillstreakEquipping(const ItemRef& killstreak, Slot slot, ItemRef& conflictedKillstreak,
                                   Slot& conflictedKillstreakSlot) const;
  void Set(const ItemRef& killstreak, Slot slot);
  // Both at once, whatever their types.
  void Set(const ItemRef& ks_1, Slot slot_1, const ItemRef& ks_2, Slot slot_2);
  void Unset(const ItemRef& killstreak, Slot slot);

 protected:
  const char* ClassName() const override { return "LocalKillStreakSlot"; }

 private:
  int _userKitSlot;
  ChangeSender _sender;
};
