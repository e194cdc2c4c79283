#pragma once

#include "server/battle/modes/Mode.h"

namespace server {

// Teams earn points for the places that they hold. Who stands in one alone with his team first frees it, then takes it.
class ControlPointsMode : public Mode {
 public:
  explicit ControlPointsMode(Match& match);

  Table Describe() const override;
  void Begin() override;

 private:
  struct Point {
    int Number = 0;  // from 1
    Place Where;
    BattleTeam Holder = BattleTeam::None;
    BattleTeam Taker = BattleTeam::None;
    float Progress = 0;  // of the taker, from 0 to 1
  };

  static Table Describe(const Point& point, bool showsTaking);
  void Advance(Point& point);
  void Turn(Point& point, const std::vector<Fighter*>& takers);

  std::vector<Point> _points;
};

// Whether a living fighter stands in a place, and on its floor.
bool StandsIn(const Fighter& fighter, const Place& place);

}  // namespace server
