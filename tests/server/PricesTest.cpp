#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <string>

#include "server/Catalogue.h"

namespace {

using server::Json;

// What an average battle pays without premium, as measured. How often its player falls, and how much health he mends, are
// estimates.
constexpr double BATTLE_INCOME = 219;
constexpr double LIVES = 12;
constexpr double MENDED_HEALTH = 600;

constexpr int HIGHEST_LEVEL = 30;
constexpr int PIECES = 10;

// Whether the prices go together. All in credits.
class PricesTest : public testing::Test {
 protected:
  double Price(const Json& price, const std::string& duration = "") const {
    return price.value("t" + duration + "v", 0.0) + GoldWorth() * price.value("t" + duration + "r", 0.0);
  }
  // By the smallest pack of the bank.
  double GoldWorth() const {
    const Json& pack = _goods.List("currency packs").at(0);
    return pack["rsc"]["tPv"].get<double>() / pack["sc"]["tPr"].get<double>();
  }
  // What the shop takes for one, for a day of what is rented, or for all blueprints that it is made of.
  double WorthOf(const char* list, const char* key, int id) const {
    const Json& item = _goods.Get(list, key, id);
    if (!item.contains("sc")) {
      for (const Json& blueprint : _goods.List("blueprints")) {
        if (blueprint["it"] == (std::string(list) == "weapons" ? 1 : 3) && blueprint["iid"] == id) {
          return blueprint["cnt"].get<double>() * Price(blueprint["sc"], "1") / PIECES;
        }
      }
      return 0;
    }
    const double packOrDay = Price(item["sc"], "1");
    const bool isByThePiece =
        std::string(list) == "grenades" || std::string(list) == "boosters" || std::string(list) == "blueprints";
    return packOrDay > 0 ? packOrDay / (isByThePiece ? PIECES : 1) : Price(item["sc"], "P");
  }

  const server::Catalogue _goods{"content/Server"};
};

// With a grenade in each life, and always mended.
TEST_F(PricesTest, WhoUsesHisSuppliesKeepsHalfOfWhatABattlePays) {
  for (int level = 1; level <= HIGHEST_LEVEL; ++level) {
    double grenades = 0;
    for (const Json& grenade : _goods.List("grenades")) {
      if (grenade["nlvl"] <= level) {
        grenades = std::max(grenades, LIVES * WorthOf("grenades", "id", grenade["id"]));
      }
    }
    double boosters = 0;
    for (const Json& booster : _goods.List("boosters")) {
      if (booster["nlvl"] <= level) {
        boosters =
            std::max(boosters, MENDED_HEALTH / booster["bv"].get<double>() * WorthOf("boosters", "id", booster["id"]));
      }
    }
    EXPECT_LE(grenades + boosters, BATTLE_INCOME / 2) << "level " << level;
  }
}

// What it adds to ten battles a day.
TEST_F(PricesTest, PremiumPaysForItself) {
  const double factor = _goods.Get("battle rewards", "t", 0)["5"];
  const Json& price = _goods.List("premium").at(0)["sc"];
  for (const auto& [duration, days] : {std::pair("1", 1), {"7", 7}, {"30", 30}}) {
    EXPECT_LE(Price(price, duration), days * 10 * (factor - 1) * BATTLE_INCOME) << duration;
  }
}

TEST_F(PricesTest, AChestHoldsItsPriceInGoodsAndMuchLessInMoney) {
  const auto worthOf = [this](const Json& drop) {
    struct Shelf {
      const char* List;
      const char* Key;
    };
    static const std::map<int, Shelf> SHELVES = {
        {10, {"enhancers", "e_id"}}, {12, {"weapon parts", "id"}}, {18, {"boosters", "id"}},  {19, {"cards", "i"}},
        {20, {"blueprints", "i"}},   {21, {"blueprints", "i"}},    {22, {"weapons", "w_id"}}, {23, {"wears", "w_id"}},
        {24, {"grenades", "id"}},    {26, {"killstreaks", "i"}}};
    constexpr int ENHANCER = 10;
    constexpr int DAY = 86400;
    const auto shelf = SHELVES.find(drop["t"]);
    const double amount = (drop["from"].get<double>() + drop["to"].get<double>()) / 2;
    return shelf == SHELVES.end()
               ? 0
               : amount / (drop["t"] == ENHANCER ? DAY : 1) * WorthOf(shelf->second.List, shelf->second.Key, drop["i"]);
  };
  for (const Json& chest : _goods.List("chests")) {
    const double price = chest.contains("sc") ? Price(chest["sc"], "P") : 0;
    if (chest["iS"] != 1 || price == 0) {
      continue;  // for keys, which nobody can buy
    }
    double weights = 0;
    double money = 0;
    double goods = 0;
    for (const Json& drop : _goods.List("chest pools")) {
      if (drop["pool"] == chest["pool"]) {
        constexpr int CREDITS = 1;
        constexpr int GOLD = 2;
        const double weight = drop["weight"];
        const double amount = (drop["from"].get<double>() + drop["to"].get<double>()) / 2;
        weights += weight;
        money += weight * amount * (drop["t"] == CREDITS ? 1 : drop["t"] == GOLD ? GoldWorth() : 0);
        goods += weight * worthOf(drop);
      }
    }
    const double things = chest["things"];
    EXPECT_GE(things * (money + goods) / weights, price) << chest;
    EXPECT_LE(things * money / weights, price / 2) << chest;
  }
}

}  // namespace
