#pragma once

#include "server/battle/modes/Mode.h"

namespace server {

// Everybody climbs one ladder of weapons by his kills with them; who is stabbed falls a rung. The first over the top
// wins.
class GunGameMode : public Mode {
 public:
  explicit GunGameMode(Match& match);

  bool DropsWeapons() const override { return false; }
  void Greet(const Fighter& player) override;
  void Restrict(Fighter& fighter) const override;
  void OnSpawn(Fighter& fighter) override;
  void OnKill(Fighter& killer, Fighter& victim, const Cause& cause) override;
  bool IsDecided() const override { return _isTopReached; }

 private:
  struct Rung {
    Weapon Gun;
    int Kills = 0;
  };
  struct Standing {
    std::size_t Rung = 0;
    int Kills = 0;
  };

  Standing StandingOf(const Fighter& fighter) const;
  Parameters DescribeRung(const Fighter& fighter) const;
  void MoveTo(Fighter& fighter, std::size_t rung);

  std::vector<Rung> _ladder;
  std::map<int, Standing> _standings;  // by actor number
  std::set<int> _fallen;               // who don't know it yet
  // By the dead: who has come meanwhile, and takes them for beginners.
  std::map<int, std::set<int>> _unmet;
  bool _isTopReached = false;
};

}  // namespace server
