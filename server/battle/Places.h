#pragma once

#include "battle/core/BattleTeam.h"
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
// The way into the helicopter's circle and the circle, as the state of a battle holds them.
Parameters FlightPaths(const Catalogue& goods, const std::string& map);

}  // namespace server
