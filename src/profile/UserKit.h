#pragma once

#include <memory>
#include <string>

#include "profile/BoosterSlot.h"
#include "profile/GrenadeSlot.h"
#include "profile/KillStreakSlot.h"
#include "profile/PlayerView.h"
#include "profile/WeaponSlot.h"

// What the player takes into a battle. There is a fixed number of kits; the player buys one after the other.
class UserKit {
 public:
  // The player has got something into one of his kits or out of it, maybe by an answer that came late. Also raised for
  // kits that nobody has seen yet.
  inline static engine::Event<> OnChanged;

  // By id and place; 0 = empty.
  struct Items {
    ::WeaponSlot::IDs Weapons{};
    PlayerView::IDs Wears{};
    ::GrenadeSlot::IDs Grenades{};
    ::BoosterSlot::IDs Boosters{};
    ::KillStreakSlot::IDs KillStreaks{};
  };

  // One that isn't bought.
  explicit UserKit(int slot) : _slot(slot) {}
  UserKit(int slot, const Items& items);

  // As the server knows it; nothing is sent.
  void Load(const Items& items);

  // Its number, from 1.
  int Slot() const { return _slot; }
  // It isn't bought.
  bool IsEmpty() const { return _equipment == nullptr; }

  // ---- these throw NullReference for an empty kit
  LocalWeaponSlot& WeaponSlot() const { return Get().Weapons; }
  LocalPlayerView& View() const { return Get().View; }
  LocalGrenadeSlot& GrenadeSlot() const { return Get().Grenades; }
  LocalBoosterSlot& BoosterSlot() const { return Get().Boosters; }
  LocalKillStreakSlot& KillStreakSlot() const { return Get().KillStreaks; }

  std::string ToText() const;

 private:
  struct Equipment : engine::EventTarget {
    Equipment(int slot, const Items& items);
    LocalWeaponSlot Weapons;
    LocalPlayerView View;
    LocalGrenadeSlot Grenades;
    LocalBoosterSlot Boosters;
    LocalKillStreakSlot KillStreaks;
  };
  Equipment& Get() const;

  int _slot;
  std::unique_ptr<Equipment> _equipment;
};
