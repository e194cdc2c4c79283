/*
 * Runs the places that a team takes by standing in them with no enemy inside. Begin starts two
 * timers: one has Advance move each point's progress and tell the clients, the other pays the
 * holders. When the progress is full, Turn frees a held point or gives a free one to its taker, so
 * an enemy's point has to be filled twice.
 */
#include "server/battle/modes/ControlPointsMode.h"

#include <cmath>

#include "server/battle/Match.h"
#include "server/battle/Scores.h"

namespace server {
namespace {

using Key = TarskControlPointKeys;
enum State { NEUTRAL, BEING_TAKEN, HELD };

constexpr int STEP = 250;
constexpr int SECOND = 1000;
constexpr std::size_t MOST_TAKERS = 3;  // more aren't quicker

}  // namespace

// The place is an upright cylinder: Size is its radius on the ground, and who is 2 or more above
// or below its position is on another floor.
bool StandsIn(const Fighter& fighter, const Place& place) {
  constexpr float HEIGHT = 2;
  const Vec3 way = fighter.Position - place.Position;
  return fighter.IsAlive() && std::abs(way.y) < HEIGHT && std::hypot(way.x, way.z) <= place.Size;
}

ControlPointsMode::ControlPointsMode(Match& match) : Mode(match) {
  for (const Place& place : PlacesOf(match.Goods(), match.Settings().Map, "control")) {
    _points.push_back({static_cast<int>(_points.size()) + 1, place});
  }
}

// With showsTaking, a progress of 0.25 gives the taker's team and 25. Otherwise it is the holder's
// team and 100, or 0 and no team for a free point.
Table ControlPointsMode::Describe(const Point& point, bool showsTaking) {
  const bool isBeingTaken = showsTaking && point.Progress > 0;
  const BattleTeam team = isBeingTaken ? point.Taker : point.Holder;
  const State state = isBeingTaken ? BEING_TAKEN : team == BattleTeam::None ? NEUTRAL : HELD;
  return {{Key::ControlPointIndex, Short(point.Number)},
          {Key::ControlPointState, static_cast<int>(state)},
          {Key::ControlPointProgress, Byte(isBeingTaken    ? 100 * point.Progress
                                           : state == HELD ? 100.0f
                                                           : 0.0f)},
          {Key::ControlPointTeam, state == NEUTRAL ? Short(0) : Short(team)}};
}

// A point that is being taken doesn't tell its holder; the next step tells the taking.
Table ControlPointsMode::Describe() const {
  Table points;
  for (const Point& point : _points) {
    Table record = Describe(point, false);
    record[Key::ControlPointPosition] = TransformOf(point.Where.Position);
    record[Key::ControlPointRadius] = point.Where.Size;
    points[Byte(point.Number)] = record;
  }
  return points;
}

void ControlPointsMode::Begin() {
  _match.Every(STEP, [this] {
    for (Point& point : _points) {
      Advance(point);
    }
  });
  _match.Every(SECOND, [this] {
    for (const Point& point : _points) {
      if (point.Holder != BattleTeam::None) {
        _match.Scores().AddPoints(point.Holder, static_cast<int>(_match.Goods().Rule("holding")));
      }
    }
  });
}

// Two teams in the place freeze its progress. It falls when nobody is there, when only the holders
// are, or when a team comes that didn't begin the taking; that team can start its own once the
// progress is back at 0.
void ControlPointsMode::Advance(Point& point) {
  std::map<BattleTeam, std::vector<Fighter*>> present;
  for (auto& [actor, fighter] : _match.Fighters()) {
    if (StandsIn(fighter, point.Where)) {
      present[fighter.Team].push_back(&fighter);
    }
  }
  const BattleTeam team = present.size() == 1 ? present.begin()->first : BattleTeam::None;
  const bool isTaking =
      team != BattleTeam::None && team != point.Holder && (point.Progress == 0 || team == point.Taker);
  if (present.size() > 1 || (!isTaking && point.Progress == 0)) {
    return;
  }
  // With a capture time of 5000 ms a step is 250 / 5000 = 0.05; two takers add 0.1, three or more
  // 0.15. The floor of 1 keeps a rule of 0 from dividing by zero.
  const float step = STEP / std::max(static_cast<float>(_match.Goods().Milliseconds("capture")), 1.0f);
  if (isTaking) {
    point.Taker = team;
    point.Progress += step * static_cast<float>(std::min(present[team].size(), MOST_TAKERS));
  } else {
    point.Progress = std::max(point.Progress - step, 0.0f);
  }
  if (point.Progress >= 1) {
    Turn(point, present[team]);
  }
  // Also told on the step that falls back to 0, so that the clients show the holder again.
  TellUpdate({{Key::ControlPointData, Describe(point, true)}});
}

void ControlPointsMode::Turn(Point& point, const std::vector<Fighter*>& takers) {
  // Read before Holder changes, for the reward depends on it too.
  const bool wasHeld = point.Holder != BattleTeam::None;
  point.Holder = wasHeld ? BattleTeam::None : point.Taker;
  point.Progress = 0;
  for (Fighter* taker : takers) {
    _match.Scores().GrantLate(*taker, wasHeld ? RewardType::ControlPointRelease : RewardType::ControlPointCapture);
  }
}

}  // namespace server
