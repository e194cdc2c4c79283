// Purchases, kits, and what a player shows of himself.
#include "server/Changes.h"
#include "server/Web.h"

namespace server {
namespace {

// What a duration is called in prices, and how many pieces or seconds it buys.
struct Tier {
  const char* Name;
  int Pieces;
  int Seconds;
};
// The duration a client sends is the index, and entry 0 only fills the place that ToTier refuses.
// The seconds hold a minute more for each day: 7 days are 7 * 86460 = 605220.
constexpr Tier TIERS[] = {{"", 0, 0}, {"1", 10, 86460}, {"7", 30, 605220}, {"30", 50, 2593800}, {"P", 100, 0}};

Tier ToTier(int duration) {
  if (duration < 1 || duration >= static_cast<int>(std::size(TIERS))) {
    throw Refused{};
  }
  return TIERS[duration];
}

// An item without "ena" counts as on offer, but one without a price in "sc" can't be bought. The
// result refers to the catalogue's own entry, not to a copy.
const Json& OnOffer(const Call& call, const char* list, const char* key) {
  const Json* item = call.World.Goods.Find(list, key, call.Number("id"));
  constexpr int SHOP = 1;
  if (item == nullptr || item->value("ena", SHOP) != SHOP || !item->contains("sc")) {
    throw Refused{Error::ItemNotFound};
  }
  return *item;
}

// Things that are owned once and for good. Asked for again, since the answer got lost, they cost nothing more.
Endpoint Sale(const char* list, const char* key, const char* shelf, int change) {
  return [=](Call& call) {
    const Json& item = OnOffer(call, list, key);
    // The catalogue's key differs from list to list, while the inventory keeps the value under
    // "id". Pay throws when money is missing, so it has to come before the thing is added.
    if (call.Me().Owned(shelf, item[key]) == nullptr) {
      call.World.Pay(call.Me(), item["sc"]);
      call.Me()["inventory"][shelf].push_back({{"id", item[key]}});
    }
    return call.Signed(change);
  };
}

// Things that are used up, sold in packs.
Endpoint PackSale(const char* list, const char* shelf, int change) {
  return [=](Call& call) {
    const Json& item = OnOffer(call, list, "id");
    const Tier tier = ToTier(call.Number("d"));
    // The tier's name picks the price: for duration 2 it is "7", so Pay reads "t7v", "t7r" and so
    // on, and 30 pieces are added below. The pieces come after it, since a refusal must leave the
    // count as it was.
    call.World.Pay(call.Me(), item["sc"], tier.Name);
    Json* owned = call.Me().Owned(shelf, item["id"]);
    if (owned == nullptr) {
      owned = &call.Me()["inventory"][shelf].emplace_back(Json{{"id", item["id"]}, {"cnt", 0}});
    }
    (*owned)["cnt"] = owned->value("cnt", 0) + tier.Pieces;
    return call.Signed(change);
  };
}

// Renting again prolongs: the seconds are added to the old end or to the present, whichever is
// later. With 500 seconds left, duration 1 leads to an end 86960 seconds from now; an enhancer
// that has run out starts afresh from now.
Json RentEnhancer(Call& call) {
  const Json& item = OnOffer(call, "enhancers", "e_id");
  const Tier tier = ToTier(call.Number("dur"));
  call.World.Pay(call.Me(), item["sc"], tier.Name);
  Json* owned = call.Me().Owned("en", item["e_id"]);
  if (owned == nullptr) {
    owned = &call.Me()["inventory"]["en"].emplace_back(Json{{"id", item["e_id"]}, {"eD", 0}});
  }
  (*owned)["eD"] = std::max(owned->value("eD", std::int64_t{0}), call.World.Now()) + tier.Seconds;
  call.World.MarkChanged();
  return Json::object();
}

// Each number in the query replaces the member of the same name.
void Take(const Call& call, Json& target) {
  // Names that the target doesn't have are passed over, so a query can change members but can't
  // add new ones.
  for (const auto& [name, value] : call.Query) {
    if (target.contains(name)) {
      target[name] = call.Number(name);
    }
  }
}

// The kit is found by its "sid" within one part. Take may write "sid" as well, but with the number
// it already has.
Endpoint KitChange(const char* part, int change) {
  return [=](Call& call) {
    for (Json& kit : call.Me()["ukit"][part]) {
      if (kit["sid"] == call.Number("sid")) {
        Take(call, kit);
        return call.Signed(change);
      }
    }
    throw Refused{Error::ItemNotFound};
  };
}

Json FitWeaponParts(Call& call) {
  Json* weapon = call.Me().Owned("we", call.Number("wid"));
  if (weapon == nullptr) {
    throw Refused{Error::ItemNotFound};
  }
  // All seven places are written from the query, also those the weapon has no member for yet,
  // unlike in Take.
  for (int place = 1; place <= 7; ++place) {
    const std::string key = "s" + std::to_string(place);
    (*weapon)[key] = call.Number(key);
  }
  return call.Signed(SET_WEAPON_PART);
}

Json BuyKit(Call& call) {
  constexpr int FIRST_PRICE = 60;  // the setting with the price of the second kit
  const int number = call.Number("sid");
  // Kit 2 has its price in setting 60, kit 3 in 61 and kit 4 in 62. The first kit is never sold;
  // the check below refuses it.
  const Json* setting = call.World.Goods.Find("settings", "i", FIRST_PRICE + number - 2);
  if (number < 2 || number > 4 || setting == nullptr) {
    throw Refused{};
  }
  Json& kits = call.Me()["ukit"];
  const auto isThis = [number](const Json& kit) { return kit["sid"] == number; };
  // A purchase adds the kit to every part, so looking through "we" is enough. A kit that is
  // already there costs nothing again and gets the same kind of answer.
  if (std::none_of(kits["we"].begin(), kits["we"].end(), isThis)) {
    const Json price = Json::parse((*setting)["v"].get<std::string>());
    // The setting names the purses, while Pay looks for "t", the duration and the currency's
    // letter; here the duration is "P".
    call.World.Pay(call.Me(), {{"tPv", price.value("vcur", 0)}, {"tPr", price.value("rcur", 0)}});
    // It begins with what the first one holds, so that it can be played with at once.
    for (Json& part : kits) {
      // This is a copy, so the new number doesn't reach the first kit.
      Json kit = part.at(0);
      kit["sid"] = number;
      part.push_back(std::move(kit));
    }
  }
  return call.Signed(BUY_KIT);
}

// The paths that use this differ only in the change that gets signed; the names in the query
// decide which members of "pr" are replaced.
Endpoint ProfileChange(int change) {
  return [change](Call& call) {
    Take(call, call.Me()["pr"]);
    return call.Signed(change);
  };
}

// Each sale names the catalogue's list, its key there, the shelf in the inventory and the change
// to sign. Packs need no key, since their lists use "id".
const Endpoints SHOP({{"buy/bweap/", Sale("weapons", "w_id", "we", BUY_WEAPON)},
                      {"buy/bwear/", Sale("wears", "w_id", "wr", BUY_WEAR)},
                      {"buy/bweapp/", Sale("weapon parts", "id", "wep", BUY_WEAPON_PART)},
                      {"buy/bks/", Sale("killstreaks", "i", "ks", BUY_KILLSTREAK)},
                      {"buy/bgr/", PackSale("grenades", "gr", BUY_GRENADE)},
                      {"buy/bbo/", PackSale("boosters", "bo", BUY_BOOSTER)},
                      {"buy/benh/", &RentEnhancer}});

const Endpoints KITS({{"ukit/swe/", KitChange("we", SET_WEAPON)},
                      {"ukit/swr/", KitChange("wr", SET_WEAR)},
                      {"ukit/sgr/", KitChange("gr", SET_GRENADE)},
                      {"ukit/sbo/", KitChange("bo", SET_BOOSTER)},
                      {"ukit/sks/", KitChange("ks", SET_KILLSTREAK)},
                      {"ukit/swep/", &FitWeaponParts},
                      {"ukit/bkit/", &BuyKit}});

const Endpoints PROFILE({{"pr/scid/", ProfileChange(SET_CARD)},
                         {"pr/sfid/", ProfileChange(SET_FLAG)},
                         {"pr/smed/", ProfileChange(SET_MEDALS)}});

}  // namespace
}  // namespace server
