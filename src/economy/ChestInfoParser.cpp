/*
 * Turns the JSON list of a chest's possible drops into records that a window can show, with a
 * name, a picture and a rarity. Parse copies the raw fields of an entry and then sends it one of
 * two ways by the number of its type: 10 to 99 is looked up among the shop's items, cards and
 * blueprints, and the rest gets a term and an icon built from the type itself. Both ways fill the
 * same record in place. An entry whose item isn't found still goes into the result, with its raw
 * fields but no name or texture.
 */
#include "economy/ChestInfoParser.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/StaticAndConstItems.h"
#include "data/json/Chests.h"
#include "economy/ShopManager.h"
#include "engine/core/Error.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"

using GameLogic::JSON::JSON_ChestPossibleDrop;
using ParsedItem = ChestInfoParser::ParsedItem;
using enum ChestInfoParser::FakeChestDrop;

namespace {

template <class... Arguments>
void Report(std::string_view format, const Arguments&... arguments) {
  ExceptionAnalytic::Instance().AddException(format, arguments...);
}

// Null when the list has no such id, or when the type has no list here.
std::shared_ptr<JexItem> FindItem(const ParsedItem& drop) {
  ShopManager& shop = ShopManager::Instance();
  switch (drop.DropType) {
    case ENHANCER:
      return ShopManager::GetItemByID(shop.Enhancers(), drop.ID);
    case WEAPON_PART:
      return ShopManager::GetItemByID(shop.WeaponParts(), drop.ID);
    case BOOSTER:
      return ShopManager::GetItemByID(shop.Boosters(), drop.ID);
    case CARD:
      return CardList::Instance().GetCard(drop.ID);
    case BLUEPRINT_WEAR:
    case BLUEPRINT_WEAPON: {
      // The name, picture and rarity come from the item inside the blueprint, not from the
      // blueprint.
      const std::shared_ptr<Blueprint> blueprint = shop.GetBlueprintByID(drop.ID);
      return blueprint == nullptr ? nullptr : blueprint->ContainedItem();
    }
    case WEAPON:
    case WEAPON_TEMPORAL:
      return ShopManager::GetItemByID(shop.Weapons(), drop.ID);
    case WEAR:
      return ShopManager::GetItemByID(shop.Wears(), drop.ID);
    case GRENADE:
      return ShopManager::GetItemByID(shop.Grenades(), drop.ID);
    case KILLSTRIKE:
      return ShopManager::GetItemByID(shop.KillStreaks(), drop.ID);
    default:
      Report("[ChestInfoParser.Parse(string json)] Cant process FakeDropType={0}. It can be not a real item.",
             drop.DropType);
      return nullptr;
  }
}

// The item must not be null. A weapon's picture is always looked up through Utils, that of a wear
// only while its own icon is a stub; other items show their own icon.
engine::Ref<engine::Texture> PictureOf(const std::shared_ptr<JexItem>& item) {
  if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
    return Vexil::Utils::ParseTextureForWeapon(weapon);
  }
  const auto wear = std::dynamic_pointer_cast<Wear>(item);
  return wear != nullptr && Vexil::Utils::IsStubTexture(wear->Ico()) ? Vexil::Utils::ParseTextureForWear(wear)
                                                                     : item->Ico();
}

void FillRealItem(ParsedItem& drop) {
  if (const std::shared_ptr<JexItem> item = FindItem(drop)) {
    drop.Name = item->Name();
    drop.Texture = PictureOf(item);
    // Replaces the rarity that came with the JSON, which stays only when no item is found.
    drop.Rarity = item->RarityType();
  }
}

void FillFakeItem(ParsedItem& drop) {
  const std::string path = Format("{0}{1}", ChestInfoParser::RES_ICONS_PATH, drop.DropType);
  switch (drop.DropType) {
    case VCUR:
    case RCUR:
    case EXP:
    case PCUR:
    case FAKE_KILLSTRIKE:
      drop.Name = Format("ChestsDrop/name_{0}", drop.DropType);
      break;
    default:
      // Compares by order, so a type whose value lies between these two gets a term that ends with
      // its rarity. One outside needs a case above, or it is reported and keeps an empty name.
      if (drop.DropType >= FAKE_MASKS && drop.DropType <= FAKE_LOGO) {
        drop.Name = Format("ChestsDrop/name_{0}_{1}", drop.DropType, drop.Rarity);
      } else {
        Report("[ChestInfoParser.Parse(string json)] Cant process FakeDropType={0}. It can be not a fake item.",
               drop.DropType);
      }
  }
  drop.Texture = Icon(path).Get();
  // The second try uses the Common picture whatever the rarity of the entry, and only when that
  // fails too does the error icon take its place.
  if (!drop.Texture) {
    drop.Texture = Icon(Format("{0}_{1}", path, ItemRarityType::Common)).Get();
  }
  if (!drop.Texture) {
    Report("[ChestInfoParser.Parse(string json)] Cant find suitable texture for FakeDropType={0}.", drop.DropType);
    drop.Texture = Icon(StaticAndConstItems::ERROR_ICON_PATH).Get();
  }
}

}  // namespace

std::string ParsedItem::ToText() const {
  return Format("t:{0} id:{1} ", DropType, ID);
}

std::vector<ParsedItem> ChestInfoParser::Parse(std::string_view json) const {
  // Declared outside the try block, so entries that were read before an error are still returned.
  std::vector<ParsedItem> drops;
  try {
    const auto list = engine::Json::Read<JSON_ChestPossibleDrop>(json).value_or(JSON_ChestPossibleDrop());
    for (const JSON_ChestPossibleDrop::DropItem& item : list.items) {
      ParsedItem drop{.ID = item.i,
                      .DropType = static_cast<FakeChestDrop>(item.t),
                      .Rarity = static_cast<ItemRarityType>(item.r),
                      .CountInfo = item.c};
      drop.IsRealItem() ? FillRealItem(drop) : FillFakeItem(drop);
      drops.push_back(std::move(drop));
    }
  } catch (const engine::Error& error) {
    Report("[ChestInfoParser.Parse(string json={0}) JSON_ChestPossibleDrop parsing error. Exception={1}]", json,
           error.Message());
  }
  return drops;
}
