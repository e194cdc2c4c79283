#pragma once

#include <set>

#include "server/battle/Fighter.h"

namespace server {

class Match;

// What the deeds are worth in a mode, under the keys of RewardItemKey.
std::map<RewardType, Parameters> RewardsIn(const Catalogue& goods, int mode);

// The rewards of a battle, and the points of its teams.
class Scores {
 public:
  explicit Scores(Match& match);

  // Gives those of the rewards that the lists know, for the event that tells the fighter of them.
  engine::Bytes Grant(Fighter& fighter, const std::vector<RewardType>& rewards);
  // Where no event does: he hears of it with the results.
  void GrantLate(Fighter& fighter, RewardType reward);
  // One value of a reward; 0 for an unknown one.
  float ValueOf(RewardType reward, Vexil::Network::Nexar::Battle::RewardItemKey key) const;

  int PointsOf(BattleTeam team) const;
  void AddPoints(BattleTeam team, int points);
  // The clients aren't told before the teams are marked.
  void SwapTeams();
  void MarkTeamsChanged() { _haveTeamsChanged = true; }
  // Who has come to life, the best first. With equal points, who had them first is ahead, as on the clients.
  const std::vector<int>& Ranking() const { return _ranking; }
  // None for a draw.
  BattleTeam Leader() const;
  // All begin anew, but for what they have used up.
  void Reset();

  // The clients are told at the end of the step.
  void MarkChanged(const Fighter& fighter) { _changed.insert(fighter.Actor); }
  void TellChanges();
  Table DescribeTeams() const;

  bool HasBloodFlown = false;

 private:
  // His new points move him as they do on the clients, which read one fighter after the other.
  void Rank(const Fighter& fighter);

  Match& _match;
  const std::map<RewardType, Parameters> _rewards;
  std::map<BattleTeam, int> _points{{BattleTeam::Swat, 0}, {BattleTeam::Terror, 0}};
  std::set<int> _changed;
  std::vector<int> _ranking;
  std::map<int, int> _toldPoints;  // by actor number
  bool _haveTeamsChanged = false;
};

BattleTeam Opposite(BattleTeam team);

}  // namespace server
