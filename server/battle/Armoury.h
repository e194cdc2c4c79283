#pragma once

#include "network/realtime/battle/WireTypes.h"
#include "server/battle/Request.h"

namespace server {

class Match;

// The weapons of a battle: in the fighters' hands, and on the ground.
class Armoury {
 public:
  explicit Armoury(Match& match) : _match(match) {}

  void Switch(const Request& request);
  void Reload(const Request& request);
  void Drop(const Request& request);
  void Pick(const Request& request);

  // False when it is empty.
  bool SpendRound(Fighter& shooter, Weapon& weapon);
  // What a dead fighter held stays where he fell.
  void LetFall(Fighter& fighter);
  // The mode gives him a weapon, and he takes it in hand. Gives the event that tells it.
  Parameters Hand(Fighter& fighter, const Weapon& weapon);
  Parameters DescribeHanding(const Fighter& fighter, const Weapon& weapon) const;

  // The map's own weapons are laid out for so many milliseconds, in place of all that lie around. Nobody is told.
  void LayOut(int duration);
  void ClearGround() { _ground.clear(); }
  Parameters DescribeGround() const;
  // Tells a newcomer what lies around, and what the others have picked up and hold.
  void Greet(const Fighter& player);

 private:
  using Pose = Vexil::Network::Nexar::Battle::DataContract::DirectionData;
  struct Lying {
    Weapon What;
    Pose Where;
    std::int64_t Until = 0;
  };

  // They give the description of the drop.
  Parameters Lay(Weapon weapon, const Pose& pose, int duration);
  Parameters TakeOff(Fighter& fighter, int slot, const Pose& pose);
  Parameters Describe(int id, const Lying& drop) const;
  void Shed(Fighter& fighter, int slot);
  std::optional<WeaponAmmoData> InterruptReload(Fighter& fighter);

  Match& _match;
  std::map<int, Lying> _ground;
  int _lastDrop = 0;
};

}  // namespace server
