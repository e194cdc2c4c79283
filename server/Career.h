#pragma once

#include <map>
#include <string>

#include "server/World.h"

namespace server {

// Numbers by the names under which the client's statistics know them: "k" kills, "d" deaths, "sh" shots and so on.
using Counters = std::map<std::string, int>;

// What one battle adds to a player's career.
struct BattleRecord {
  Counters Totals;
  std::map<int, Counters> Weapons;
  Counters Deeds;               // what achievements count
  std::map<int, int> Grenades;  // used up, by id
  std::map<int, int> Boosters;
};

// The client hears of it in its next save.
void AddBattle(World& world, Player& player, const BattleRecord& battle);
// Brings his achievements up to what he has done and owns; gives those that have changed.
Json AdvanceAchievements(const Catalogue& goods, Player& player);

}  // namespace server
