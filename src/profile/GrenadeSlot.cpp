/*
 * Changes the grenades of one of the player's kits, tells the servers and raises the events. Set
 * and Unset let the base class change the place and go on only if something changed. When the
 * inventory has loaded, the items are found first and then those at a wrong place are moved, with
 * one request for the whole move. The static method works on the selected kit instead of on an
 * object of its own.
 */
#include "profile/GrenadeSlot.h"

#include "data/catalogue/Supplies.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"

using engine::Log;

LocalGrenadeSlot::LocalGrenadeSlot(int userKitSlot, const IDs& itemIDs)
    : GrenadeSlot(itemIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            return WebUrls::USER_KIT_CHANGE_GRENADE_URL() +
                   Format("&sid={0}&s1={1}&s2={2}&s3={3}", _userKitSlot, GetSlotID(1), GetSlotID(2), GetSlotID(3));
          },
          &GMNetworkManager::SetGrenade) {
  // Called from a base constructor this would miss the override of SyncWithInventory, which may
  // also need the sender.
  FollowInventory();
}

void LocalGrenadeSlot::Set(const ItemRef& grenade, bool sendChanges) {
  if (grenade == nullptr) {
    return Log::Error("[LocalGrenadeSlot] Set grenade is null");
  }
  ItemRef previous;
  bool haveBeenChanged = false;
  if (!SetSlot(grenade, previous, haveBeenChanged) || !haveBeenChanged) {
    return;
  }
  // Without sending, the kit differs from what the servers know until a later Send; the event is
  // raised either way.
  if (sendChanges) {
    _sender.Send();
  }
  OnSet(grenade, previous, true);
}

void LocalGrenadeSlot::Unset(const ItemRef& grenade) {
  if (grenade == nullptr) {
    return Log::Error("[LocalGrenadeSlot] Unset grenade is null");
  }
  bool haveBeenChanged = false;
  if (ResetSlot(grenade, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnUnset(grenade, true);
  }
}

void LocalGrenadeSlot::Unset(int slot) {
  if (const ItemRef held = GetEquippedGrenade(slot)) {
    // Goes by the item from here on, so the place that is emptied is the item's own.
    Unset(held);
  } else {
    Log::Error(Format("[LocalGrenadeSlot.Unset(int)] Slot is empty. Slot={0}", slot));
  }
}

void LocalGrenadeSlot::EquipNotEmptyGrenades() {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  if (kit == nullptr) {
    return;
  }
  for (const Slot slot : {Slot::Explosive, Slot::Tactical, Slot::Last}) {
    const ItemRef held = kit->GrenadeSlot().GetEquippedGrenade(static_cast<int>(slot));
    // An empty place gets past this check as well, so it is filled like one whose grenade is used
    // up.
    if (held != nullptr && held->Count() != 0) {
      continue;
    }
    if (const ItemRef other = Inventory::Instance().GetNotEmptyGrenade(slot)) {
      // With three places changed, the first request leaves at once; changes made while it is on
      // its way share the next one.
      kit->GrenadeSlot().Set(other, true);
    }
  }
}

void LocalGrenadeSlot::SyncWithInventory(const List& items) {
  // Has to come first: the check of places below needs the items, not just their ids.
  GrenadeSlot::SyncWithInventory(items);
  try {
    TryFixGrenadesInInvalidSlots();
  } catch (const engine::Error& error) {  // the other kits have to find their items all the same
    ExceptionAnalytic::Instance().AddException(
        "[LocalGrenadeSlot.TryFixGrenadesInInvalidSlots] Msg={0}, StackTrace={1}", error.Message(), error.StackTrace());
  }
}

void LocalGrenadeSlot::TryFixGrenadesInInvalidSlots() {
  // All are taken out before the first is put back: two may stand at each other's place.
  List misplaced;
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    const ItemRef held = GetEquippedGrenade(slot);
    // A place without a found item is left alone, as there is nothing to compare.
    if (held != nullptr && static_cast<int>(held->Slot()) != slot) {
      Log::Error(Format("[LocalGrenadeSlot.TryFixGrenadesInInvalidSlots] {0} => {1}", slot, held));
      misplaced.push_back(held);
      bool haveChanges = false;
      // The qualified name reaches the base method that takes a place number, which the Set of
      // this class hides. None empties the place.
      GrenadeSlot::Set(slot, nullptr, haveChanges);
    }
  }
  if (misplaced.empty()) {
    return;
  }
  for (const ItemRef& grenade : misplaced) {
    // With the grenade of place 2 at 1 and that of place 1 at 2, both places are empty by now and
    // each grenade goes to its own.
    Set(grenade, false);
  }
  // Once for all moves, when the set is complete; sent earlier it would tell the servers of a
  // half-empty kit.
  _sender.Send();
}
