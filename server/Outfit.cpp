/*
 * Fits out a player from a JSON text. Parse only reads: it fills an Outfit and touches no player.
 * Equip then writes the numbers that were given into the player's parts, hands each listed id to
 * Give, and enters it in the first kit, which is entry 0 of its shelf under "ukit". The world is
 * marked as changed last, once everything is in place.
 */
#include "server/Outfit.h"

#include "server/Gifts.h"

namespace server {
namespace {

constexpr int PIECES = 50;  // of what is used up

// Each thing goes to the place that the list names under the key; without a key, to the next one.
void Pack(World& world, Player& player, const std::vector<int>& ids, const std::string& shelf, int amount,
          const char* list = nullptr, const char* idKey = nullptr) {
  // Without a list the order counts: the first id goes to "s1", the second to "s2". Of two ids
  // with the same "ws", the later one keeps the place.
  int next = 1;
  for (const int id : ids) {
    const int place = list == nullptr ? next++ : world.Goods.Get(list, idKey, id).at("ws").get<int>();
    Give(world, player, shelf, id, amount);
    player["ukit"][shelf][0]["s" + std::to_string(place)] = id;
  }
}

void Dress(World& world, Player& player, const std::vector<int>& ids) {
  static constexpr const char* PLACES[] = {"ha", "ma", "gl", "sh", "pa", "bo", "ba", "ot", "he"};  // by type, from 1
  for (const int id : ids) {
    // Types count from 1, so 1 gives "ha" and 9 gives "he".
    const int type = world.Goods.Get("wears", "w_id", id).at("wt");
    Give(world, player, "wr", id, 0);
    player["ukit"]["wr"][0][PLACES[type - 1]] = id;
  }
}

}  // namespace

Outfit Outfit::Parse(const std::string& json) {
  Outfit outfit;
  const std::map<std::string, std::optional<int>*> numbers = {
      {"level", &outfit.Level}, {"credits", &outfit.Credits}, {"gold", &outfit.Gold}};
  const std::map<std::string, std::vector<int>*> lists = {{"weapons", &outfit.Weapons},
                                                          {"grenades", &outfit.Grenades},
                                                          {"boosters", &outfit.Boosters},
                                                          {"killstreaks", &outfit.Killstreaks},
                                                          {"wears", &outfit.Wears}};
  // It needs a name of its own, since items() only refers to the object it walks through.
  const Json given = Json::parse(json);
  for (const auto& [name, value] : given.items()) {
    if (numbers.contains(name)) {
      *numbers.at(name) = value.get<int>();
    } else if (name == "tutorial") {
      outfit.Tutorial = value.get<bool>();
    } else if (lists.contains(name)) {
      *lists.at(name) = value.get<std::vector<int>>();
    } else {
      throw std::runtime_error("an outfit has no \"" + name + "\"");
    }
  }
  return outfit;
}

void Equip(World& world, Player& player, const Outfit& outfit) {
  if (outfit.Level) {
    player["experience"] = world.Goods.Get("levels", "l", *outfit.Level).at("e");
    player["info"]["lvl"] = *outfit.Level;
  }
  // A given 0 counts as given and empties the purse.
  for (const auto& [purse, amount] : {std::pair("vcur", outfit.Credits), std::pair("rcur", outfit.Gold)}) {
    if (amount) {
      player["info"][purse] = *amount;
    }
  }
  // False is also what an outfit without the name holds, so it leaves the player's mark alone.
  if (outfit.Tutorial) {
    player["isUntaught"] = true;
  }
  Pack(world, player, outfit.Weapons, "we", 0, "weapons", "w_id");
  Pack(world, player, outfit.Grenades, "gr", PIECES, "grenades", "id");
  Pack(world, player, outfit.Boosters, "bo", PIECES);
  Pack(world, player, outfit.Killstreaks, "ks", 0);
  Dress(world, player, outfit.Wears);
  world.MarkChanged();
}

}  // namespace server
