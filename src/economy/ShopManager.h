#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/catalogue/JexItem.h"
#include "data/catalogue/MaxItemsCharacteristics.h"
#include "engine/core/Event.h"
#include "foundation/Lookup.h"
#include "foundation/Singleton.h"
#include "profile/KillStreakSlot.h"

class Booster;
class Enhancer;
class Grenade;
class KillStreak;
class ShopChest;
class ShopChestsManager;
class ShopUpgradesManager;
class Weapon;
class WeaponPart;
class Wear;
namespace Bank {
class BankPremium;
class BankSetPack;
class BankVCurPack;
}  // namespace Bank
namespace Chests {
enum class ChestType;
}
namespace GameLogic::JSON {
struct JSON_ShopItems;
}
namespace Seasons {
class UserSeason;
}

// The catalogue, and what the player buys from it. Its items live as long as the game; everybody holds these very
// objects, and so sees at once what the player owns.
//
// All purchases go the same way: the price is checked, for most the player confirms, the web server books it, its
// signature goes on to the game-logic server, and then the player has the item. Without the money the shop opens where
// that is sold. Nothing changes before the server agreed.
class ShopManager : public Singleton<ShopManager>, public engine::EventTarget {
  template <class T>
  using Ref = const std::shared_ptr<T>&;

 public:
  template <class T>
  using List = std::vector<std::shared_ptr<T>>;
  // The blueprint, how many, and whether the server bought them.
  using BlueprintsSoldEvent = std::function<void(Ref<::Blueprint>, int, bool)>;

  // ---- a purchase was answered: the item, and whether the player owns it now. Gifts raise them too.
  engine::Event<Ref<Weapon>, bool> OnBuyWeaponRequestDone;
  engine::Event<Ref<Wear>, bool> OnBuyWearRequestDone;
  engine::Event<Ref<WeaponPart>, bool> OnBuyWeaponPartRequestDone;
  engine::Event<Ref<KillStreak>, bool> OnBuyKillStreakRequestDone;
  engine::Event<Ref<Enhancer>, bool> OnBuyEnhancerRequestDone;
  engine::Event<Ref<Grenade>, bool> OnBuyGrenadeRequestDone;
  engine::Event<Ref<Booster>, bool> OnBuyBoosterRequestDone;
  // Once for each item of the set when it was bought.
  engine::Event<Ref<Assemblage>, bool> OnBuyAssemblageRequestDone;
  engine::Event<Ref<::Blueprint>, bool> OnBlueprintsPurchaseRequestDone;
  engine::Event<Ref<Bank::BankSetPack>, bool> OnBuyPackRequestDone;
  engine::Event<Ref<Bank::BankPremium>, bool> OnBuyPremiumRequestDone;
  // What the player got. Only for success, like the next two.
  engine::Event<const ShopCost&, bool> OnBuyMoneyItemRequestDone;
  engine::Event<Ref<::Blueprint>> OnBlueprintCraftRequestDone;
  engine::Event<Ref<::Blueprint>, int, bool> OnSellBlueprintsRequestDone;

  // While the catalogue loads, in percent; and when it is there.
  engine::Event<float> OnProgressChanged;
  engine::Event<> LoadComplete;

  ShopManager();
  ~ShopManager() override;

  // ---- loading
  using Singleton::Init;
  // Replaces the catalogue by that of the answer. Throws InvalidOperation when that is a refusal or lacks a list.
  void Init(std::string_view jsonData);
  void Clean();
  // Frees the icons; they load again when somebody shows them.
  void UnloadResource();

  // ---- the catalogue, in the server's order
  List<Weapon>& Weapons() { return _weapons; }
  List<WeaponPart>& WeaponParts() { return _weaponParts; }
  List<Wear>& Wears() { return _wears; }
  List<Enhancer>& Enhancers() { return _enhancers; }
  List<ShopChest>& Chests() { return _chests; }
  List<Grenade>& Grenades() { return _grenades; }
  List<Booster>& Boosters() { return _boosters; }
  List<KillStreak>& KillStreaks() { return _killstreaks; }
  // By id.
  std::map<int, std::shared_ptr<::Blueprint>>& Blueprint() { return _blueprints; }
  // None, with an error line, for the type None.
  const List<Wear>* GetWearsListByType(JexWearType type) const;
  const List<Wear>& WearMasks() const { return *GetWearsListByType(JexWearType::Masks); }
  // The types that the chest shop sells, in its order.
  static const std::vector<::Chests::ChestType>& ChestsToBuy();
  ::MaxItemsCharacteristics& MaxItemsCharacteristics() { return _maxItemsCharacteristics; }
  ShopUpgradesManager& UpgradesManager() { return *_upgradesManager; }
  ShopChestsManager& ChestsManager() { return *_chestsManager; }

  // The first with this id, or none.
  template <class T>
  static std::shared_ptr<T> Find(const List<T>& list, int id) {
    return FindBy(list, id, &T::ItemID);
  }
  // The same, with an error line when there is none.
  template <class T>
  static std::shared_ptr<T> GetItemByID(const List<T>& list, int id) {
    std::shared_ptr<T> item = Find(list, id);
    if (item == nullptr) {
      LogMissingItem(typeid(T), id);
    }
    return item;
  }
  // Those on offer, by their order.
  template <class T>
  static List<T> SortAndRemoveDisabledItems(List<T> list) {
    std::erase_if(list, [](Ref<T> item) { return !item->IsEnabled(); });
    std::ranges::stable_sort(list, {}, [](Ref<T> item) { return item->Order(); });
    return list;
  }
  // None, with an error line, when there is no such blueprint.
  std::shared_ptr<::Blueprint> GetBlueprintByID(int bpID) const;
  // The weapon or wear that a blueprint makes; none when there is no such item.
  std::shared_ptr<JexItem> GetBlueprintItem(const ::Blueprint& blueprint) const;

  // ---- purchases. Those of an item that the player owns end after the confirmation, without an event.
  void BuyWeapon(Ref<Weapon> weapon);
  void BuyWear(Ref<Wear> wear);
  // Mounted on the weapon.
  void BuyWeaponPart(Ref<WeaponPart> part, Ref<Weapon> weapon);
  void BuyKillStreak(Ref<KillStreak> killstreak, KillStreakSlot::Slot slot);
  // Not confirmed. The duration stands for the size of the pack: BoostersHelper.
  // False when the player can't pay, and nothing is asked.
  bool BuyGrenade(Ref<Grenade> grenade, DurationType pack);
  bool BuyBooster(Ref<Booster> booster, DurationType pack);
  void BuyPack(Ref<Bank::BankSetPack> pack);
  void BuyPremium(Ref<Bank::BankPremium> premium);
  void BuyShopMoneyItem(Ref<Bank::BankVCurPack> pack);
  bool IsPackBuyied(const Bank::BankSetPack& pack) const;

  // ---- blueprints; the windows confirm by themselves
  // Nothing happens when there are too few.
  void CraftBlueprint(Ref<::Blueprint> blueprint);
  // The handler may be empty.
  void SellBlueprints(Ref<::Blueprint> blueprint, int count, BlueprintsSoldEvent onSoldHandler);

  // ---- what the servers granted
  // The item is the player's. Whether it was before.
  static bool PrepareItemForUsing(Ref<JexItem> item);
  // The same for a time. 0 seconds: for the selected duration of its price.
  static void PrepareItemWithDurationForUsing(Ref<JexRentableItem> item, int durationSec);
  // Of a rent; 0 for good.
  static int GetDurationInSecs(DurationType duration);
  // The parts that the weapon comes with are the player's, and are mounted on it if wanted.
  static void ApplyIncludedWeaponParts(Ref<Weapon> weapon, bool equip);
  // Asks the server for those that the player still lacks.
  void CheckDefaultWeaponParts(Ref<Weapon> weapon, bool equip);
  void ApplyBankSetPack(Ref<Bank::BankSetPack> pack);
  // That of the current step.
  void ApplyUserSeasonReward(const Seasons::UserSeason& season);

  // ---- for all who send changes
  // Tells the player the code of a refusal, if there is one.
  static void ShowRequestErrorPopup(const std::string& jsonText);

  // ---- nothing in the game calls these
  const List<Wear>& WearHats() const { return *GetWearsListByType(JexWearType::Hats); }
  const List<Wear>& WearGloves() const { return *GetWearsListByType(JexWearType::Gloves); }
  const List<Wear>& WearShirts() const { return *GetWearsListByType(JexWearType::Shirts); }
  const List<Wear>& WearPants() const { return *GetWearsListByType(JexWearType::Pants); }
  const List<Wear>& WearBoots() const { return *GetWearsListByType(JexWearType::Boots); }
  const List<Wear>& WearBackPacks() const { return *GetWearsListByType(JexWearType::Backpacks); }
  const List<Wear>& WearOthers() const { return *GetWearsListByType(JexWearType::Others); }
  const List<Wear>& WearHeads() const { return *GetWearsListByType(JexWearType::Heads); }
  // The place of a kit that weapons of a type go to.
  const std::map<WeaponType, int>& WpnSlotToTypeBindDict() const { return _wpnSlotToTypeBindDict; }
  // For the selected duration of its price.
  void BuyEnhancer(Ref<Enhancer> enhancer);
  // What the player owns of it isn't paid again. Not confirmed.
  void BuyAssemblage(Ref<Assemblage> assemblage);
  // Not confirmed either.
  void BuyBlueprints(Ref<::Blueprint> blueprint, DurationType pack);
  static int GetBlueprintsCountByDurationType(DurationType pack);

 private:
  static void LogMissingItem(const std::type_info& type, int id);

  // ---- loading, in this order
  void LoadItems(std::string_view jsonData);
  void LoadWeapons(const GameLogic::JSON::JSON_ShopItems& json);
  void LoadWears(const GameLogic::JSON::JSON_ShopItems& json);
  void LoadEnhancers(const GameLogic::JSON::JSON_ShopItems& json);
  void LoadBlueprints(const GameLogic::JSON::JSON_ShopItems& json);
  void LoadSupplies(const GameLogic::JSON::JSON_ShopItems& json);
  void LoadUpgrades(const GameLogic::JSON::JSON_ShopItems& json);

  List<Weapon> _weapons;
  List<WeaponPart> _weaponParts;
  List<Wear> _wears;
  std::map<JexWearType, List<Wear>> _wearsByType;
  List<Enhancer> _enhancers;
  std::map<int, std::shared_ptr<::Blueprint>> _blueprints;
  List<ShopChest> _chests;
  List<Grenade> _grenades;
  List<Booster> _boosters;
  List<KillStreak> _killstreaks;
  std::map<WeaponType, int> _wpnSlotToTypeBindDict;
  ::MaxItemsCharacteristics _maxItemsCharacteristics;
  std::unique_ptr<ShopUpgradesManager> _upgradesManager;
  std::unique_ptr<ShopChestsManager> _chestsManager;
};

class ShopManagerUtils {
 public:
  // Empty, with an error line, for an unknown one. The tutorial's grenade 1 is the catalogue's 10.
  static const std::string& GetGrenadeSystemName(int grenadeID);
};
