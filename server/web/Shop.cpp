// Purchases, kits, and what a player shows of himself.
#include "server/Gifts.h"
#include "server/web/Web.h"

namespace server {
namespace {

// Looks in the list for the row whose key equals the request's "id". A row without "ena" counts as
// on offer, any value but 1 takes it off. Rows without "sc" are refused too, so callers may read
// the price unchecked.
const Json& OnOffer(const Call& call, const char* list, const char* key) {
  const Json* item = call.World.Goods.Find(list, key, call.Number("id"));
  constexpr int SHOP = 1;
  if (item == nullptr || item->value("ena", SHOP) != SHOP || !item->contains("sc")) {
    throw Refused{Error::ItemNotFound};
  }
  return *item;
}

// Things that are owned once and for good. Asked for again, since the answer got lost, they cost nothing more.
Endpoint Sale(const char* list, const char* key, const char* shelf, Change change) {
  // The lambda copies the pointers, not the texts, so these must outlive the endpoint, as string
  // literals do.
  return [=](Call& call) {
    const Json& item = OnOffer(call, list, key);
    if (!OwnsForGood(call.World, call.Me(), shelf, item[key])) {
      // Paying comes before giving: a refused payment throws, and Ask undoes nothing that an
      // endpoint has already changed.
      call.World.Pay(call.Me(), item["sc"]);
      Give(call.World, call.Me(), shelf, item[key], 0);
    }
    return call.Signed(change);
  };
}

// Things that are used up, sold in packs.
Endpoint PackSale(const char* list, const char* shelf, Change change) {
  return [=](Call& call) {
    const Json& item = OnOffer(call, list, "id");
    // Throws for anything but 1 to 4, also for an absent "d", which reads as 0, and so before
    // money is taken. With d=2 the price named "7" is paid for 30 pieces.
    const Duration duration = ToDuration(call.Number("d"));
    call.World.Pay(call.Me(), item["sc"], duration.Name);
    Give(call.World, call.Me(), shelf, item["id"], duration.Pieces);
    return call.Signed(change);
  };
}

// Asks no price, but the weapon must already be the player's.
Json CompleteWeapon(Call& call) {
  const int weapon = call.Number("id");
  if (call.Me().Owned("we", weapon) == nullptr) {
    throw Refused{Error::ItemNotFound};
  }
  GiveBuiltInParts(call.World, call.Me(), weapon);
  return call.Signed(Change::BuyWeaponPart);
}

Json RentEnhancer(Call& call) {
  const Json& item = OnOffer(call, "enhancers", "e_id");
  const Duration duration = ToDuration(call.Number("dur"));
  call.World.Pay(call.Me(), item["sc"], duration.Name);
  // Here the duration counts as seconds: dur=1 gives 86460, a day and a minute.
  Give(call.World, call.Me(), "en", item["e_id"], duration.Seconds);
  return Json::object();
}

// Wears and weapons for the price of those that the player lacks.
Json BuySet(Call& call) {
  struct Kind {
    const char* List;
    const char* Shelf;
  };
  // Keyed by the "it" of a set's items. For another value at() throws before anything is paid, and
  // Ask answers with Error::System.
  static const std::map<int, Kind> KINDS = {{1, {"weapons", "we"}}, {3, {"wears", "wr"}}};
  const Json* set = call.World.Goods.Find("sets", "id", call.Number("id"));
  if (set == nullptr) {
    throw Refused{Error::ItemNotFound};
  }
  std::vector<std::pair<const char*, int>> missing;
  Json price = Json::object();
  // The row keeps its items as JSON inside a string, hence the second parse.
  for (const Json& item : Json::parse((*set)["items"].get<std::string>())) {
    const Kind& kind = KINDS.at(item["it"]);
    const int id = item["id"];
    if (call.Me().Owned(kind.Shelf, id) == nullptr) {
      missing.emplace_back(kind.Shelf, id);
      for (const auto& [name, amount] : call.World.Goods.Get(kind.List, "w_id", id).at("sc").items()) {
        // Sums each currency by itself: two missing items at 100 and 50 under the same name make
        // 150 there.
        price[name] = price.value(name, 0) + amount.get<int>();
      }
    }
  }
  // One payment for the whole sum, after all items were looked up, so that a refusal leaves the
  // player with no part of the set.
  call.World.Pay(call.Me(), price);
  for (const auto& [shelf, id] : missing) {
    Give(call.World, call.Me(), shelf, id, 0);
  }
  return Json::object();
}

// Each number in the query replaces the member of the same name.
void Take(const Call& call, Json& target) {
  for (const auto& [name, value] : call.Query) {
    // Names that the target lacks are passed over, so a request can't add members. Text that isn't
    // a number is stored as 0.
    if (target.contains(name)) {
      target[name] = call.Number(name);
    }
  }
}

Endpoint KitChange(const char* part, Change change) {
  return [=](Call& call) {
    for (Json& kit : call.Me()["ukit"][part]) {
      if (kit["sid"] == call.Number("sid")) {
        // The query's "sid" is written as well, but it equals the one just compared, so the kit
        // keeps its number.
        Take(call, kit);
        return call.Signed(change);
      }
    }
    throw Refused{Error::ItemNotFound};
  };
}

// Owned points into the player's own data, so the writes below change the weapon itself.
Json FitWeaponParts(Call& call) {
  Json* weapon = call.Me().Owned("we", call.Number("wid"));
  if (weapon == nullptr) {
    throw Refused{Error::ItemNotFound};
  }
  // All seven places are written each time. One that the request leaves out reads as 0: with s1=5
  // alone, s2 to s7 become 0.
  for (int place = 1; place <= 7; ++place) {
    const std::string key = "s" + std::to_string(place);
    (*weapon)[key] = call.Number(key);
  }
  return call.Signed(Change::SetWeaponPart);
}

Json BuyKit(Call& call) {
  constexpr int FIRST_PRICE = 60;  // the setting with the price of the second kit
  const int number = call.Number("sid");
  // Kits 2, 3 and 4 have their prices in settings 60, 61 and 62. Number 1 would lead to setting
  // 59, so the range is checked below even if a setting was found.
  const Json* setting = call.World.Goods.Find("settings", "i", FIRST_PRICE + number - 2);
  if (number < 2 || number > 4 || setting == nullptr) {
    throw Refused{};
  }
  Json& kits = call.Me()["ukit"];
  const auto isThis = [number](const Json& kit) { return kit["sid"] == number; };
  // The weapons stand for all parts, since the loop below adds a kit to every one of them. A kit
  // that is already there is neither paid nor added again, only signed.
  if (std::none_of(kits["we"].begin(), kits["we"].end(), isThis)) {
    const Json price = Json::parse((*setting)["v"].get<std::string>());
    call.World.Pay(call.Me(), {{"tPv", price.value("vcur", 0)}, {"tPr", price.value("rcur", 0)}});
    // It begins with what the last one before it holds, as in the client, so that it can be played with at once.
    for (Json& part : kits) {
      Json kit = part.at(0);
      // Finds the highest number below the new one, whatever the order. With kits 1 and 2, buying
      // 4 copies kit 2; with 1 and 4, buying 3 copies kit 1.
      for (const Json& other : part) {
        if (other["sid"] > kit["sid"] && other["sid"] < number) {
          kit = other;
        }
      }
      // The kit is a copy, so the new number leaves its model as it was.
      kit["sid"] = number;
      part.push_back(std::move(kit));
    }
  }
  return call.Signed(Change::BuyUserKit);
}

// Paths made here differ only in the change they sign; which members of "pr" are replaced depends
// on the query.
Endpoint ProfileChange(Change change) {
  return [change](Call& call) {
    Take(call, call.Me()["pr"]);
    return call.Signed(change);
  };
}

// Constructing this enters the paths in the table that Ask searches. Access stays at Players, so
// Ask turns away callers without a session before an endpoint uses Me().
const Endpoints SHOP({{"buy/bweap/", Sale("weapons", "w_id", "we", Change::BuyWeapon)},
                      {"buy/bwear/", Sale("wears", "w_id", "wr", Change::BuyWear)},
                      {"buy/bweapp/", Sale("weapon parts", "id", "wep", Change::BuyWeaponPart)},
                      {"buy/dweapp/", &CompleteWeapon},
                      {"buy/bks/", Sale("killstreaks", "i", "ks", Change::BuyKillstrike)},
                      {"buy/bgr/", PackSale("grenades", "gr", Change::BuyGrenade)},
                      {"buy/bbo/", PackSale("boosters", "bo", Change::BuyBooster)},
                      {"buy/benh/", &RentEnhancer},
                      {"buy/bassem/", &BuySet}});

const Endpoints KITS({{"ukit/swe/", KitChange("we", Change::UserKitSetWeapon)},
                      {"ukit/swr/", KitChange("wr", Change::UserKitSetWear)},
                      {"ukit/sgr/", KitChange("gr", Change::UserKitSetGrenade)},
                      {"ukit/sbo/", KitChange("bo", Change::UserKitSetBooster)},
                      {"ukit/sks/", KitChange("ks", Change::UserKitSetKillstrike)},
                      {"ukit/swep/", &FitWeaponParts},
                      {"ukit/bkit/", &BuyKit}});

const Endpoints PROFILE({{"pr/scid/", ProfileChange(Change::SetCard)},
                         {"pr/sfid/", ProfileChange(Change::SetFlag)},
                         {"pr/smed/", ProfileChange(Change::SetMedals)}});

}  // namespace
}  // namespace server
