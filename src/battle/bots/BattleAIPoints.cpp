/*
 * Picks places for bots by filtering the points of one team, then drawing one at random or taking
 * the nearest. Queries by type go through Select, which copies the points that fit, so a result
 * doesn't depend on the stored lists. An unknown team or an empty selection ends as no point, not
 * as an error.
 */
#include "battle/bots/BattleAIPoints.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/json/Xml.h"

namespace BattlePlayerAI {

using Point = BattleAIPoints::Point;

namespace {

Point AnyOf(const std::vector<BattlePlayerAIPoint>& points) {
  // Range leaves out its upper end, so three points give an index of 0, 1 or 2. The empty case
  // comes first, since it has no index to draw.
  return points.empty() ? Point() : points[engine::Random::Range(0, static_cast<int>(points.size()))];
}

int AnyTeam() {
  // Gives 1 or 2, as 3 is left out.
  return engine::Random::Range(1, 3);
}

}  // namespace

void BattleAIPoints::AddPoints(const engine::XmlElement& gameData) {
  for (const engine::XmlElement& element : gameData.Children) {
    if (element.Name == "aipoint") {
      engine::Guarded([&] { AddPoint(BattlePlayerAIPoint(element)); });
    }
  }
}

BattleAIPoints::Points BattleAIPoints::Select(int team,
                                              const std::function<bool(const BattlePlayerAIPoint&)>& fits) const {
  Points selected;
  if (const auto found = _points.find(team); found != _points.end()) {
    std::ranges::copy_if(found->second, std::back_inserter(selected), fits);
  }
  return selected;
}

Point BattleAIPoints::GetTeamRandomDestinationSimple(int team) const {
  return _points.contains(team) ? AnyOf(_points.at(team)) : Point();
}

Point BattleAIPoints::GetTeamRandomDestinationByType(int team, Type type) const {
  return GetRandomWeightedPoint(type, 0, team);
}

Point BattleAIPoints::GetRandomDestinationSimple() const {
  return GetTeamRandomDestinationSimple(AnyTeam());
}

Point BattleAIPoints::GetRandomDestinationByType(Type type) const {
  return GetTeamRandomDestinationByType(AnyTeam(), type);
}

Point BattleAIPoints::GetRandomDMDestination(Type type) const {
  const Point special = type != Type::Simple ? GetRandomDestinationByType(type) : Point();
  // The team is drawn anew here, so this may be a point of the other team than the one just tried.
  return special ? special : GetRandomDestinationSimple();
}

bool BattleAIPoints::IsContainForwardPoints(float progress, Type type, int team) const {
  // Strictly more, unlike GetRandomWeightedPoint: at progress 3 a point of weight 3 isn't forward,
  // though a cap of 3 lets it through.
  return !Select(team, [=](const auto& point) { return point.Type == type && point.Weight > progress; }).empty();
}

Point BattleAIPoints::GetRandomWeightedPoint(Type type, std::uint8_t weightCap, int team) const {
  return AnyOf(Select(team, [=](const auto& point) { return point.Type == type && point.Weight >= weightCap; }));
}

Point BattleAIPoints::GetClosestDestinationPoint(const engine::Vec3& from, Type type, int team) const {
  const Points points = Select(team, [type](const auto& point) { return point.Type == type; });
  const auto distance = [&from](const BattlePlayerAIPoint& point) { return engine::Distance(from, point.Position); };
  // min needs at least one point.
  return points.empty() ? Point() : std::ranges::min(points, {}, distance);
}

}  // namespace BattlePlayerAI
