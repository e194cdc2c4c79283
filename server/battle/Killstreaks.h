#pragma once

#include <set>

#include "server/battle/Request.h"

namespace server {

class Match;

// The killstreaks of a battle: paid for at their launch, running from their activation, and finished from here.
class Killstreaks {
 public:
  explicit Killstreaks(Match& match) : _match(match) {}

  // From now on time brings points.
  void Begin();
  void AddPoints(int points);

  void Launch(const Request& request);
  void Activate(const Request& request);
  void GiveUp(const Request& request);

  // Nothing happens for one that doesn't run.
  void Finish(Fighter& owner, KillStreakType type);
  void FinishAll(Fighter& owner);
  // What he carries ends with him; what he has set up goes on.
  void OnDeath(Fighter& owner);
  void OnGunEmpty(Fighter& owner);
  // Those that run, for a newcomer.
  Parameters Describe() const;
  // Those that are being launched: he will hear of their activation.
  void Greet(const Fighter& newcomer) const;

 private:
  struct Running {
    Killstreak What;
    std::int64_t Until = 0;
    std::optional<Weapon> PutAside;
  };
  using Whose = std::pair<int, KillStreakType>;

  void FinishAt(const Whose& whose, int delay);
  void PutOn(Fighter& owner, Running& running);
  void TakeOff(Fighter& owner, const Running& running);
  std::optional<KillStreakType> CarriedBy(const Fighter& owner) const;

  Match& _match;
  std::set<Whose> _launched;
  std::map<Whose, Running> _running;
};

}  // namespace server
