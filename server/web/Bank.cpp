// The bank, blueprints, upgrades and abilities.
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "server/web/Web.h"

namespace server {
namespace {

// The item that the request's "id" names in a list of the catalogue. An unknown id is refused
// here, so the handlers below use the result without a test of their own.
const Json& Asked(const Call& call, const char* list, const char* key) {
  const Json* item = call.World.Goods.Find(list, key, call.Number("id"));
  if (item == nullptr) {
    throw Refused{Error::ItemNotFound};
  }
  return *item;
}

// ---- bank

Json BuyMoney(Call& call) {
  const Json& pack = Asked(call, "currency packs", "i");
  call.World.Pay(call.Me(), pack["sc"]);
  Give(call.World, call.Me(), "vcur", 0, pack["rsc"].value("tPv", 0));
  Give(call.World, call.Me(), "rcur", 0, pack["rsc"].value("tPr", 0));
  return {{"code", 0}};
}

Json BuyPremium(Call& call) {
  const Json& offer = Asked(call, "premium", "i");
  // The request sends the number of a duration. Its name picks the price within the offer, its
  // seconds are what he gets; a number that comes to no seconds is refused before he pays.
  const Duration duration = ToDuration(call.Number("dur"));
  if (duration.Seconds == 0) {
    throw Refused{};
  }
  call.World.Pay(call.Me(), offer["sc"], duration.Name);
  Give(call.World, call.Me(), "premium", 0, duration.Seconds);
  return {{"dur", duration.Seconds}};
}

// What he has already becomes its price, for as much as the pack's own price leaves beside its money: nobody earns by
// buying what he has.
Json BuyPack(Call& call) {
  static const Kinds KINDS = {{1, "we"},  {3, "wr"},  {5, "bp"},    {7, "gr"},    {8, "wep"},  {9, "bo"},
                              {10, "ks"}, {11, "cd"}, {20, "vcur"}, {21, "rcur"}, {22, "pcur"}};
  const Catalogue& goods = call.World.Goods;
  const Json& pack = Asked(call, "item packs", "i");
  Json& bought = call.Me()["packs"];
  int refund = 0;
  // A pack is sold once. When it is asked for again, nothing is paid or given, and the answer is
  // signed all the same with a refund of 0.
  if (std::find(bought.begin(), bought.end(), pack["i"]) == bought.end()) {
    Json items = Json::parse(pack["il"].get<std::string>());
    // Sorts the list into what he lacks, which comes first, and what he has for good, which begins
    // at "owned". The first part is given, the second is refunded.
    const auto owned = std::stable_partition(items.begin(), items.end(), [&call](const Json& item) {
      return !OwnsForGood(call.World, call.Me(), KINDS.at(item["it"]), item["id"]);
    });
    // He lacks nothing of it, so there is nothing to sell; this must be known before he pays.
    if (owned == items.begin()) {
      throw Refused{Error::ItemNotFound};
    }
    call.World.Pay(call.Me(), pack["sc"]);
    bought.push_back(pack["i"]);
    // The most that can be refunded, in credits. A pack worth 100 credits with 30 "vcur" in it
    // leaves 70: if he has things worth 90 already, he gets back 70, not 90.
    int most = InCredits(goods, pack["sc"]);
    for (auto item = items.begin(); item != owned; ++item) {
      const std::string shelf = KINDS.at((*item)["it"]);
      const int amount = (*item)["v"];
      Give(call.World, call.Me(), shelf, (*item)["id"], shelf == "we" ? 0 : amount);
      most -= shelf == "vcur" ? amount : shelf == "rcur" ? InCredits(goods, {{"tPr", amount}}) : 0;
    }
    for (auto item = owned; item != items.end(); ++item) {
      refund += PriceOf(goods, KINDS.at((*item)["it"]), (*item)["id"]);
    }
    // When the pack holds more money than it costs, "most" is negative. The inner max keeps the
    // upper bound from falling below the lower one, which std::clamp doesn't allow.
    refund = std::clamp(refund, 0, std::max(most, 0));
    Give(call.World, call.Me(), "vcur", 0, refund);
  }
  Json answer = call.Signed(Change::BuyBankPackage);
  answer["d"]["mon"] = {{"vcur", refund}, {"rcur", 0}, {"pcur", 0}};
  return answer;
}

// ---- blueprints

Json BuyBlueprints(Call& call) {
  // The request's "d" is looked up twice: here for the number of pieces, and as a duration's
  // number for the name of the price. So 2 means 50 pieces at the price that ToDuration(2) names.
  static const std::map<int, int> PIECES = {{1, 10}, {2, 50}, {3, 100}};
  const Json& blueprint = Asked(call, "blueprints", "i");
  const int number = call.Number("d");
  if (!PIECES.contains(number)) {
    throw Refused{};
  }
  call.World.Pay(call.Me(), blueprint["sc"], ToDuration(number).Name);
  Give(call.World, call.Me(), "bp", blueprint["i"], PIECES.at(number));
  return {{"code", 0}};
}

// How many he has; refused when these are too few.
Json& Blueprints(Call& call, int id, int needed) {
  Json* owned = call.Me().Owned("bp", id);
  // A count below 1 must be refused here: UseBlueprints subtracts what it is given, so -5 would
  // add five pieces.
  if (needed < 1 || owned == nullptr || owned->value("cnt", 0) < needed) {
    throw Refused{Error::ItemNotFound};
  }
  return (*owned)["cnt"];
}

void UseBlueprints(Call& call, int id, int count) {
  Add(Blueprints(call, id, count), -count);
}

Json CraftBlueprint(Call& call) {
  constexpr int WEAPON = 1;
  const Json& blueprint = Asked(call, "blueprints", "i");
  const Json* owned = call.Me().Owned("bp", blueprint["i"]);
  const char* shelf = blueprint["it"] == WEAPON ? "we" : "wr";
  // The pieces are counted, and a thing that he has for good is refused, before he pays. One that
  // is only lent to him can still be crafted.
  if (owned == nullptr || owned->value("cnt", 0) < blueprint["cnt"] ||
      OwnsForGood(call.World, call.Me(), shelf, blueprint["iid"])) {
    throw Refused{Error::ItemNotFound};
  }
  call.World.Pay(call.Me(), blueprint["csc"]);
  UseBlueprints(call, blueprint["i"], blueprint["cnt"]);
  Give(call.World, call.Me(), shelf, blueprint["iid"], 0);
  return call.Signed(Change::CraftBlueprint);
}

Json SellBlueprints(Call& call) {
  const Json& blueprint = Asked(call, "blueprints", "i");
  const int count = call.Number("cnt");
  // The pieces go first: this refuses a count that he hasn't got, so what is paid out below is for
  // pieces that were really taken.
  UseBlueprints(call, blueprint["i"], count);
  // The empty key marks experience, which stands in the blueprint's own "se" and not among its
  // prices. A purse that the blueprint doesn't mention gets 0.
  for (const auto& [key, purse] :
       {std::pair("tPv", "vcur"), std::pair("tPr", "rcur"), std::pair("tPb", "bcur"), std::pair("", "experience")}) {
    const int each = *key == '\0' ? blueprint.value("se", 0) : blueprint["ssc"].value(key, 0);
    Give(call.World, call.Me(), purse, 0, each * count);
  }
  SendSave(call.World, call.Me());  // he may have reached a level
  return Json::object();
}

// ---- upgrades

struct Chain {
  // The catalogue's list of steps; each leads from one thing to the next.
  const char* List;
  const char* From;  // keys of the source and the reward
  const char* To;
  // Names the place in the inventory and also the kits in "ukit".
  const char* Shelf;
  Change Signed;
};

// The new thing takes the old one's place in the inventory, with what is fitted to it, and in the kits. He has paid for
// it: it stays his, also when the old one, or one like the new, was only lent to him.
void Replace(Call& call, const Chain& chain, int from, int to) {
  // An entry that has the new id already is removed first, so that the id occurs once. This can
  // move the other entries: the old one is looked up only afterwards, and callers must not use a
  // reference into this shelf after the call.
  Json& shelf = call.Me()["inventory"][chain.Shelf];
  shelf.erase(std::remove_if(shelf.begin(), shelf.end(), [to](const Json& thing) { return thing["id"] == to; }),
              shelf.end());
  Json& thing = *call.Me().Owned(chain.Shelf, from);
  thing["id"] = to;
  thing.erase("eD");
  for (Json& kit : call.Me()["ukit"][chain.Shelf]) {
    for (auto& [place, thing] : kit.items()) {
      // "sid" is the kit's own number and not a thing's id, so it stays even if it happens to
      // equal the old id.
      if (place != "sid" && thing == from) {
        thing = to;
      }
    }
  }
}

// Makes the handler for one chain. It keeps a copy of the chain, because the table at the end
// passes temporaries.
Endpoint Upgrade(const Chain& chain) {
  return [chain](Call& call) {
    for (const Json& step : call.World.Goods.List(chain.List)) {
      if (step["u_id"] != call.Number("id") || step["lvl"] != call.Number("lvl")) {
        continue;
      }
      Json* owned = call.Me().Owned(chain.Shelf, step[chain.From]);
      // A thing whose upgrade is under way, or whose rent is over, can't be upgraded. The break
      // leads to the refusal below the loop.
      if (owned == nullptr || owned->value("u_id", 0) != 0 || IsRentOver(call.World, *owned)) {
        break;
      }
      if (step.contains("bid")) {
        Blueprints(call, step["bid"], step["bcn"]);  // before he pays
      }
      call.World.Pay(call.Me(), step.value("sc", Json::object()));
      if (step.contains("bid")) {
        UseBlueprints(call, step["bid"], step["bcn"]);
      }
      // A step with a time only marks the thing: 10 minutes set "u_eD" to 600 seconds from now,
      // and FinishUpgrade makes the exchange later. A step without one exchanges it at once.
      if (const int minutes = step.value("tm", 0); minutes > 0) {
        (*owned)["u_id"] = step["u_id"];
        (*owned)["u_eD"] = call.World.Now() + minutes * 60;
      } else {
        Replace(call, chain, step[chain.From], step[chain.To]);
      }
      return call.Signed(chain.Signed);
    }
    throw Refused{Error::ItemNotFound};
  };
}

const Chain KILLSTREAKS = {"killstreak upgrades", "sid", "rid", "ks", Change::BuyKillstrikeUpgrade};

// The killstreak that is being upgraded.
Json& Upgrading(Call& call) {
  Json* owned = call.Me().Owned("ks", call.Number("id"));
  if (owned == nullptr || owned->value("u_id", 0) == 0) {
    throw Refused{Error::ItemNotFound};
  }
  return *owned;
}

// What the rest of an upgrade's time costs, in gold.
int PriceOfHaste(double seconds) {
  // The formulas meet at their limits: 1 at a minute, 12 at an hour, 150 at a day. Two hours cost
  // 3600 / 600 + 12 = 18, two days 86400 / 1152 + 150 = 225. Nothing is asked when no time is
  // left.
  double price = 0;
  if (seconds > 86400) {
    price = (seconds - 86400) / 1152 + 150;
  } else if (seconds > 3600) {
    price = (seconds - 3600) / 600 + 12;
  } else if (seconds > 60) {
    price = (seconds - 60) * 11 / 3540 + 1;
  } else if (seconds > 0) {
    price = 1;
  }
  return static_cast<int>(std::lrint(price));
}

Json FinishUpgrade(Call& call) {
  Json& owned = Upgrading(call);
  const int from = owned["id"];
  const Json& step = call.World.Goods.Get(KILLSTREAKS.List, KILLSTREAKS.From, from);
  const std::int64_t left = owned["u_eD"].get<std::int64_t>() - call.World.Now();
  int price = 0;
  if (call.Number("frc") == 1) {
    // With the added second, an upgrade that ends at this very moment still costs 1; from one
    // second later it is free.
    price = PriceOfHaste(static_cast<double>(left + 1));
    call.World.Pay(call.Me(), {{"tPr", price}});
  } else if (left > 0) {
    throw Refused{};
  }
  // The marks are cleared before the exchange, since Replace may move the entries and "owned"
  // would then no longer be this one.
  owned["u_id"] = 0;
  owned["u_eD"] = 0;
  Replace(call, KILLSTREAKS, from, step[KILLSTREAKS.To]);
  Json answer = call.Signed(Change::UpgradeItemComplete);
  answer["cst"] = price;
  return answer;
}

Json ShortenUpgrade(Call& call) {
  constexpr int MINUTES = 90;  // the setting that tells the client
  Json& owned = Upgrading(call);
  // The setting is in minutes: "30" takes off 1800 seconds. The end may fall into the past, which
  // FinishUpgrade takes as done.
  owned["u_eD"] = owned["u_eD"].get<std::int64_t>() - std::stoi(call.World.Goods.Setting(MINUTES)) * 60;
  return {{"u_eD", owned["u_eD"]}};
}

// ---- abilities

Json BuyAbility(Call& call) {
  Json& own = call.Me()["abilities"];
  const int id = call.Number("id");
  auto known = std::find_if(own.begin(), own.end(), [id](const Json& ability) { return ability["i"] == id; });
  // The server works out the level itself, one above his own, or 1 for a new ability. After the
  // last level no step matches, and the purchase is refused.
  const int level = known == own.end() ? 1 : (*known)["l"].get<int>() + 1;
  for (const Json& step : call.World.Goods.List("abilities")) {
    if (step["i"] == id && step["l"] == level) {
      call.World.Pay(call.Me(), step["sc"]);
      if (known == own.end()) {
        own.push_back({{"i", id}, {"l", level}});
      } else {
        (*known)["l"] = level;
      }
      return Json::object();
    }
  }
  throw Refused{Error::ItemNotFound};
}

const Endpoints BANK({{"buy/bmon/", &BuyMoney},
                      {"buy/bprem/", &BuyPremium},
                      {"buy/bpack/", &BuyPack},
                      {"buy/bbp/", &BuyBlueprints},
                      {"buy/cbp/", &CraftBlueprint},
                      {"pl/sebp/", &SellBlueprints},
                      {"buy/babil/", &BuyAbility}});

const Endpoints UPGRADES({{"buy/bweapupg/",
                           Upgrade({"weapon upgrades", "w_id", "rw_id", "we", Change::BuyWeaponUpgrade})},
                          {"buy/bwearupg/", Upgrade({"wear upgrades", "w_id", "rw_id", "wr", Change::BuyWearUpgrade})},
                          {"buy/bkillupg/", Upgrade(KILLSTREAKS)},
                          {"upg/cks/", &FinishUpgrade},
                          {"upg/ads/", &ShortenUpgrade}});

}  // namespace
}  // namespace server
