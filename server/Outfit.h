#pragma once

#include <optional>
#include <vector>

#include "server/World.h"

namespace server {

// A player as somebody wants him for trying things out. What isn't given stays as it is.
struct Outfit {
  std::optional<int> Level;
  std::optional<int> Credits;
  std::optional<int> Gold;
  // Ids; he gets these things, and they go into his first kit.
  std::vector<int> Weapons;
  std::vector<int> Grenades;
  std::vector<int> Boosters;
  std::vector<int> Killstreaks;
  std::vector<int> Wears;
  // The first of his quests is the tutorial's, so that the client offers it.
  bool Tutorial = false;

  // From {"level": 12, "gold": 900, "weapons": [71, 35], "tutorial": true}. Throws at other names.
  static Outfit Parse(const std::string& json);
};

void Equip(World& world, Player& player, const Outfit& outfit);

}  // namespace server
