#pragma once

#include <map>
#include <memory>
#include <vector>

class FragKill;

// How the local player stands against each opponent.
class PersonalScoreManager {
 public:
  struct Score {
    int LocalPlayerFragsCount = 0;
    int OpponentFragsCount = 0;
  };

  void OnFrag(const std::vector<std::shared_ptr<FragKill>>& frags);
  // By his user id.
  Score GetScore(int opponentID) const;

 private:
  void ProcessFrag(const FragKill& frag);

  std::map<int, Score> _scores;
};
