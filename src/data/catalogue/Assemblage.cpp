/*
 * Builds a set from its JSON record and answers questions about its price, level and ownership
 * from the items in it. The constructor only collects ids; SyncWithShop exchanges them for the
 * shop's own objects. Until then the item lists are empty, so costs and level are 0 and the set
 * counts as bought.
 */
#include "data/catalogue/Assemblage.h"

#include <algorithm>

#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/Catalogue.h"
#include "data/json/JSONHelper.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"

namespace {

// They come as JSON inside of a text. Null for what can't be read.
engine::JsonNode ReadItems(const engine::JsonNode& text) {
  try {
    return engine::JsonNode::Parse(text.ToText());
  } catch (const engine::Error&) {
    // The null node isn't an array, so the constructor logs it and the set exists without items;
    // one unreadable text doesn't stop the loading of the others.
    return {};
  }
}

}  // namespace

// A record without ord gets 9999, which sorts it behind all smaller orders.
Assemblage::Assemblage(const engine::JsonNode& json)
    : JexItem({}, engine::Checked<std::uint16_t>(json["id"].ToInt()), json.Has("ord") ? json["ord"].ToInt() : 9999) {
  const std::string term = Format("Assemblages/assemblage_{0}", ID());
  SetTerms(term + "_name", {}, {});
  _descAdditional = term + "_desca";
  _ndescAdditional = term + "_ndesc";

  const engine::JsonNode items = ReadItems(json["items"]);
  if (!items.IsArray()) {
    engine::Log::Error("[Assemblage] items in json is incorrect");
    return;
  }
  for (const engine::JsonNode& item : items.Items()) {
    // Entries without a type, like those of other types below, are passed over without a message.
    if (!item.Has("it")) {
      continue;
    }
    switch (static_cast<JexItemType>(item["it"].ToInt())) {
      case JexItemType::WEAPON:
        _weaponsIDs.push_back(JSONHelper::ParseWeaponID(item));
        break;
      case JexItemType::WEAR:
        _wearsIDs.push_back(JSONHelper::ParseWearID(item));
        break;
      default:
        break;
    }
  }
  SetIcons(Format("Gui/Icons/Items/Assemblage/sets_{0}", ID()));
}

std::vector<std::shared_ptr<JexItem>> Assemblage::Items() const {
  std::vector<std::shared_ptr<JexItem>> items(_wears.begin(), _wears.end());
  items.insert(items.end(), _weapons.begin(), _weapons.end());
  return items;
}

// Needs a set that a shared_ptr owns, since shared_from_this throws otherwise; so it can't be
// called from the constructor.
void Assemblage::SyncWithShop() {
  const std::shared_ptr<Assemblage> self = std::static_pointer_cast<Assemblage>(shared_from_this());
  const auto link = [&self](const auto& ids, const auto& shopItems, auto& items, const char* message) {
    // Emptied first, because a repeated sync would otherwise list each item twice.
    items.clear();
    for (const int id : ids) {
      if (const auto item = ShopManager::Find(shopItems, id)) {
        item->SetAssemblageRel(self);
        items.push_back(item);
      } else {
        // An id that the shop lacks is reported and left out, so the set can hold fewer items than
        // ids, and IsBuyed asks only about those found.
        ExceptionAnalytic::Instance().AddException(message, id);
      }
    }
  };
  ShopManager& shop = ShopManager::Instance();
  link(_wearsIDs, shop.Wears(), _wears, "[Assemblage.SyncWithShop()] Cant find wear with id {0} in shop.");
  link(_weaponsIDs, shop.Weapons(), _weapons, "[Assemblage.SyncWithShop()] Cant find weapon with id {0} in shop.");
}

// Weapons don't count, and without wears the level is 0.
int Assemblage::NeedLvl() const {
  int level = 0;
  for (const std::shared_ptr<Wear>& wear : _wears) {
    level = std::max(level, wear->NeedLvl());
  }
  return level;
}
bool Assemblage::IsBuyed() const {
  return std::ranges::all_of(Items(), &JexItem::IsBuyed);
}
bool Assemblage::IsDressed() const {
  return std::ranges::all_of(Items(), &JexItem::IsUsedByLocalUser);
}

// Items without a shop cost add nothing. With an owned wear for 300 credits and a missing weapon
// for 500, TotalVCost gives 800 and LeftVCost 500.
std::uint32_t Assemblage::Cost(::ShopCost::Currency currency, bool ownedToo) const {
  std::uint32_t sum = 0;
  for (const std::shared_ptr<JexItem>& item : Items()) {
    if (item->ShopCost() && (ownedToo || !item->IsBuyed())) {
      sum += item->ShopCost()->SelectedCost(currency);
    }
  }
  return sum;
}

namespace {
// Compares ids and not pointers, so another object for the same item is found too. Null is in no
// set.
template <class List, class Item>
bool ContainsID(const List& list, const Item& item) {
  return item != nullptr &&
         std::ranges::any_of(list, [&item](const auto& other) { return other->ItemID() == item->ItemID(); });
}
}  // namespace

bool Assemblage::Contain(const std::shared_ptr<JexItem>& item) const {
  return ContainsID(Items(), item);
}
// A pointer to Wear picks this form, which searches the wears alone.
bool Assemblage::Contain(const std::shared_ptr<Wear>& wear) const {
  return ContainsID(_wears, wear);
}
bool Assemblage::Contain(const std::shared_ptr<Weapon>& weapon) const {
  return ContainsID(_weapons, weapon);
}

std::string Assemblage::ToText() const {
  return Format("[Assemblage] ID={0}, Name={1}, NeedLvl={2}, WearsCount={3}, WeaponsCount={4}", ID(), Name(), NeedLvl(),
                _wears.size(), _weapons.size());
}
