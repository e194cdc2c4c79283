#pragma once

#include "network/realtime/battle/BattleTeam.h"
#include "server/battle/Wire.h"

namespace server {

struct Place {
  Vec3 Position;
  float Turn = 0;  // degrees
  float Size = 0;
  BattleTeam Side = BattleTeam::Swat;  // whose half it is in
};

// The places of a kind on a map, with their twins: see content/Server/Places.txt.
std::vector<Place> PlacesOf(const Catalogue& goods, const std::string& map, const std::string& kind);

// A point that stands for the ground around it, with a digit for each spawn in the order of the list above: from how
// much of that ground it is seen, from 0 for none to 9 for all.
struct Lookout {
  Vec3 Position;
  std::string Spawns;
};
std::vector<Lookout> LookoutsOf(const Catalogue& goods, const std::string& map);

// The way into the helicopter's circle and the circle, as the state of a battle holds them.
Parameters FlightPaths(const Catalogue& goods, const std::string& map);

}  // namespace server
