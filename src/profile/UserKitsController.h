#pragma once

#include <map>
#include <memory>

#include "engine/core/Event.h"
#include "profile/KitSlots.h"
#include "profile/PlayerView.h"

// One loadout of the player.
class UserKit {
  using Json = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits;

 public:
  // One that isn't bought: nothing can be in it.
  explicit UserKit(int slot) : _slot(slot), _isEmpty(true) {}
  UserKit(int slot, const Json::JSON_Weapon& weapons, const Json::JSON_Wear& wears, const Json::JSON_Grenade& grenades,
          const Json::JSON_Booster& boosters, const Json::JSON_KillStreak& killStreaks)
      : _slot(slot),
        _isEmpty(false),
        _weapons(weapons),
        _view(wears),
        _grenades(grenades),
        _boosters(boosters),
        _killStreaks(killStreaks) {}

  int Slot() const { return _slot; }
  bool IsEmpty() const { return _isEmpty; }
  ::WeaponSlot& WeaponSlot() { return _weapons; }
  PlayerView& View() { return _view; }
  ::GrenadeSlot& GrenadeSlot() { return _grenades; }
  ::BoosterSlot& BoosterSlot() { return _boosters; }
  ::KillStreakSlot& KillStreakSlot() { return _killStreaks; }

 private:
  int _slot;
  bool _isEmpty;
  ::WeaponSlot _weapons;
  PlayerView _view;
  ::GrenadeSlot _grenades;
  ::BoosterSlot _boosters;
  ::KillStreakSlot _killStreaks;
};

// The player's kits by their numbers, from 1, and the one in use.
class UserKitsController {
 public:
  static constexpr int DEFAULT_KIT_SLOT_ID = 1;
  using KitRef = std::shared_ptr<UserKit>;

  engine::Event<> OnSelectedUserKitChangedEvent;

  int KitsCount() const { return static_cast<int>(_kits.size()); }
  // None for an unknown number, which is logged.
  KitRef operator[](int slot) const;
  KitRef DefaultKit() const { return (*this)[DEFAULT_KIT_SLOT_ID]; }
  KitRef SelectedKit() const { return (*this)[_selected]; }
  void SetKit(int slot, KitRef kit) { _kits[slot] = std::move(kit); }
  // An unknown number is reported, and selects the default kit.
  void SelectKit(int slot);

 private:
  std::map<int, KitRef> _kits;
  int _selected = DEFAULT_KIT_SLOT_ID;
};
