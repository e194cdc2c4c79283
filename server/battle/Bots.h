#pragma once

#include "server/battle/Fighter.h"

namespace server {

class Match;

// The bots of a room. A player's client plays them; they hold the places that no player takes.
class Bots {
 public:
  explicit Bots(Match& match) : _match(match) {}

  // How they behave and where they go, for the state of the battle.
  Parameters Settings() const;
  // As far as somebody is there to play them.
  void Fill();
  // In a full room one of them goes, for a player of this team.
  void MakeRoom(BattleTeam team);
  // Those of a player who leaves go to another; without one they go too.
  void HandOver(int leaver);

 private:
  // The player who has the fewest; none when nobody knows the battle.
  Fighter* NextOwner();
  Fighter Recruit(const Fighter& owner);
  // Of the weakest player, which the bots are fit for.
  int LowestLevel() const;
  BattleTeam WeakerTeam();
  Kit KitFor(BattleTeam team) const;
  std::vector<Parameters> Points() const;

  Match& _match;
};

}  // namespace server
