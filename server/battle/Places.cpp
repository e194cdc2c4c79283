/*
 * Reads the places and lookouts of a map from the catalogue and builds the helicopter's flight
 * from them. PlacesOf is the base of it: FlightPaths takes its places of the kind "flight" as the
 * corners of a closed curve.
 */
#include "server/battle/Places.h"

namespace server {
namespace {

// A point of a curve that passes it in a direction; the tangents are the curve's handles.
Parameters Waypoint(const Vec3& position, const Vec3& direction) {
  return {{MapParametrKeys::PositionV3, position},
          {MapParametrKeys::LeftTangentV3, position - direction},
          {MapParametrKeys::RightTangentV3, position + direction}};
}

}  // namespace

std::vector<Place> PlacesOf(const Catalogue& goods, const std::string& map, const std::string& kind) {
  std::vector<Place> places;
  for (const Json& row : goods.List("places")) {
    if (row["map"] == map && row["kind"] == kind) {
      const Place place{Vec3(row["x"], row["y"], row["z"]), row["turn"], row.value("size", 0.0f)};
      places.push_back(place);
      if (row["twin"] == true) {
        // The twin is the place turned half around the map's origin: (10, 2, -5) with turn 30
        // becomes (-10, 2, 5) with turn 210. The turn isn't brought back below 360.
        places.push_back({place.Position.Scaled({-1, 1, -1}), place.Turn + 180, place.Size, BattleTeam::Terror});
      }
    }
  }
  return places;
}

std::vector<Lookout> LookoutsOf(const Catalogue& goods, const std::string& map) {
  std::vector<Lookout> lookouts;
  for (const Json& row : goods.List("lookouts")) {
    if (row["map"] == map) {
      lookouts.push_back({Vec3(row["x"], row["y"], row["z"]), row["spawns"]});
    }
  }
  return lookouts;
}

Parameters FlightPaths(const Catalogue& goods, const std::string& map) {
  constexpr float ROUNDNESS = 0.276f;  // makes a circle of four points
  constexpr float DESCENT = 18;
  const std::vector<Place> points = PlacesOf(goods, map, "flight");
  const auto at = [&points](std::size_t i) { return points.at(i % points.size()).Position; };
  // The direction at a point is that from its predecessor to its successor. The size is added
  // before 1 is taken away, as the index is unsigned: with four points, the one before 0 is 3. On
  // a circle the two neighbours are two radii apart, which makes handles of 0.552 radii.
  const auto heading = [&](std::size_t i) { return (at(i + 1) - at(i + points.size() - 1)) * ROUNDNESS; };
  std::vector<Parameters> circle;
  for (std::size_t i = 0; i < points.size(); ++i) {
    circle.push_back(Waypoint(at(i), heading(i)));
  }
  // The entry starts three headings before the first point and 18 above it, and ends in the
  // circle's own first waypoint, so the change to the circle has no kink.
  const std::vector<Parameters> entry = {Waypoint(at(0) - heading(0) * 3 + Vec3::Up() * DESCENT, heading(0)),
                                         circle.at(0)};
  return {{Keys::CopterData::Waypoints, entry}, {Keys::CopterData::LoopedWaypoints, circle}};
}

}  // namespace server
