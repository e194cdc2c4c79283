/*
 * Builds the shop's catalogue from one JSON text and answers lookups in it. Init empties the
 * lists, LoadItems fills them section by section, and the upgrades manager is started last. The
 * order of the sections counts, because upgrades are handed the weapons, wears and kill streaks
 * that were read before. A missing required section throws and ends the loading, while missing
 * boosters or kill streaks are only logged. Lookups that fail log an error and give null or an
 * empty name.
 */
#include "economy/ShopManager.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Catalogue.h"
#include "economy/Chests.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"

// The catalogue and its loading. Purchases have files of their own.

using engine::InvalidOperation;
using engine::Log;
using GameLogic::JSON::JSON_ShopItems;

ShopManager::ShopManager()
    : _upgradesManager(std::make_unique<ShopUpgradesManager>()),
      _chestsManager(std::make_unique<ShopChestsManager>()) {}
// Defined here because a unique_ptr can delete only a complete type, and the headers of both
// managers are included above.
ShopManager::~ShopManager() = default;

void ShopManager::Init(std::string_view jsonData) {
  // Loading only appends to most lists, so without this a second Init would leave the old items
  // beside the new ones.
  Clean();
  LoadItems(jsonData);
  // Comes after LoadItems, which hands this manager the upgrades. If loading throws, this isn't
  // reached.
  _upgradesManager->Init();
}

void ShopManager::Clean() {
  _weapons.clear();
  _weaponParts.clear();
  _wears.clear();
  _wearsByType.clear();
  _enhancers.clear();
  _blueprints.clear();
  _chests.clear();
  _grenades.clear();
  _boosters.clear();
  _killstreaks.clear();
  _wpnSlotToTypeBindDict.clear();
  _maxItemsCharacteristics.Clean();
  _upgradesManager->Clean();
  _chestsManager->Clean();
}

// Frees only the icons. The items stay in their lists and can still be looked up.
void ShopManager::UnloadResource() {
  const auto unload = [](const auto& items) {
    for (const auto& item : items) {
      item->UnloadIcons();
    }
  };
  unload(_enhancers);
  unload(_wears);
  unload(_weapons);
  unload(_grenades);
  unload(_weaponParts);
  unload(_boosters);
  unload(_killstreaks);
}

// ---- loading

namespace {

void Require(bool isThere, const char* message) {
  if (!isThere) {
    throw InvalidOperation(message);
  }
}

// Keeps the order of the records and drops no duplicates: two records with one id become two
// items.
template <class Item, class Record>
void Append(std::vector<std::shared_ptr<Item>>& items, const std::vector<Record>& records) {
  for (const Record& record : records) {
    items.push_back(std::make_shared<Item>(record));
  }
}

}  // namespace

void ShopManager::LoadItems(std::string_view jsonData) {
  const std::optional<JSON_ShopItems> json = engine::Json::Read<JSON_ShopItems>(jsonData);
  // Has to come before json is first dereferenced, as text that can't be read gives an empty
  // optional.
  Require(json.has_value(), "[ShopManager] OnLoadItems result is null");
  // The progress values are fixed marks, not measurements. The step to 90 is reported from inside
  // LoadSupplies, between grenades and boosters.
  OnProgressChanged(10);
  Require(json->result, "[ShopManager] OnLoadItems result is false");
  OnProgressChanged(20);
  LoadWeapons(*json);
  OnProgressChanged(30);
  LoadWears(*json);
  OnProgressChanged(50);
  LoadEnhancers(*json);
  OnProgressChanged(60);
  LoadBlueprints(*json);
  OnProgressChanged(70);
  // Only the section has to be there. Unlike weapons, wears and enhancers, its list may be empty.
  Require(json->ch.has_value(), "[ShopManager] OnLoadItems Chests has empty");
  Append(_chests, json->ch->items);
  OnProgressChanged(80);
  LoadSupplies(*json);
  // Needs the lists of weapons and wears, and the kill streaks that LoadSupplies has just read, so
  // it can't move up.
  LoadUpgrades(*json);
  OnProgressChanged(100);
  LoadComplete();
}

void ShopManager::LoadWeapons(const JSON_ShopItems& json) {
  Require(json.weap.has_value(), "[ShopManager] OnLoadItems Weapon has empty");
  Require(!json.weap->items.empty(), "[ShopManager] OnLoadingWeapons items is null or empty");
  Append(_weapons, json.weap->items);
  for (Ref<Weapon> weapon : _weapons) {
    _wpnSlotToTypeBindDict.emplace(weapon->WeaponType(), weapon->Slot());
  }
  // Parts are optional. Without that section the weapons stay as they were built, and
  // InitIncludedWeaponParts isn't called.
  if (!json.part) {
    return;
  }
  Append(_weaponParts, json.part->weap);
  // The data links a part to its weapons, and this loop turns that round so that a weapon knows
  // its possible parts. The next loop is separate so that it starts only when all parts have been
  // handed out.
  for (Ref<WeaponPart> part : _weaponParts) {
    for (Ref<Weapon> weapon : part->AllowedWeapons()) {
      weapon->AddPossibleWeaponPart(part);
    }
  }
  for (Ref<Weapon> weapon : _weapons) {
    weapon->InitIncludedWeaponParts();
  }
}

void ShopManager::LoadWears(const JSON_ShopItems& json) {
  Require(json.wear.has_value(), "[ShopManager] OnLoadItems Wear has empty");
  Require(!json.wear->items.empty(), "[ShopManager] OnLoadingWears items is null or empty");
  Append(_wears, json.wear->items);
  for (const JexWearType type : WEAR_TYPES) {
    // The index creates the list even when no wear has this type. The lists point to the same
    // items as _wears, in the same order.
    List<Wear>& ofType = _wearsByType[type];
    std::ranges::copy_if(_wears, std::back_inserter(ofType),
                         [type](Ref<Wear> wear) { return wear->WearType() == type; });
  }
}

void ShopManager::LoadEnhancers(const JSON_ShopItems& json) {
  Require(json.enh.has_value(), "[ShopManager] OnLoadItems Enhancer has empty");
  Require(!json.enh->items.empty(), "[ShopManager] OnLoadingEnhancer items is null or empty");
  Append(_enhancers, json.enh->items);
}

void ShopManager::LoadBlueprints(const JSON_ShopItems& json) {
  Require(json.bp.has_value(), "[ShopManager] OnLoadItems Blueprints has empty");
  for (const GameLogic::JSON::JSON_Blueprint& record : json.bp->items) {
    const std::shared_ptr<::Blueprint> blueprint = ::Blueprint::Create(record);
    // A blueprint without its item is logged and left out, so one such record doesn't end the
    // whole loading.
    if (blueprint->ContainedItem() == nullptr) {
      Log::Error("[ShopManager] OnLoadingBlueprints. Blueprint load Failed! ContainedItem is null!");
    } else {
      // Stored by id, so a later record with the same id replaces the earlier one.
      _blueprints[blueprint->ID()] = blueprint;
    }
  }
}

void ShopManager::LoadSupplies(const JSON_ShopItems& json) {
  Require(json.gr.has_value(), "[ShopManager] OnLoadItems Grenades has empty");
  Append(_grenades, json.gr->items);
  for (Ref<Grenade> grenade : _grenades) {
    _maxItemsCharacteristics.ProcessGrenade(*grenade);
  }
  OnProgressChanged(90);
  // From here on a missing section is no reason to stop: the list stays empty and the loading goes
  // on.
  if (json.bo) {
    Append(_boosters, json.bo->items);
    for (Ref<Booster> booster : _boosters) {
      _maxItemsCharacteristics.ProcessBooster(*booster);
    }
  } else {
    Log::Error("[ShopManager] OnLoadItems Boosters is empty");
  }
  if (json.ks) {
    Append(_killstreaks, *json.ks);
  } else {
    Log::Error("[ShopManager] OnLoadItems Killstrikes is empty");
  }
}

void ShopManager::LoadUpgrades(const JSON_ShopItems& json) {
  Require(json.upg.has_value(), "[ShopManager] OnLoadItems Upgrades has empty");
  // Must run before the loop over the weapons, or their maxima would be taken without the
  // upgrades.
  _upgradesManager->LoadWeaponsUpgrades(json.upg->weap, _weapons);
  // The bars of a weapon show how far it can grow.
  for (Ref<Weapon> weapon : _weapons) {
    _maxItemsCharacteristics.ProcessWeapon(*weapon);
  }
  _upgradesManager->LoadWearsUpgrades(json.upg->wear, _wears);
  _upgradesManager->LoadKillStreakUpgrades(json.upg->ks, _killstreaks);
}

// ---- what there is

const ShopManager::List<Wear>* ShopManager::GetWearsListByType(JexWearType type) const {
  static const List<Wear> NONE;
  // Null and an empty list mean different things. A type outside WEAR_TYPES is an error and gives
  // null; a known type with no list yet, as before the first loading, gives the address of NONE,
  // which is static so that it outlives the call.
  if (std::ranges::find(WEAR_TYPES, type) == std::end(WEAR_TYPES)) {
    Log::Error(Format("List with type {0} does not exist", type));
    return nullptr;
  }
  const auto found = _wearsByType.find(type);
  return found == _wearsByType.end() ? &NONE : &found->second;
}

const std::vector<Chests::ChestType>& ShopManager::ChestsToBuy() {
  using enum ::Chests::ChestType;
  static const std::vector TYPES = {COMMON, RARE, LEGENDARY, ELITE, CHEST_TYPE_HOLLIDAY};
  return TYPES;
}

void ShopManager::LogMissingItem(const std::type_info& type, int id) {
  Log::Error(Format("[ShopManager.GetItemByID<{0}>(...)] Cant find item with ID {1}", engine::DottedName(type), id));
}

std::shared_ptr<Blueprint> ShopManager::GetBlueprintByID(int bpID) const {
  // Uses find because the index operator would insert an empty entry for an unknown id, and can't
  // be used in a const method.
  const auto found = _blueprints.find(bpID);
  if (found == _blueprints.end()) {
    Log::Error(Format("[ShopManager.GetBlueprintByID(...)] Cannot found blueprint bpID={0}", bpID));
    return nullptr;
  }
  return found->second;
}

std::shared_ptr<JexItem> ShopManager::GetBlueprintItem(const ::Blueprint& blueprint) const {
  // Only weapons and wears are looked up. Any other contained type leaves this null and ends in
  // the same log entry as an id that isn't found.
  std::shared_ptr<JexItem> item;
  if (blueprint.ContainedItemType() == JexItemType::WEAPON) {
    item = Find(_weapons, blueprint.ContainedItemID());
  } else if (blueprint.ContainedItemType() == JexItemType::WEAR) {
    item = Find(_wears, blueprint.ContainedItemID());
  }
  if (item == nullptr) {
    Log::Error(Format("[ShopManager.GetBlueprint(Blueprint bp={0})] Cannot found item ItemType={1}", blueprint,
                      blueprint.ContainedItemType()));
  }
  return item;
}

const std::string& ShopManagerUtils::GetGrenadeSystemName(int grenadeID) {
  constexpr int TUTORIAL_GRENADE = 1;
  constexpr int TUTORIAL_GRENADE_IN_SHOP = 10;
  static const std::string NONE;
  // Asked for 1, this looks up grenade 10; other ids stay as they are. The error below names the
  // id that was asked for, not the replacement.
  const int id = grenadeID == TUTORIAL_GRENADE ? TUTORIAL_GRENADE_IN_SHOP : grenadeID;
  if (const auto grenade = ShopManager::Find(ShopManager::Instance().Grenades(), id)) {
    return grenade->SystemName();
  }
  Log::Error(Format("[ShopManagerUtils.GetGrenadeSystemName] Can't find grenade with id '{0}' in shop!", grenadeID));
  return NONE;
}
