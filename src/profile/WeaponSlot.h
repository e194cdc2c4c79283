#pragma once

#include <array>

#include "engine/core/Event.h"
#include "profile/BaseSlot.h"
#include "profile/ChangeSender.h"

class Weapon;

// The weapons of a kit. The catalogue says which place a weapon goes to.
class WeaponSlot : public BaseSlot<Weapon> {
 public:
  enum class SlotType { None, Main, Sidearm, Third };
  static constexpr int MAX_SLOT_COUNT = 7;
  using IDs = std::array<int, MAX_SLOT_COUNT>;

  // The first three places.
  bool AreAllWeaponEquipped() const;
  bool IsSet(const Weapon& weapon) const;

 protected:
  explicit WeaponSlot(const IDs& itemIDs) { InitSlotsDict({itemIDs.begin(), itemIDs.end()}); }
  // A weapon that the player doesn't own empties its place. False, and nothing else told, for none and for a weapon
  // without a place.
  bool SetSlot(const ItemRef& weapon, ItemRef& prevWpn, bool& haveBeenChanged);
  bool ResetSlot(const ItemRef& weapon, bool& haveBeenChanged);
};

// Those of a kit of the player: each change goes to the servers at once, as the whole set.
class LocalWeaponSlot : public WeaponSlot {
 public:
  // The new weapon, the one before or none, and whether that changed anything.
  engine::Event<const ItemRef&, const ItemRef&, bool> OnSet;
  engine::Event<const ItemRef&, bool> OnUnset;
  // After the changes by list; whether anything changed.
  engine::Event<const List&, bool> OnSlotFullySet;
  engine::Event<const List&, bool> OnSlotFullyUnset;

  LocalWeaponSlot(int userKitSlot, const IDs& itemIDs);
  // The kit's number.
  int UserKitSlot() const { return _userKitSlot; }

  // Who changes several places sends only with the last one.
  void Set(const ItemRef& newWpn, bool sendChanges);
  void Set(const List& weapons);
  // Puts back the weapon that a rented one had replaced, if the player wants that and still owns it.
  void Unset(const ItemRef& weapon, bool tryToEquipPrev);
  void Unset(const List& weapons);

  // The weapon that a rented one replaced at this place. False when it can't be put back.
  bool TryToEquipPrevWpn(int wpnSlot);
  // -1 for none.
  int GetPrevWpnID(int wpnSlot) const;
  // For a new kit, which holds what another does: its rented weapons replaced the same ones.
  void CopyPrevWpnIDs(const LocalWeaponSlot& from) const;
  // Forgets them for all places of all kits.
  void CleanPrefsData();

 protected:
  const char* ClassName() const override { return "LocalWeaponSlot"; }

 private:
  void SavePrevWpn(const ItemRef& previous, const Weapon& weapon) const;

  int _userKitSlot;
  ChangeSender _sender;
};
