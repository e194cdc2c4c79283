/*
 * Holds a bundle of items and currencies and decides whether the player can be offered it now.
 * Create builds the pack from its record and then looks its items up in the shop, linking each one
 * found back to the pack, so the shop's lists must be filled before. InitTriggerData adds a level
 * trigger, which also needs the pack to have a duration before it fires. IsOnSale brings
 * ownership, level range, duration and trigger together, and NoteReceived works out what a
 * purchase brings.
 */
#include "economy/BankSetPack.h"

#include <algorithm>
#include <array>
#include <functional>

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Bank.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

namespace Bank {

namespace {

struct JSON_LevelTrigger {
  int lvl = 0;
  std::optional<std::vector<int>> lvls;
  FIELDS(lvl, lvls)
};

// An unreadable text gives the default date instead of an error; the loader drops a temporary pack
// with such an end date.
engine::DateTime DateOf(const std::string& text) {
  engine::DateTime date;
  return TimeUtils::CustomTryParseDateTime(text, date) ? date : engine::DateTime();
}

// Null when the shop has no such item, and for types that aren't listed, such as the NONE of a
// currency.
std::shared_ptr<JexItem> FindInShop(JexItemType type, int id) {
  ShopManager& shop = ShopManager::Instance();
  switch (type) {
    case JexItemType::WEAPON:
      return ShopManager::Find(shop.Weapons(), id);
    case JexItemType::ENHANCER:
      return ShopManager::Find(shop.Enhancers(), id);
    case JexItemType::WEAR:
      return ShopManager::Find(shop.Wears(), id);
    // The bundle names the blueprint by its ID, but the pack needs the shop item that stands for
    // it, hence two lookups.
    case JexItemType::BLUEPRINT: {
      const std::shared_ptr<Blueprint> blueprint = shop.GetBlueprintByID(id);
      return blueprint == nullptr ? nullptr : shop.GetBlueprintItem(*blueprint);
    }
    case JexItemType::GRENADE:
      return ShopManager::Find(shop.Grenades(), id);
    case JexItemType::WEAPON_PART:
      return ShopManager::Find(shop.WeaponParts(), id);
    case JexItemType::BOOSTER:
      return ShopManager::Find(shop.Boosters(), id);
    case JexItemType::KILLSTREAK:
      return ShopManager::Find(shop.KillStreaks(), id);
    case JexItemType::CARD:
      return CardList::Instance().GetCard(id);
    default:
      return nullptr;
  }
}

}  // namespace

// The icons are built from _systemName, so it must stay declared before them in the class: members
// are initialised in the order of declaration. A pack with ID 42 and no name uses Pack_42 and
// Pack_42_big.
BankSetPack::BankSetPack(const GameLogic::JSON::JSON_BankItemPackageBase& json)
    : _itemID(json.i),
      _systemName(json.sn.empty() ? std::to_string(json.i) : json.sn),
      _levelMin(json.l),
      _levelMax(json.lM),
      _type(static_cast<PackType>(json.t)),
      _showType(static_cast<ShowType>(json.sT)),
      _startDate(DateOf(json.sD)),
      _endDate(DateOf(json.eD)),
      _order(json.ord),
      _discount(json.d),
      _popularity(static_cast<PopularityType>(json.p)),
      _ico("Gui/Icons/Bank/Sets/Pack_" + _systemName),
      _icoBig("Gui/Icons/Bank/Sets/Pack_" + _systemName + "_big") {
  // A missing price leaves the optional empty, unlike in BankPacks, where it becomes a zero cost.
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
  if (json.psc) {
    _prevCost.emplace(*json.psc);
  }
}

std::shared_ptr<BankSetPack> BankSetPack::Create(const GameLogic::JSON::JSON_BankItemPackageBase& json) {
  // The constructor is private, which make_shared can't call; a local struct of a member function
  // can, and offers it a public one.
  struct Made : BankSetPack {
    explicit Made(const GameLogic::JSON::JSON_BankItemPackageBase& record) : BankSetPack(record) {}
  };
  const std::shared_ptr<BankSetPack> pack = std::make_shared<Made>(json);
  // Can't be done in the constructor: MakeItem calls shared_from_this, which throws until a shared
  // pointer owns the pack.
  pack->FindShopItems(json.il);
  return pack;
}

void BankSetPack::FindShopItems(const std::string& json) {
  if (json.empty()) {
    ExceptionAnalytic::Instance().AddException("[BankSetPack.FindShopItems(string={0})] JSON string is null or empty",
                                               json);
    return;
  }
  // The text is a bare array, while the reader expects an object with a field for the items.
  const std::string itemsJson = Vexil::Utils::WrapJsonArray(json);
  try {
    const auto contents = engine::Json::Read<GameLogic::JSON::JSON_BankItemPackageItems>(itemsJson);
    for (const auto& item : contents.value().items) {
      _items.push_back(MakeItem(item.id, item.it, item.v));
    }
  } catch (const engine::ParseError& error) {
    // A text that can't be parsed is reported, and the pack lives on without items.
    ExceptionAnalytic::Instance().AddException(
        "[BankSetPack.FindShopItems(string={0})] Some exception was cought. Msg={1}, itemsJson={2}", json,
        error.Message(), itemsJson);
  }
}

// Also used by NoteReceived, for money with ID 0. The count is 1 for things that are had once or
// not at all, and the given value for blueprints, grenades, boosters and currencies.
BankSetPack::BankSetItem BankSetPack::MakeItem(int id, int type, int value) {
  BankSetItem entry{.ID = id};
  switch (static_cast<BankPackageItemType>(type)) {
    case BankPackageItemType::WEAPON:
    case BankPackageItemType::ENHANCER:
    case BankPackageItemType::WEAR:
    case BankPackageItemType::WEAPON_PART:
    case BankPackageItemType::KILLSTREAK:
    case BankPackageItemType::CARD:
      // The cast relies on both enums giving these types the same numbers; a change in one must be
      // made in the other.
      entry.ItemType = static_cast<JexItemType>(type);
      entry.Count = 1;
      break;
    case BankPackageItemType::BLUEPRINT:
    case BankPackageItemType::GRENADE:
    case BankPackageItemType::BOOSTER:
      entry.ItemType = static_cast<JexItemType>(type);
      entry.Count = value;
      break;
    case BankPackageItemType::VCUR:
    case BankPackageItemType::RCUR:
    case BankPackageItemType::PCUR:
      // ItemType stays NONE, so the lookup below finds nothing and Item is null.
      entry.Count = value;
      break;
    default:
      // The entry returned has just its ID, with a count of 0, and still takes its place in the
      // list.
      engine::Log::Error("[BankSetPack] Unkown ItemType: " + std::to_string(type));
      return entry;
  }
  entry.BankItemType = static_cast<BankPackageItemType>(type);
  entry.Item = FindInShop(entry.ItemType, id);
  if (entry.Item != nullptr) {
    entry.Item->SetBankSetRel(shared_from_this());
  }
  return entry;
}

bool BankSetPack::BankSetItem::IsOwned() const {
  // Enhancers, blueprints, grenades, boosters and currencies are not here, so they don't count as
  // owned, however many the player has.
  constexpr std::array ONCE = {JexItemType::WEAPON, JexItemType::WEAR, JexItemType::WEAPON_PART,
                               JexItemType::KILLSTREAK, JexItemType::CARD};
  return Item != nullptr && std::ranges::count(ONCE, ItemType) != 0 && ShopUpgradesManager::IsOwnedForGood(*Item);
}

void BankSetPack::NoteReceived(const GameLogic::JSON::JSON_Mon& moneyInstead) {
  using enum BankPackageItemType;
  // Starts from the full contents and drops what he has already, which is why it must run before
  // the items are given: afterwards the new ones would look owned too. With an owned weapon, 5
  // grenades and 50 of rcur in its place, the result is the grenades and the 50.
  _received = _items;
  std::erase_if(_received, std::mem_fn(&BankSetItem::IsOwned));
  for (const auto& [type, amount] :
       {std::pair(VCUR, moneyInstead.vcur), {RCUR, moneyInstead.rcur}, {PCUR, moneyInstead.pcur}}) {
    if (amount > 0) {
      _received.push_back(MakeItem(0, static_cast<int>(type), amount));
      _hasPaidBack = true;
    }
  }
}

void BankSetPack::InitTriggerData(const std::string& jsonTr) {
  try {
    const auto trigger = engine::Json::Read<JSON_LevelTrigger>(jsonTr).value_or(JSON_LevelTrigger());
    // A list takes precedence over the single level, even when both are there. A single level
    // below 1 sets no trigger.
    if (trigger.lvls) {
      _trigger = std::make_unique<BankSetPackLvlTrigger>(*trigger.lvls, *this);
    } else if (trigger.lvl >= 1) {
      _trigger = std::make_unique<BankSetPackLvlTrigger>(trigger.lvl, *this);
    }
  } catch (const engine::ParseError& error) {
    ExceptionAnalytic::Instance().AddException(
        "BankSetPack [InitTriggerData(...)] Can`t parse trigger data! PackID={0}, jsonTr={1}, E Message={2}", _itemID,
        jsonTr, error.Message());
  }
}

// The end date of such a pack serves as a length of time: one at 02:30:00 gives 9000 seconds, so
// the result stays below a day.
std::int64_t BankSetPack::SpecialOfferSeconds() const {
  // The date itself doesn't count.
  return _endDate.TimeOfDay().WholeSeconds();
}

void BankSetPack::SetIAP(const StoreProduct& product) {
  // Copied, since the loader's list of products is gone once the offers have been handed over.
  _iap = product;
  _order = product.Order();
  _discount = product.Discount();
  _popularity = product.Popularity();
}

bool BankSetPack::IsOnSale() const {
  // all_of is true for an empty list, so without the first test a pack with no items would count
  // as owned.
  const bool isAllOwned = !_items.empty() && std::ranges::all_of(_items, &BankSetItem::IsOwned);
  return !isAllOwned && IsAccessibleForLocalUserByLevel() && IsAvailableByDuration() &&
         (_trigger == nullptr || _trigger->IsTriggered());
}

bool BankSetPack::IsAccessibleForLocalUserByLevel() const {
  // Both ends belong to the range.
  return _levelMin <= LocalUser::Level() && LocalUser::Level() <= _levelMax;
}

Banners::BannerPriority BankSetPack::BannerPriority() const {
  switch (_type) {
    case PackType::Trigger:
      return Banners::BannerPriority::Important;
    case PackType::Temporary:
      return Banners::BannerPriority::High;
    // Still above the other bank offers, which keep the default priority Low.
    default:
      return Banners::BannerPriority::Normal;
  }
}

void BankSetPack::UnloadIcons() {
  _ico.Unload();
  _icoBig.Unload();
}

std::string BankSetPack::ToText() const {
  return Format("ID={0}, LevelMin={1}, LevelMax={2}, Type={3}, Discount={4}, IsHit={5}, Trigger={6}", _itemID,
                _levelMin, _levelMax, static_cast<int>(_type), _discount, _popularity != PopularityType::Simple,
                _trigger == nullptr ? "" : _trigger->ToText());
}

// ---- its trigger

BankSetPackLvlTrigger::BankSetPackLvlTrigger(std::vector<int> levels, const BankSetPack& pack)
    : _levels(std::move(levels)), _pack(pack) {}
BankSetPackLvlTrigger::BankSetPackLvlTrigger(int level, const BankSetPack& pack) : _level(level), _pack(pack) {}

bool BankSetPackLvlTrigger::IsTriggered() const {
  const int level = LocalUser::Level();
  // With a list _level is left at 0 and is not looked at. IsTemp tests whether there is a
  // duration, not whether it has run out; IsOnSale checks that by itself.
  return _pack.IsTemp() && (_levels ? std::ranges::count(*_levels, level) != 0 : _level == level);
}

std::string BankSetPackLvlTrigger::ToText() const {
  std::string text = "[BankSetPackLvlTrigger] Levels=";
  for (const int level : _levels.value_or(std::vector{_level})) {
    text += Format("{0} ", level);
  }
  return text;
}

}  // namespace Bank
