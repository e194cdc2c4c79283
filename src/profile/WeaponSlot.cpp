/*
 * Changes the weapons of a kit, sends the whole set after a change, and remembers in the settings
 * which weapon a rented one replaced. The base class does the checked change of one place; the
 * local one adds sending, events and that memory. A single Set runs through SetSlot, the sender,
 * SavePrevWpn and then OnSet. Unset can turn into a Set when the remembered weapon can be put
 * back.
 */
#include "profile/WeaponSlot.h"

#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/WebUrls.h"

using engine::Log;
using engine::Settings;

namespace {
// All players share what it remembers. The first kit's key is the one that older settings have.
std::string PrevWpnPrefsKey(int kit, int wpnSlot) {
  // Place 2 of kit 1 gives PREV_WPN_ID_PREFS_KEY_2, and of kit 3 PREV_WPN_ID_PREFS_KEY_2_KIT_3.
  // Another form would lose what is already saved.
  return Format("PREV_WPN_ID_PREFS_KEY_{0}", wpnSlot) + (kit == 1 ? "" : Format("_KIT_{0}", kit));
}
}  // namespace

bool WeaponSlot::AreAllWeaponEquipped() const {
  return GetSlotItemModel(1) != nullptr && GetSlotItemModel(2) != nullptr && GetSlotItemModel(3) != nullptr;
}

bool WeaponSlot::IsSet(const Weapon& weapon) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    const ItemRef held = GetSlotItemModel(slot);
    if (held != nullptr && held->ItemID() == weapon.ItemID()) {
      return true;
    }
  }
  return false;
}

bool WeaponSlot::SetSlot(const ItemRef& weapon, ItemRef& prevWpn, bool& haveBeenChanged) {
  if (weapon == nullptr) {
    Log::Error("[WeaponSlot.SetSlot(...)] Weapon cannot be null.");
    return false;
  }
  // Must be read before Set below, which replaces it.
  const ItemRef held = GetSlotItemModel(weapon->Slot());
  const bool isBought = weapon->IsBuyed();
  // Only filled because Set asks for it; the change is judged further down from the weapon held
  // before.
  bool isOtherID = false;
  if (!Set(weapon->Slot(), isBought ? weapon : nullptr, isOtherID)) {
    return false;
  }
  if (!isBought) {
    Log::Error(
        Format("[WeaponSlot.SetSlot(...)] Error! You cant equip not buyed weapon! The slot will be reseted! "
               "WeaponID={0}",
               weapon->ItemID()));
  }
  prevWpn = held;
  // A weapon that was known by its id only is news.
  haveBeenChanged = held == nullptr || held->ItemID() != weapon->ItemID();
  return true;
}

bool WeaponSlot::ResetSlot(const ItemRef& weapon, bool& haveBeenChanged) {
  if (weapon == nullptr) {
    Log::Error("[WeaponSlot.ResetSlot(...)] Weapon cannot be null.");
    return false;
  }
  // The given weapon only names the place: whichever weapon is there is taken off.
  return Set(weapon->Slot(), nullptr, haveBeenChanged);
}

LocalWeaponSlot::LocalWeaponSlot(int userKitSlot, const IDs& itemIDs)
    : WeaponSlot(itemIDs),
      _userKitSlot(userKitSlot),
      _sender(
          [this] {
            std::string url = WebUrls::USER_KIT_CHANGE_WPN_URL() + Format("&sid={0}", _userKitSlot);
            // Goes over all seven places, whatever SlotsCount() is, so the address has s1 to s7
            // each time.
            for (int slot = 1; slot <= MAX_SLOT_COUNT; ++slot) {
              url += Format("&s{0}={1}", slot, GetSlotID(slot));
            }
            return url;
          },
          &GMNetworkManager::SetWeapon) {
  FollowInventory();
}

void LocalWeaponSlot::Set(const ItemRef& newWpn, bool sendChanges) {
  if (newWpn == nullptr) {
    return Log::Error("[LocalWeaponSlot] Set sender is not valid: ");
  }
  ItemRef previous;
  bool haveBeenChanged = false;
  // Setting the weapon that is already there ends here: nothing is sent, remembered or told.
  if (!SetSlot(newWpn, previous, haveBeenChanged) || !haveBeenChanged) {
    return;
  }
  // Without sending, the place, the memory and the event still change. As the address holds the
  // whole set, one later send carries all the changes made before it.
  if (sendChanges) {
    _sender.Send();
  }
  // Done before the event, so that its handlers find the memory up to date.
  SavePrevWpn(previous, *newWpn);
  OnSet(newWpn, previous, true);
}

void LocalWeaponSlot::Set(const List& weapons) {
  bool isAnySet = false;
  bool isAnyChanged = false;
  for (const ItemRef& weapon : weapons) {
    ItemRef previous;
    bool haveBeenChanged = false;
    isAnySet |= SetSlot(weapon, previous, haveBeenChanged);
    isAnyChanged |= haveBeenChanged;
  }
  // One accepted weapon is enough to send, even if nothing changed; the event tells the
  // difference. None in the list is logged and passed over.
  if (isAnySet) {
    _sender.Send();
    OnSlotFullySet(weapons, isAnyChanged);
  }
}

void LocalWeaponSlot::Unset(const ItemRef& weapon, bool tryToEquipPrev) {
  if (weapon == nullptr) {
    return Log::Error(Format("[LocalWeaponSlot.Unset(...)] weapon is null. tryToEquipPrev={0}", tryToEquipPrev));
  }
  // While the rent still runs, the place is simply emptied. When the earlier weapon was put back,
  // Set has already sent it and raised OnSet, so OnUnset must not follow.
  if (tryToEquipPrev && !weapon->IsRentActive() && TryToEquipPrevWpn(weapon->Slot())) {
    return;
  }
  bool haveBeenChanged = false;
  if (ResetSlot(weapon, haveBeenChanged) && haveBeenChanged) {
    _sender.Send();
    OnUnset(weapon, true);
  }
}

void LocalWeaponSlot::Unset(const List& weapons) {
  bool isAnyReset = false;
  bool isAnyChanged = false;
  for (const ItemRef& weapon : weapons) {
    bool haveBeenChanged = false;
    isAnyReset |= ResetSlot(weapon, haveBeenChanged);
    isAnyChanged |= haveBeenChanged;
  }
  if (isAnyReset) {
    _sender.Send();
    OnSlotFullyUnset(weapons, isAnyChanged);
  }
}

// ---- the weapon that a rented one replaced

void LocalWeaponSlot::SavePrevWpn(const ItemRef& previous, const Weapon& weapon) const {
  if (previous == nullptr) {
    return;
  }
  // A weapon that isn't rented ends the memory, and a rented one over another rented one leaves it
  // alone. Own weapon 10, then rented 20, then rented 30: 10 stays remembered. Nothing changes
  // either when the place was empty.
  if (!weapon.IsRentActive()) {
    Settings::Delete(PrevWpnPrefsKey(_userKitSlot, weapon.Slot()));
  } else if (!previous->IsRentActive()) {
    Settings::SetInt(PrevWpnPrefsKey(_userKitSlot, previous->Slot()), previous->ItemID());
  }
}

int LocalWeaponSlot::GetPrevWpnID(int wpnSlot) const {
  return Settings::GetInt(PrevWpnPrefsKey(_userKitSlot, wpnSlot), -1);
}

void LocalWeaponSlot::CopyPrevWpnIDs(const LocalWeaponSlot& from) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    // -1 is copied too: it reads like a missing entry and overwrites what an earlier use of this
    // kit's number may have left.
    Settings::SetInt(PrevWpnPrefsKey(_userKitSlot, slot), from.GetPrevWpnID(slot));
  }
}

bool LocalWeaponSlot::TryToEquipPrevWpn(int wpnSlot) {
  const int previousID = GetPrevWpnID(wpnSlot);
  if (previousID == -1) {
    return false;
  }
  const ItemRef held = GetSlotItemModel(wpnSlot);
  // A weapon whose rent still runs keeps its place, and one that is already back needs no change.
  if (held != nullptr && (held->IsRentActive() || held->ItemID() == previousID)) {
    return false;
  }
  const ItemRef replaced = ShopManager::Find(ShopManager::Instance().Weapons(), previousID);
  if (replaced == nullptr) {
    return false;
  }
  // He may have upgraded it meanwhile.
  const auto previous = std::dynamic_pointer_cast<Weapon>(ShopUpgradesManager::PresentOf(replaced));
  if (!previous->IsBuyed()) {
    return false;
  }
  // Takes the usual way, so it is sent and told by OnSet. If the place held a weapon and the
  // returning one isn't rented, SavePrevWpn then deletes the entry.
  Set(previous, true);
  return true;
}

void LocalWeaponSlot::CleanPrefsData() {
  // The keys are built from numbers alone, so the object of one kit can clean up for all of them.
  // A kit with a higher number than this would keep its entries.
  constexpr int MOST_KITS = 4;
  for (int kit = 1; kit <= MOST_KITS; ++kit) {
    for (int slot = 1; slot <= SlotsCount(); ++slot) {
      Settings::Delete(PrevWpnPrefsKey(kit, slot));
    }
  }
}
