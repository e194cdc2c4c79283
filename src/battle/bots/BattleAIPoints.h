#pragma once

#include <functional>
#include <map>
#include <optional>

#include "battle/bots/controllers/BattlePlayerAIPoint.h"

namespace BattlePlayerAI {

// The places of a map where bots go, by the team that they serve. A query gives none when no point fits.
class BattleAIPoints {
 public:
  using Point = std::optional<BattlePlayerAIPoint>;
  using Type = BattlePlayerAIDestinationType;

  void AddPoint(const BattlePlayerAIPoint& point) { _points[point.Team].push_back(point); }
  // The elements "aipoint" of a map's description. One that can't be read is logged and left out.
  void AddPoints(const engine::XmlElement& gameData);

  // Of any type.
  Point GetTeamRandomDestinationSimple(int team) const;
  Point GetTeamRandomDestinationByType(int team, Type type) const;
  // These three first draw one of the two teams.
  Point GetRandomDestinationSimple() const;
  Point GetRandomDestinationByType(Type type) const;
  // Any other when there is none of the type.
  Point GetRandomDMDestination(Type type) const;

  // One weighs more than the progress.
  bool IsContainForwardPoints(float progress, Type type, int team) const;
  // One that weighs at least so much.
  Point GetRandomWeightedPoint(Type type, std::uint8_t weightCap, int team) const;
  Point GetClosestDestinationPoint(const engine::Vec3& from, Type type, int team) const;

 private:
  using Points = std::vector<BattlePlayerAIPoint>;

  Points Select(int team, const std::function<bool(const BattlePlayerAIPoint&)>& fits) const;

  std::map<int, Points> _points;
};

}  // namespace BattlePlayerAI
