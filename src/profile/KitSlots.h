/*
 * Defines the weapon, grenade, booster and killstreak places of a kit, each filled from the ids in
 * the server's record. Without a record the default one is used. Storage and lookup come from
 * BaseSlot; the classes add the number of places and their own test for whether an item is set.
 */
#pragma once

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/json/UserInfo.h"
#include "profile/BaseSlot.h"

// What a kit holds besides wears.

class WeaponSlot : public BaseSlot<Weapon> {
 public:
  // Names the first three of the seven places; the values match the place numbers, so Main is 1.
  enum class SlotType { None, Main, Sidearm, Third };
  explicit WeaponSlot(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Weapon& json = {})
      : BaseSlot("Weapon", {json.s1, json.s2, json.s3, json.s4, json.s5, json.s6, json.s7}) {}

  // In any place.
  bool IsSet(const Weapon& weapon) const;
  bool AreAllWeaponEquipped() const;
};

class GrenadeSlot : public BaseSlot<Grenade> {
 public:
  using Slot = GrenadeSlotNumber;
  explicit GrenadeSlot(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Grenade& json = {})
      : BaseSlot("Grenade", {json.s1, json.s2, json.s3}) {}

  // A grenade knows its own place, so one lookup is enough.
  bool IsSet(const Grenade& grenade) const { return StoredID(static_cast<int>(grenade.Slot())) == grenade.ItemID(); }
};

class BoosterSlot : public BaseSlot<Booster> {
 public:
  enum class Slot { None, First, Last };
  explicit BoosterSlot(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_Booster& json = {})
      : BaseSlot("Booster", {json.s1, json.s2}) {}

  // Looks just at the booster's own place, as with grenades.
  bool IsSet(const Booster& booster) const { return StoredID(booster.Slot()) == booster.ItemID(); }
};

class KillStreakSlot : public BaseSlot<KillStreak> {
 public:
  // The values are place numbers: First is 1, Last is 3.
  enum class Slot { None, First, Second, Last };
  explicit KillStreakSlot(const GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_UserKits::JSON_KillStreak& json = {})
      : BaseSlot("KillStreak", {json.s1, json.s2, json.s3}) {}

  // The first place that holds this very killstreak.
  Slot IsSet(const KillStreak& killStreak) const;
};
