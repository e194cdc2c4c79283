/*
 * Adds goods to a player's account and tells what they are worth. Give is where the others end up:
 * chests, credits and built-in parts call it, and it sorts what it gets by shelf into experience,
 * a time, a balance or an inventory entry. For a weapon, an "eD" of 0 or none means owned for
 * good, and a higher one is the end of a rent; the checks on ownership go by that. Give marks the
 * world as changed, so its callers needn't.
 */
#include "server/Gifts.h"

#include <random>

namespace server {
namespace {

constexpr int NEW_LEVEL_EVENT = 10;
// In place of something that the player owns already.
constexpr int CONSOLATION_CREDITS = 400;

// By the "t" of a thing in a chest. 22 and 25 share a shelf, but OpenChest gives the first for
// good and the second for a time.
const Kinds DROPS = {{1, "vcur"}, {2, "rcur"}, {3, "experience"}, {4, "pcur"}, {10, "en"},
                     {12, "wep"}, {18, "bo"},  {19, "cd"},        {20, "bp"},  {21, "bp"},
                     {22, "we"},  {23, "wr"},  {24, "gr"},        {25, "we"},  {26, "ks"}};
constexpr int CREDITS_DROP = 1;
constexpr int RENTED_WEAPON_DROP = 25;

bool IsOneOf(const std::string& shelf, std::initializer_list<std::string_view> shelves) {
  return std::find(shelves.begin(), shelves.end(), shelf) != shelves.end();
}

}  // namespace

// A thing also counts when an upgrade of it is owned for good: if 5 leads to 8 and 8 to 9, owning
// 9 is owning 5. The upgrades must not form a circle, or this never ends.
bool OwnsForGood(World& world, Player& player, const std::string& shelf, int id) {
  struct Chain {
    const char* List;
    const char* From;
    const char* To;
  };
  static const std::map<std::string, Chain> CHAINS = {{"we", {"weapon upgrades", "w_id", "rw_id"}},
                                                      {"wr", {"wear upgrades", "w_id", "rw_id"}},
                                                      {"ks", {"killstreak upgrades", "sid", "rid"}}};
  if (!IsOneOf(shelf, {"we", "wep", "wr", "ks", "cd", "md"})) {
    return false;
  }
  // An entry of its own settles it: a rented one means no, whatever its upgrades.
  if (const Json* owned = player.Owned(shelf, id)) {
    return owned->value("eD", std::int64_t{0}) == 0;
  }
  const auto chain = CHAINS.find(shelf);
  const Json* step = chain == CHAINS.end() ? nullptr : world.Goods.Find(chain->second.List, chain->second.From, id);
  return step != nullptr && OwnsForGood(world, player, shelf, (*step)[chain->second.To]);
}

int InCredits(const Catalogue& goods, const Json& price) {
  const int credits = price.value("tPv", 0);
  // Gold is worth what the first pack gives for it.
  for (const Json& pack : goods.List("currency packs")) {
    const int gold = pack["sc"].value("tPr", 0);
    const int worth = pack["rsc"].value("tPv", 0);
    if (gold > 0 && worth > 0) {
      // Multiplied before it is divided, to lose only the last fraction: with a pack of 1000
      // credits for 50 gold, 100 credits and 10 gold make 100 + 10 * 1000 / 50 = 300.
      return credits + price.value("tPr", 0) * worth / gold;
    }
  }
  return credits;
}

// 0 stands for an unknown shelf or item as well as for one without a price.
int PriceOf(const Catalogue& goods, const std::string& shelf, int id) {
  static const std::map<std::string, std::pair<const char*, const char*>> LISTS = {{"we", {"weapons", "w_id"}},
                                                                                   {"wr", {"wears", "w_id"}},
                                                                                   {"wep", {"weapon parts", "id"}},
                                                                                   {"ks", {"killstreaks", "i"}}};
  const auto list = LISTS.find(shelf);
  const Json* item = list == LISTS.end() ? nullptr : goods.Find(list->second.first, list->second.second, id);
  return item == nullptr || !item->contains("sc") ? 0 : InCredits(goods, (*item)["sc"]);
}

// The meaning of amount depends on the shelf: a sum for balances, a number of pieces for counted
// things, a length of time for premium, "en" and rented weapons. For a weapon, 0 means for good.
void Give(World& world, Player& player, const std::string& shelf, int id, int amount) {
  world.MarkChanged();
  Json& info = player["info"];
  if (shelf == "experience") {
    return GainExperience(world, player, amount);
  }
  if (shelf == "premium") {
    // Adds to the time still left, or starts from now when it is over: at 1200, 300 more turns an
    // end of 1000 into 1500 and one of 1400 into 1700.
    info["pE"] = std::max(info.value("pE", std::int64_t{0}), world.Now()) + amount;
    return;
  }
  if (info.contains(shelf)) {
    info[shelf] = info.value(shelf, 0) + amount;
    return;
  }
  if (amount == 0 && OwnsForGood(world, player, shelf, id)) {
    return;  // also when he has made it better since
  }
  const std::string key = shelf == "ch" ? "cT" : "id";
  Json* owned = player.Owned(shelf, id, key);
  const bool isNew = owned == nullptr;
  // Keeping the old end leaves eD above 0, so that the step below still sees a rent to extend.
  if (shelf == "we" && !isNew && IsRentOver(world, *owned)) {
    *owned = {{key, id}, {"eD", owned->at("eD")}};  // the parts that were on it may be on others by now
  }
  // This can move the other entries of the shelf, so pointers to them don't outlast it.
  if (isNew) {
    owned = &player["inventory"][shelf].emplace_back(Json{{key, id}});
  }
  if (IsOneOf(shelf, {"bp", "gr", "bo", "ch"})) {
    (*owned)["cnt"] = owned->value("cnt", 0) + amount;
  } else if (shelf == "en" || (shelf == "we" && amount > 0 && (isNew || owned->value("eD", std::int64_t{0}) > 0))) {
    (*owned)["eD"] = std::max(owned->value("eD", std::int64_t{0}), world.Now()) + amount;
  } else if (shelf == "we" && amount == 0) {
    (*owned)["eD"] = 0;
    GiveBuiltInParts(world, player, id);
  }
}

bool IsRentOver(const World& world, const Json& owned) {
  const std::int64_t end = owned.value("eD", std::int64_t{0});
  return end > 0 && end <= world.Now();
}

void Credit(World& world, Player& player, const Json& amounts) {
  using enum SaveKey;
  static const std::map<std::string, SaveKey> COUNTERS = {{"experience", MainStat_Exp}, {"vcur", MainStat_Vcur},
                                                          {"rcur", MainStat_Rcur},      {"pcur", MainStat_PVPcur},
                                                          {"scur", MainStat_SCur},      {"trop", MainStat_Trop}};
  for (const auto& [purse, wanted] : amounts.items()) {
    // Nothing is taken beyond the balance: -50 with 30 left becomes -30, and Owe gets the same
    // figure.
    const int amount = std::max(wanted.get<int>(), -player["info"].value(purse, 0));
    Give(world, player, purse, 0, amount);
    world.Owe(player, COUNTERS.at(purse), amount);
  }
}

// Parts lead to no further parts, so the way from Give through here and back to Give ends.
void GiveBuiltInParts(World& world, Player& player, int weapon) {
  const Json* item = world.Goods.Find("weapons", "w_id", weapon);
  for (int place = 1; item != nullptr && place <= 6; ++place) {
    const int part = item->value("bS" + std::to_string(place), 0);
    if (part != 0 && player.Owned("wep", part) == nullptr) {
      Give(world, player, "wep", part, 0);
    }
  }
}

void GainExperience(World& world, Player& player, int amount) {
  const Json& levels = world.Goods.List("levels");
  const int now = player["experience"].get<int>() + amount;
  player["experience"] = now;
  Json& level = player["info"]["lvl"];
  // The level is also the index of the next level's row, so level 1 waits for levels[1]. One gain
  // can pass several rows, each with its own event, and after the last row the loop stops.
  while (level.get<std::size_t>() < levels.size() && now >= levels[level.get<std::size_t>()]["e"]) {
    level = level.get<int>() + 1;
    Json& events = player["events"];
    const int id = player["lastEvent"].get<int>() + 1;
    player["lastEvent"] = id;
    events.push_back({{"i", id}, {"uid", player.Id}, {"et", NEW_LEVEL_EVENT}, {"d", Json{{"lvl", level}}.dump()}});
    player["hasNews"] = true;
  }
  world.MarkChanged();
}

// Prefers the weapon asked for, else takes the first one owned for that place; a rent that is over
// doesn't count. Null when none fits.
const Json* WeaponAt(World& world, Player& player, int place, int id) {
  const auto fits = [&](const Json& weapon) {
    const Json* item = world.Goods.Find("weapons", "w_id", weapon["id"]);
    return item != nullptr && item->at("ws") == place && !IsRentOver(world, weapon);
  };
  if (const Json* own = player.Owned("we", id); own != nullptr && fits(*own)) {
    return own;
  }
  const Json& all = player["inventory"]["we"];
  const auto other = std::ranges::find_if(all, fits);
  return other == all.end() ? nullptr : &*other;
}

// Draws by weight without repeats until the pool runs out and is filled again: 5 things from a
// pool of 3 bring each once and then 2 different ones. A count equal to the pool takes it whole,
// without dice.
std::vector<const Json*> DrawFrom(const Catalogue& goods, const Json& chest, std::mt19937& dice) {
  std::vector<const Json*> pool;
  for (const Json& thing : goods.List("chest pools")) {
    if (thing["pool"] == chest["pool"]) {
      pool.push_back(&thing);
    }
  }
  const std::size_t count = chest["things"];
  if (count == pool.size()) {
    return pool;
  }
  std::vector<const Json*> drawn;
  std::vector<const Json*> left;
  while (drawn.size() < count && !pool.empty()) {
    if (left.empty()) {
      left = pool;
    }
    std::vector<int> weights;
    for (const Json* thing : left) {
      weights.push_back((*thing)["weight"]);
    }
    const auto next = left.begin() + std::discrete_distribution<std::ptrdiff_t>(weights.begin(), weights.end())(dice);
    drawn.push_back(*next);
    left.erase(next);
  }
  return drawn;
}

Json OpenChest(World& world, Player& player, const Json& chest) {
  Json drops = Json::array();
  const auto add = [&drops](int what, int id, int amount) {
    const auto same = std::find_if(drops.begin(), drops.end(),
                                   [&](const Json& drop) { return drop["t"] == what && drop["i"] == id; });
    if (same == drops.end()) {
      drops.push_back({{"t", what}, {"i", id}, {"v", amount}});
    } else {
      (*same)["v"] = (*same)["v"].get<int>() + amount;
    }
  };
  for (int opened = 0; opened < chest.value("chests", 1); ++opened) {
    for (const Json* thing : DrawFrom(world.Goods, chest, world.Dice)) {
      const int what = (*thing)["t"];
      const int id = (*thing)["i"];
      const int amount = std::uniform_int_distribution<int>((*thing)["from"], (*thing)["to"])(world.Dice);
      const std::string shelf = DROPS.at(what);
      const bool isKept = IsOneOf(shelf, {"wep", "cd", "wr", "ks", "we"});
      // Judged after the earlier things were given, so a second copy from the same chest turns
      // into credits.
      if (isKept && OwnsForGood(world, player, shelf, id)) {
        Give(world, player, "vcur", 0, CONSOLATION_CREDITS);
        add(CREDITS_DROP, 0, CONSOLATION_CREDITS);
      } else {
        Give(world, player, shelf, id, isKept && what != RENTED_WEAPON_DROP ? 0 : amount);
        add(what, id, amount);
      }
    }
  }
  return drops;
}

}  // namespace server
