/*
 * Holds the fixed values of the training weapons and looks up the rest in the shop by item id. The
 * lookup runs on each call and nothing is cached, so the shop must be loaded by the time a getter
 * is used. A missing item throws instead of giving a default. The killstreak variant replaces the
 * weapon lookups with answers of its own that hold for a rocket launcher only.
 */
#include "tutorial/battle/TutorialKit.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"

namespace Tutorial::Battle {

// clang-format off
//                                                                id  shot     reload show hide  ammunition  ranges
const TutorialWeapon TutorialFirstLookWeaponsConfig::FirstWeapon({ 33,  78, 0, 2760,  500, 50,   30, 32767,  7, 31, 0});
const TutorialWeapon TutorialFirstLookWeaponsConfig::SecondWeapon({26, 220, 0, 1800,  500, 50,   12, 32767,  9, 25, 0});
const TutorialWeapon TutorialFirstLookWeaponsConfig::ThirdWeapon({117, 650, 0,    0,  500,  1,    0,     0,  3,  4, 0});
// clang-format on

namespace {

template <class Item>
const Item& Find(const std::vector<std::shared_ptr<Item>>& items, int id, const char* asker, const char* question) {
  // Goes through the list from the start and takes the first match. The id is read through each
  // pointer, so the list may not hold null. The result is a reference to the shop's own item, not
  // a copy.
  const auto found = std::ranges::find(items, id, &Item::ItemID);
  if (found == items.end()) {
    throw engine::KeyMissing(
        Format("[{0}.{1}_get] Can't find weapon or killstreak in shop! ItemID={2}", asker, question, id));
  }
  return **found;
}

const Weapon& ShopWeapon(int id, const char* question) {
  return Find(ShopManager::Instance().Weapons(), id, "TutorialWeapon", question);
}

}  // namespace

::WeaponType TutorialWeapon::WeaponType() const {
  return ShopWeapon(WpnID, "WeaponType").WeaponType();
}

std::uint8_t TutorialWeapon::Slot() const {
  // The shop counts slots from 1, the battle kit from 0: slot 1 becomes 0 and slot 3 becomes 2. A
  // shop slot of 0 would turn into 255.
  return static_cast<std::uint8_t>(ShopWeapon(WpnID, "WeaponSlot").Slot() - 1);
}

std::string TutorialWeapon::SystemName() const {
  return ShopWeapon(WpnID, "SystemName").SystemName();
}

const Grenade& TutorialGrenade::ShopGrenade() const {
  return Find(ShopManager::Instance().Grenades(), GrenadeID, "TutorialGrenade", "ShopGrenade");
}

// ---- killstreaks

TutorialKillstreakWeapon::TutorialKillstreakWeapon(int killstreakID, std::uint8_t slotIndex,
                                                   const TutorialWeaponValues& values)
    : TutorialWeapon(values), _killstreakID(killstreakID), _slotIndex(slotIndex) {
  // Overwrites the id that came with the values. A killstreak is found by its own id, so the base
  // class's lookups by WpnID don't apply to it.
  WpnID = 0;
}

const KillStreak& TutorialKillstreakWeapon::ShopKillstreak(const char* question) const {
  return Find(ShopManager::Instance().KillStreaks(), _killstreakID, "TutorialKillstreakWeapon", question);
}

void TutorialKillstreakWeapon::ExpectLauncher(const char* question) const {
  // Two failures are possible: an id the shop doesn't have throws in the lookup, and any other
  // type of killstreak throws here. The question only names the getter in the message.
  if (const KillStreakType type = ShopKillstreak(question).KType(); type != KillStreakType::RocketLauncher) {
    throw engine::InvalidOperation(
        Format("[TutorialKillstreakWeapon.{0}_get] Unsupported killstreak type '{1}'", question, type));
  }
}

::WeaponType TutorialKillstreakWeapon::WeaponType() const {
  // The check comes first because the answer is a constant, true for a launcher alone. Slot and
  // SystemName follow the same pattern.
  ExpectLauncher("WeaponType");
  return ::WeaponType::ROCKET_LAUNCHER;
}

std::uint8_t TutorialKillstreakWeapon::Slot() const {
  ExpectLauncher("WeaponSlot");
  return 0;
}

std::string TutorialKillstreakWeapon::SystemName() const {
  ExpectLauncher("SystemName");
  return "RL_Panzerschreck";
}

KillStreakType TutorialKillstreakWeapon::KsType() const {
  // This getter and the two below read the shop directly, so they work for any type of killstreak.
  return ShopKillstreak("KsType").KType();
}

int TutorialKillstreakWeapon::Cooldown() const {
  return ShopKillstreak("Cooldown").Cooldown();
}

int TutorialKillstreakWeapon::Cost() const {
  return ShopKillstreak("Cost").CostExecution();
}

}  // namespace Tutorial::Battle
