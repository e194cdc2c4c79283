/*
 * Puts killstreaks into the numbered places of a kit and passes the local player's changes on. The
 * base part finds, fills and empties places, and reports through haveBeenChanged whether anything
 * became different. The local part first checks for nulls and, when a single one is set, for types
 * that clash; then it stores the change, sends it and raises its event, in that order. A call that
 * changes nothing sends nothing and raises nothing.
 */
#include "profile/KillStreakSlot.h"

#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

using engine::Log;

KillStreakSlot::Slot KillStreakSlot::IsSet(const KillStreak& killstreak) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    // Compares objects, not ids; the overload that takes a slot compares the stored id instead,
    // which needs no item to be found.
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
  // An id of 0 marks an empty place.
  return place != nullptr && place->ItemID != 0;
}

bool KillStreakSlot::SetSlot(const ItemRef& killstreak, Slot slot, ItemRef& previous, bool& haveBeenChanged) {
  if (killstreak == nullptr) {
    Log::Error("[KillStreakSlot.SetSlot(...)] KillStreak cannot be null.");
    return false;
  }
  // One that the kit holds anywhere is refused, even for its own place. Moving it from place 1 to
  // place 2 takes an Unset first.
  if (IsSet(*killstreak) != Slot::None) {
    return false;
  }
  // Read before Set overwrites the place.
  previous = GetSlotItemModel(static_cast<int>(slot));
  return Set(static_cast<int>(slot), killstreak, haveBeenChanged);
}

bool KillStreakSlot::ResetSlot(const ItemRef& killstreak, Slot slot, bool& haveBeenChanged) {
  if (killstreak == nullptr) {
    Log::Error("[KillStreakSlot.ResetSlot(...)] KillStreak cannot be null.");
    return false;
  }
  // The slot alone says which place is emptied; the killstreak is just checked for null.
  return Set(static_cast<int>(slot), nullptr, haveBeenChanged);
}

LocalKillStreakSlot::LocalKillStreakSlot(int userKitSlot, const IDs& itemIDs)
    : KillStreakSlot(itemIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            // The ids are read when the address is built, so a change has to be stored before it
            // is sent.
            return WebUrls::USER_KIT_CHANGE_KILLSTREAK_URL() +
                   Format("&sid={0}&s1={1}&s2={2}", _userKitSlot, GetSlotID(1), GetSlotID(2));
          },
          &GMNetworkManager::SetKillstrike) {
  FollowInventory();
}

bool LocalKillStreakSlot::ValidateKillstreakEquipping(const ItemRef& killstreak, Slot slot,
                                                      ItemRef& conflictedKillstreak,
                                                      Slot& conflictedKillstreakSlot) const {
  for (int other = 1; other <= SlotsCount(); ++other) {
    const ItemRef held = GetSlotItemModel(other);
    // The target place is skipped, so a killstreak may replace one of its own type. With that type
    // in place 1, setting another to place 1 passes, while place 2 gives false and names place 1.
    if (other != static_cast<int>(slot) && held != nullptr && held->KType() == killstreak->KType()) {
      conflictedKillstreak = held;
      conflictedKillstreakSlot = static_cast<Slot>(other);
      return false;
    }
  }
  return true;
}

void LocalKillStreakSlot::Set(const ItemRef& killstreak, Slot slot) {
  if (killstreak == nullptr) {
    return Log::Error("[LocalKillStreakSlot] Set kill streak is null");
  }
  ItemRef conflicted;
  Slot conflictedSlot = Slot::None;
  if (!ValidateKillstreakEquipping(killstreak, slot, conflicted, conflictedSlot)) {
    return Log::Error(
        Format("[LocalKillStreakSlot.Set] You already have {0} ({1}) in slot {2}({3}). You can`t use killstreaks with "
               "the same types in the same user kit! Killstreak tried to equip {4} ({5})",
               conflicted->KType(), conflicted->SystemName(), conflictedSlot, static_cast<int>(conflictedSlot),
               killstreak->KType(), killstreak->SystemName()));
  }
  Change change{killstreak, nullptr, slot};
  bool haveBeenChanged = false;
  if (SetSlot(killstreak, slot, change.Previous, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnSet(change, true);
  }
}

void LocalKillStreakSlot::Set(const ItemRef& ks_1, Slot slot_1, const ItemRef& ks_2, Slot slot_2) {
  // A null is logged without returning. SetSlot refuses it below, and the other killstreak can
  // still be set.
  if (ks_1 == nullptr) {
    Log::Error("[LocalKillStreakSlot] ks_1 is null");
  }
  if (ks_2 == nullptr) {
    Log::Error("[LocalKillStreakSlot] ks_2 is null");
  }
  Change first{ks_1, nullptr, slot_1};
  Change second{ks_2, nullptr, slot_2};
  bool isFirstChanged = false;
  bool isSecondChanged = false;
  // One after the other: the second is checked against a kit that already holds the first, so the
  // same killstreak given twice lands in slot_1 alone.
  SetSlot(ks_1, slot_1, first.Previous, isFirstChanged);
  SetSlot(ks_2, slot_2, second.Previous, isSecondChanged);
  // One change is enough, and a single request and event cover both places.
  if (isFirstChanged || isSecondChanged) {
    _sender.Send();
    OnSetGroup(first, second, true);
  }
}

void LocalKillStreakSlot::Unset(const ItemRef& killstreak, Slot slot) {
  if (killstreak == nullptr) {
    return Log::Error("[LocalKillStreakSlot] Unset kill streak is null");
  }
  bool haveBeenChanged = false;
  if (ResetSlot(killstreak, slot, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnUnset(killstreak, slot, true);
  }
}
