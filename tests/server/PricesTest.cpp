/*
 * Checks that prices, rewards and chests in the catalogue fit together, so that a content change
 * that upsets the economy fails here. Amounts are compared in credits: Price adds the gold part of
 * a price at the rate of GoldWorth, and WorthOf finds an item in its list and prices one piece. On
 * these rest a simulated player who buys things level by level, and comparisons of supplies,
 * premium, season steps, chests and packs with what battles bring or what an offer costs. Entries
 * are raw Json with short keys, and a kind number can mean different things in different lists.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <map>
#include <set>
#include <string>

#include "server/Gifts.h"
#include "tests/support/ChangedLists.h"

namespace {

using server::Json;

// What an average battle brings without premium, and what somebody uses up in it who throws a grenade at each enemy in
// reach and mends himself as often as he can. All measured in played battles.
constexpr double BATTLE_INCOME = 290;
constexpr double BATTLE_EXPERIENCE = 1150;
constexpr double GRENADES = 15;
constexpr double MENDED_HEALTH = 510;

constexpr int HIGHEST_LEVEL = 30;

// Whether the prices go together. All in credits.
class PricesTest : public testing::Test {
 protected:
  // What is bought once and for good.
  struct Thing {
    // Made of the list and the id, such as weapons41, so that an upgrade can refer to the thing it
    // improves.
    std::string Name;
    std::string Plain;  // of an upgrade: what it improves
    int Level;
    double Price;
  };

  // The key is t, the duration, and v for credits or r for gold: P gives tPv and tPr, 7 gives t7v
  // and t7r. A missing part counts as 0. The gold rate is looked up even for a price in credits
  // alone, so the bank must have a pack.
  double Price(const Json& price, const std::string& duration = "P") const {
    return price.value("t" + duration + "v", 0.0) + GoldWorth() * price.value("t" + duration + "r", 0.0);
  }
  // By the smallest pack of the bank.
  double GoldWorth() const {
    // Credits received over gold paid: a pack of 500 credits for 10 gold would make one gold worth
    // 50.
    const Json& pack = _goods.List("currency packs").at(0);
    return pack["rsc"]["tPv"].get<double>() / pack["sc"]["tPr"].get<double>();
  }
  // Null when no blueprint makes the item. Kind 0 is for the lists other than weapons and wears.
  // The pointer leads into _goods and lasts as long as it does.
  const Json* BlueprintOf(const std::string& list, int id) const {
    constexpr int WEAPON = 1;
    constexpr int WEAR = 3;
    const int kind = list == "weapons" ? WEAPON : list == "wears" ? WEAR : 0;
    const auto& blueprints = _goods.List("blueprints");
    const auto found = std::find_if(blueprints.begin(), blueprints.end(),
                                    [&](const Json& each) { return each["it"] == kind && each["iid"] == id; });
    return found == blueprints.end() ? nullptr : &*found;
  }
  // What the shop takes for one. A blueprint is worth its share of what it makes; what no window sells, nothing.
  double WorthOf(const std::string& list, int id) const {
    // Calls itself once, for the item that is made. If 20 blueprints make a weapon of 4000
    // credits, each is worth 200.
    if (list == "blueprints") {
      const Json& blueprint = _goods.Get("blueprints", "i", id);
      return WorthOf(blueprint["it"] == 1 ? "weapons" : "wears", blueprint["iid"]) / blueprint["cnt"].get<double>();
    }
    // KEYS.at throws for a list that has no entry there, so a newly priced list needs one.
    const Json& item = _goods.Get(list, KEYS.at(list), id);
    constexpr double PIECES = 10;  // in the smallest pack
    // Supplies are priced by the pack, under duration 1: a pack for 200 credits makes one piece
    // worth 20. Other things have a price for good.
    const bool isUsedUp = list == "grenades" || list == "boosters";
    return !item.contains("sc") ? 0 : isUsedUp ? Price(item["sc"], "1") / PIECES : Price(item["sc"]);
  }
  std::vector<Thing> ThingsForCredits() const {
    std::vector<Thing> things;
    // What has no price in credits for good, such as a thing for gold alone, is left out.
    const auto add = [&things](const std::string& name, const std::string& plain, const Json& item) {
      if (item.contains("sc") && item["sc"].contains("tPv")) {
        things.push_back({name, plain, item["nlvl"], item["sc"]["tPv"]});
      }
    };
    for (const std::string list : {"weapons", "weapon parts", "wears", "killstreaks"}) {
      for (const Json& item : _goods.List(list)) {
        constexpr int SHOP = 1;
        const int id = item[KEYS.at(list)];
        // What can be made from blueprints doesn't count as a purchase.
        if (item["ena"] == SHOP && BlueprintOf(list, id) == nullptr) {
          add(list + std::to_string(id), "", item);
        }
      }
    }
    // The names are built as above, so they meet: an upgrade from weapon 41 to 141 has the Plain
    // weapons41, which is the weapon's own Name, and a further step can start from weapons141. The
    // ids must be numbers, as dump would put a text in quotes.
    for (const auto& [list, from, to] : {std::tuple<std::string, const char*, const char*>("weapon", "w_id", "rw_id"),
                                         {"wear", "w_id", "rw_id"},
                                         {"killstreak", "sid", "rid"}}) {
      for (const Json& step : _goods.List(list + " upgrades")) {
        add(list + "s" + step[to].dump(), list + "s" + step[from].dump(), step);
      }
    }
    return things;
  }
  double RewardOf(int level) const {
    double credits = 0;
    // The rewards are Json text inside the entry, hence the second parse. Only kind 1, the
    // credits, counts.
    for (const Json& reward : Json::parse(_goods.Get("level rewards", "l", level)["i"].get<std::string>())) {
      credits += reward["it"] == 1 ? reward["v"].get<double>() : 0;
    }
    return credits;
  }
  // A running total, so what one level takes is the difference between two neighbours.
  double ExperienceFor(int level) const { return _goods.Get("levels", "l", level)["e"]; }

  static const std::map<std::string, std::string> KEYS;
  // The folder is relative, so the tests must be run from the folder that holds content.
  const server::Catalogue _goods{"content/Server"};
};
const std::map<std::string, std::string> PricesTest::KEYS = {{"weapons", "w_id"}, {"weapon parts", "id"},
                                                             {"wears", "w_id"},   {"killstreaks", "i"},
                                                             {"grenades", "id"},  {"boosters", "id"}};

TEST_F(PricesTest, WhoUsesHisSuppliesKeepsHalfOfWhatABattlePays) {
  for (int level = 1; level <= HIGHEST_LEVEL; ++level) {
    double grenades = 0;
    // The dearest grenade and, below, the dearest way of mending that the level allows are added
    // up, which is the worst case for the purse.
    for (const Json& grenade : _goods.List("grenades")) {
      if (grenade["nlvl"] <= level) {
        grenades = std::max(grenades, GRENADES * WorthOf("grenades", grenade["id"]));
      }
    }
    double boosters = 0;
    for (const Json& booster : _goods.List("boosters")) {
      if (booster["nlvl"] <= level) {
        // Boosters that mend 100 each would be needed 5.1 times for 510 health. Fractions are
        // kept, since all of this is an average.
        boosters = std::max(boosters, MENDED_HEALTH / booster["bv"].get<double>() * WorthOf("boosters", booster["id"]));
      }
    }
    EXPECT_LE(grenades + boosters, BATTLE_INCOME / 2) << "level " << level;
  }
}

// Who buys no supplies, and always the cheapest thing that he lacks, is the first to run out of things.
TEST_F(PricesTest, TheNextThingIsAlwaysThreeToFifteenBattlesAway) {
  const std::vector<Thing> things = ThingsForCredits();
  std::set<std::string> owned;
  double purse = _goods.NewPlayer().at("info")["vcur"];
  const auto next = [&](int level) {
    // The price stays infinite when nothing is left to buy. That stops the buying below and then
    // fails the upper bound.
    Thing cheapest{.Price = std::numeric_limits<double>::infinity()};
    for (const Thing& thing : things) {
      // An upgrade is on offer only once the thing it improves is owned. Of equal prices the first
      // in the list wins.
      if (thing.Level <= level && thing.Price < cheapest.Price && !owned.contains(thing.Name) &&
          (thing.Plain.empty() || owned.contains(thing.Plain))) {
        cheapest = thing;
      }
    }
    return cheapest;
  };
  for (int level = 1; level <= HIGHEST_LEVEL; ++level) {
    Thing thing = next(level);
    // Asks anew after each purchase, because what was just bought may open a cheap upgrade. In the
    // end thing is the cheapest one that the purse can't pay.
    for (; thing.Price <= purse; thing = next(level)) {
      owned.insert(thing.Name);
      purse -= thing.Price;
    }
    // The bounds are 870 and 4350 credits, and they hold for the whole price, not for what the
    // purse still lacks.
    EXPECT_GE(thing.Price, 3 * BATTLE_INCOME) << thing.Name << " at level " << level;
    EXPECT_LE(thing.Price, 15 * BATTLE_INCOME) << thing.Name << " at level " << level;
    EXPECT_TRUE(std::ranges::any_of(things, [level](const Thing& each) { return each.Level == level; })) << level;
    if (level < HIGHEST_LEVEL) {
      // A level that takes 2300 experience means 2 battles and 580 credits, plus the reward for
      // reaching the next level. What the purse still holds is carried over.
      const double battles = (ExperienceFor(level + 1) - ExperienceFor(level)) / BATTLE_EXPERIENCE;
      purse += battles * BATTLE_INCOME + RewardOf(level + 1);
    }
  }
}

// What it adds to ten battles a day.
TEST_F(PricesTest, PremiumPaysForItself) {
  // With a factor of 1.5, ten battles would add 10 * 0.5 * 290 = 1450 credits, and one day of
  // premium could cost no more than that.
  const double factor = _goods.Get("battle rewards", "t", 0)["5"];
  const Json& price = _goods.List("premium").at(0)["sc"];
  for (const auto& [duration, days] : {std::pair("1", 1), {"7", 7}, {"30", 30}}) {
    EXPECT_LE(Price(price, duration), days * 10 * (factor - 1) * BATTLE_INCOME) << duration;
  }
}

TEST_F(PricesTest, ASeasonPaysItsPriceForAThingThatThePlayerHas) {
  // Kinds that are paid out in vO when the player already has the thing. An empty list name means
  // that there is no shop price to compare with, so only the minimum of 500 applies.
  static const std::map<int, std::string> ONCE = {{12, "weapon parts"}, {19, ""},      {21, ""},
                                                  {22, "weapons"},      {23, "wears"}, {26, "killstreaks"}};
  for (const Json& step : _goods.List("season steps")) {
    if (const auto list = ONCE.find(step["vT"]); list != ONCE.end()) {
      const double price = list->second.empty() ? 0 : WorthOf(list->second, step["v"]);
      EXPECT_GE(step.value("vO", 0), 500) << step;
      EXPECT_TRUE(price == 0 || price == step["vO"]) << step;
    }
  }
}

// For what is given back of a pack.
TEST(GoldTest, IsWorthWhatTheFirstPackOfCreditsGivesForIt) {
  const auto worthOfNinety = [](const std::string& folder, const std::vector<std::string>& changes) {
    return server::InCredits(server::Catalogue(folder, changes), {{"tPr", 90}, {"tPv", 1}});
  };
  // 90 gold at 50 credits each, and the one credit that the price has besides.
  EXPECT_EQ(worthOfNinety("content/Server", {}), 4501);
  // A pack that costs no gold gives no rate, so another sets it: 5000 / 90 is about 55.6 credits
  // for one gold.
  EXPECT_EQ(worthOfNinety("content/Server", {"currency packs/1/cost=0 gold"}), 5001);
  const test::ChangedLists without({test::ChangedLists::Empty("Bank.txt", "currency packs")});
  // Without any pack gold counts for nothing, and only the one credit is left.
  EXPECT_EQ(worthOfNinety(without.Folder(), {}), 1);
}

struct Contents {
  double Money = 0;
  double Goods = 0;
};

TEST_F(PricesTest, ChestsAndPacksHoldTheirPriceInGoodsAndMuchLessInMoney) {
  // An offer for 1000 credits must hold 1000 or more in all, but at most 500 of it in money.
  const auto expectWorth = [](const Contents& contents, double price, const Json& offer) {
    EXPECT_GE(contents.Money + contents.Goods, price) << offer;
    EXPECT_LE(contents.Money, price / 2) << offer;
  };
  // Gold counts as money, at its worth in credits. The empty list name that find gives for an
  // unknown kind adds nothing, so such contents can't help an offer to reach its price.
  const auto add = [this](Contents& contents, const std::string& list, int id, double amount) {
    if (list == "credits" || list == "gold") {
      contents.Money += amount * (list == "gold" ? GoldWorth() : 1);
    } else if (!list.empty()) {
      contents.Goods += amount * WorthOf(list, id);
    }
  };
  const auto find = [](const std::map<int, std::string>& lists, const Json& kind) {
    const auto found = lists.find(kind);
    return found == lists.end() ? "" : found->second;
  };

  // These kinds differ from those in PACKED below: 1 is credits in a chest but weapons in a pack.
  static const std::map<int, std::string> DROPS = {
      {1, "credits"},     {2, "gold"},     {12, "weapon parts"}, {18, "boosters"}, {20, "blueprints"},
      {21, "blueprints"}, {22, "weapons"}, {23, "wears"},        {24, "grenades"}, {26, "killstreaks"}};
  for (const Json& chest : _goods.List("chests")) {
    const double price = chest.contains("sc") ? Price(chest["sc"]) : 0;
    if (chest["iS"] != 1 || price == 0) {
      continue;  // for keys, which nobody can buy
    }
    Contents contents;
    // Has the default seed and is made anew for each chest, so the draws are the same in every run
    // and don't depend on the chests before.
    std::mt19937 dice;
    constexpr int OPENED = 5000;
    for (int i = 0; i < OPENED; ++i) {
      for (const Json* drop : server::DrawFrom(_goods, chest, dice)) {
        // The middle of the range, averaged over all openings: a drop of 100 to 300 that comes in
        // 1000 of the 5000 adds 200 * 1000 / 5000 = 40, or 120 if the offer holds three chests.
        const double amount = ((*drop)["from"].get<double>() + (*drop)["to"].get<double>()) / 2;
        add(contents, find(DROPS, (*drop)["t"]), (*drop)["i"], amount * chest.value("chests", 1) / OPENED);
      }
    }
    expectWorth(contents, price, chest);
  }

  static const std::map<int, std::string> PACKED = {{1, "weapons"},      {3, "wears"},        {5, "blueprints"},
                                                    {7, "grenades"},     {8, "weapon parts"}, {9, "boosters"},
                                                    {10, "killstreaks"}, {20, "credits"},     {21, "gold"}};
  for (const Json& pack : _goods.List("item packs")) {
    Contents contents;
    for (const Json& item : Json::parse(pack["il"].get<std::string>())) {
      add(contents, find(PACKED, item["it"]), item["id"], item["v"]);
    }
    expectWorth(contents, Price(pack["sc"]), pack);
  }
}

}  // namespace
