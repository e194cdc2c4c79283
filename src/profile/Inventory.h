#pragma once

#include <algorithm>
#include <memory>
#include <tuple>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "engine/core/Event.h"
#include "foundation/Lookup.h"
#include "foundation/Singleton.h"

class Blueprint;
class Booster;
class Card;
class Enhancer;
class Grenade;
class InventoryChest;
class JexItem;
class KillStreak;
class Medal;
class Weapon;
class WeaponPart;
class Wear;
class IItemWithDuration;
namespace Chests {
enum class ChestType;
}
namespace GameLogic::JSON {
struct JSON_Inventory;
struct JSON_InventoryChest;
struct JSON_InventoryData;
}  // namespace GameLogic::JSON

// What the player owns: the catalogue's own items, never copies. Only chests are objects of its own.
class Inventory : public Singleton<Inventory>, public engine::EventTarget {
  template <class T>
  using Ref = const std::shared_ptr<T>&;

 public:
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;

  // After each load, with all lists filled.
  inline static engine::Event<> OnLoad;
  // An item whose rent ran out, after it was taken away. None when the catalogue doesn't have it any more.
  engine::Event<Ref<JexItem>> OnItemTimerEnd;
  // A blueprint that was crafted, after its item was added.
  engine::Event<Ref<::Blueprint>> OnBlueprintItemAdded;
  // The weapon, the part before or none, the new one. All are none but the weapon when several parts changed at once.
  engine::Event<const Weapon&, Ref<WeaponPart>, Ref<WeaponPart>> OnWeaponPartHasBeenSetEvent;
  engine::Event<const Weapon&, Ref<WeaponPart>> OnWeaponPartHasBeenUnsetEvent;

  static bool IsCreated() { return HasInstance(); }
  // Replaces everything by the server's answer. Throws InvalidOperation when that is a refusal.
  void Init(const GameLogic::JSON::JSON_Inventory& json);
  // The lists are filled.
  bool Initialized() const { return _initialized; }
  // Owns nothing until the next load.
  void Clean();

  // ---- live lists, which others may change
  List<Weapon>& Weapons() { return Items<Weapon>(); }
  List<WeaponPart>& WeaponParts() { return Items<WeaponPart>(); }
  List<Wear>& Wears() { return Items<Wear>(); }
  List<Enhancer>& Enhancers() { return Items<Enhancer>(); }
  List<::Blueprint>& Blueprint() { return Items<::Blueprint>(); }
  List<InventoryChest>& Chests() { return Items<InventoryChest>(); }
  List<Grenade>& Grenades() { return Items<Grenade>(); }
  List<Booster>& Boosters() { return Items<Booster>(); }
  List<KillStreak>& Killstreaks() { return Items<KillStreak>(); }
  List<Card>& Cards() { return Items<Card>(); }
  List<Medal>& Medals() { return Items<Medal>(); }
  template <class T>
  List<T>& Items() {
    return std::get<List<T>>(_items);
  }

  // The first with this id, or none.
  template <class T>
  static std::shared_ptr<T> FindItemByID(const List<T>& list, int itemID) {
    return FindBy(list, itemID, &T::ItemID);
  }
  template <class T>
  static bool HaveItemWithID(const List<T>& list, int itemID) {
    return FindItemByID(list, itemID) != nullptr;
  }
  // By type and id. Weapon parts, blueprints, cards and medals always count as not owned.
  bool HaveItemWithID(Ref<JexItem> item);
  // The first of this type, or none.
  std::shared_ptr<InventoryChest> FindChest(::Chests::ChestType type);
  // One for this place that isn't in the selected kit, or none.
  std::shared_ptr<Grenade> GetNotEmptyGrenade(GrenadeSlotNumber slot);

  // ---- what the player got; unknown ids are reported
  // For other items than those with a function of their own.
  void AddItem(Ref<JexItem> item, bool markAsNew);
  // For what is given for good: the end of its rent would take it away again. False when it had none.
  static bool EndRent(Ref<JexItem> item);
  // False when the catalogue doesn't have it.
  bool AddBlueprint(int bp_id, int count);
  void AddChest(const GameLogic::JSON::JSON_InventoryChest& json);
  void AddCard(int cardID, bool markAsNew);
  void AddMedal(int medalID, bool markAsNew);

  // ---- parts on a weapon; the events tell what became of it
  // Ignored when the part doesn't fit. LocalWeaponPartSlot sends the changes when it is told to.
  void SetWeaponPart(Ref<Weapon> weapon, Ref<WeaponPart> part);
  void UnsetWeaponPart(Ref<Weapon> weapon, Ref<WeaponPart> part);
  // Sent at once.
  void SetWeaponParts(Ref<Weapon> weapon, const List<WeaponPart>& parts);

 private:
  // ---- loading
  void Subscribe();
  // Both give the weapons whose rent ended while the player was away.
  List<Weapon> Fill(const GameLogic::JSON::JSON_InventoryData& json);
  List<Weapon> FillWeaponsList(const GameLogic::JSON::JSON_InventoryData& json);
  void FillKillstreaksList(const GameLogic::JSON::JSON_InventoryData& json);

  // Only what isn't owned yet.
  template <class T>
  void AddItemIfDoesNotExist(Ref<JexItem> item, bool markAsNew);
  template <class T>
  void AddDecoration(Ref<T> item, bool markAsNew);
  void OnBoughtSomeItem(Ref<JexItem> item, bool isBought);
  void OnBlueprintCrafted(Ref<::Blueprint> blueprint);
  void OnWeaponPartHasBeenSet(const Weapon& weapon, Ref<WeaponPart> part, Ref<WeaponPart> previous);
  void OnWeaponPartHasBeenUnset(const Weapon& weapon, Ref<WeaponPart> part);

  // ---- rents
  void OnDurationEnd(const std::shared_ptr<IItemWithDuration>& item);
  template <class T>
  void ProcessExpiredItem(const List<T>& shopItems, int itemID);

  std::tuple<List<Weapon>, List<WeaponPart>, List<Wear>, List<Enhancer>, List<::Blueprint>, List<InventoryChest>,
             List<Grenade>, List<Booster>, List<KillStreak>, List<Card>, List<Medal>>
      _items;
  bool _initialized = false;
};
