#pragma once

#include <memory>
#include <vector>

#include "engine/math/Colour.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_LeaguesSpan;
}

// Players with about as many trophies.
class League {
 public:
  // The range holds the lowest and the highest number of trophies; without one both are 0.
  League(int index, const std::vector<int>& range)
      : _index(index), _minTrophies(range.size() < 2 ? 0 : range[0]), _maxTrophies(range.size() < 2 ? 0 : range[1]) {}

  // 1 is the lowest.
  int Index() const { return _index; }
  int MinTrophies() const { return _minTrophies; }
  // The first number above the league; 0 = no limit.
  int MaxTrophies() const { return _maxTrophies; }

 private:
  int _index;
  int _minTrophies;
  int _maxTrophies;
};

class LeagueManager : public Singleton<LeagueManager> {
 public:
  void Init(const GameLogic::JSON::JSON_LeaguesSpan& spans);
  void Clean() { _leagues.clear(); }

  int GetLeagueCount() const { return static_cast<int>(_leagues.size()); }
  // The league that so many trophies reach; none before Init.
  std::shared_ptr<League> CalculateLeague(int trophies) const;
  // White for none.
  static engine::Colour GetLeagueColor(const std::shared_ptr<League>& league);

 private:
  std::vector<std::shared_ptr<League>> _leagues;  // the lowest first
};
