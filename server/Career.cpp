/*
 * Adds a battle's counts to a player's JSON record and measures his achievements by it. AddBattle
 * writes counters and used-up goods both to the lasting record and to "untold".
 * AdvanceAchievements reads deeds and inventory from the same record, so it has to run after
 * AddBattle for that battle to count.
 */
#include "server/Career.h"

namespace server {
namespace {

// Totals that begin with "m" are the best of one battle.
void AddCounters(Json& totals, const Counters& counters) {
  for (const auto& [name, count] : counters) {
    if (name.starts_with('m')) {
      totals[name] = totals.contains(name) ? std::max(totals[name].get<int>(), count) : count;
    } else {
      Add(totals[name], count);
    }
  }
}

// Made when it isn't there.
Json& Entry(Json& list, const char* key, int id) {
  const auto found = std::find_if(list.begin(), list.end(), [&](const Json& one) { return one[key] == id; });
  // The reference points into the list and holds only until the list grows again.
  return found != list.end() ? *found : list.emplace_back(Json{{key, id}});
}

void UseUp(Player& player, const std::string& shelf, const std::map<int, int>& counts) {
  for (const auto& [id, count] : counts) {
    if (Json* owned = player.Owned(shelf, id)) {
      // No more is taken than he owns: with 2 left and 3 used, 2 go from "cnt" and 2 into
      // "untold".
      const int taken = std::min(count, owned->value("cnt", 0));
      Add((*owned)["cnt"], -taken);
      Add(player["untold"][shelf][std::to_string(id)], taken);
    }
  }
}

int CountOf(Player& player, const std::string& deed) {
  if (deed == "weapons" || deed == "wears") {
    // Things with an "eD" other than 0 don't count.
    const auto isHisForGood = [](const Json& thing) { return thing.value("eD", std::int64_t{0}) == 0; };
    return static_cast<int>(std::ranges::count_if(player["inventory"][deed == "weapons" ? "we" : "wr"], isHisForGood));
  }
  return player["deeds"].value(deed, 0);
}

}  // namespace

void AddBattle(World& world, Player& player, const BattleRecord& battle) {
  AddCounters(player["statistics"], battle.Totals);
  AddCounters(player["untold"]["statistics"], battle.Totals);
  for (const auto& [id, counters] : battle.Weapons) {
    // Weapons that the catalogue doesn't know get no statistics.
    if (world.Goods.Find("weapons", "w_id", id) != nullptr) {
      AddCounters(Entry(player["weaponStatistics"], "wid", id), counters);
      AddCounters(Entry(player["untold"]["weapons"], "wid", id), counters);
    }
  }
  AddCounters(player["deeds"], battle.Deeds);
  UseUp(player, "gr", battle.Grenades);
  UseUp(player, "bo", battle.Boosters);
  world.MarkChanged();
}

Json AdvanceAchievements(const Catalogue& goods, Player& player) {
  Json advanced = Json::array();
  const Json& all = goods.List("achievements");
  for (std::size_t row = 0; row < all.size(); ++row) {
    const int goal = all[row]["v"];
    // The cap at the goal lets equality mean completion: 12 deeds for a goal of 10 give 10 and set
    // "c".
    const int count = std::min(CountOf(player, goods.Note("achievements", row, "counts")), goal);
    if (count == 0) {
      continue;
    }
    Json& progress = Entry(player["achievements"], "i", all[row]["id"]);
    // A completed achievement stays so even if he later owns less; an open one may also go down.
    if (count != progress.value("v", 0) && !progress.value("c", false)) {
      progress.update({{"v", count}, {"c", count == goal}, {"r", false}});
      advanced.push_back(progress);
    }
  }
  return advanced;
}

}  // namespace server
