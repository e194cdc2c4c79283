#pragma once

#include "network/realtime/battle/KillerType.h"
#include "network/realtime/battle/ShotTarget.h"
#include "server/battle/Request.h"

namespace server {

class Match;

// Who hurts with what, as the event of a kill tells it.
struct Cause {
  int Attacker = 0;
  KillerType By = KillerType::Weapon;
  std::uint8_t Kind = 0;  // a WeaponType or a BattleUnitType
  int ItemId = 0;
  Vec3 From;
  // A blast also reaches who set it off, and knows no parts of the body.
  bool IsBlast = false;
};

// The one road of all damage. The clients want to hear of the hits before their outcome: so take all hits of a shot or
// a blow, tell them in its event, then settle.
class Volley {
 public:
  Volley(Match& match, const Cause& cause) : _match(match), _cause(cause) {}

  // Fills in what it costs a fighter or a unit; nothing when it can't be hurt.
  void Hit(IShotTarget& hit, float damage);
  // The damage falls with the distance from where the cause comes from.
  void Blast(IShotTarget& hit, float damage, float radius);
  // None for what is neither a fighter nor a unit.
  std::optional<float> DistanceTo(const IShotTarget& hit) const;
  bool HasHurt() const { return !_wounded.empty(); }
  void Settle();

 private:
  bool Reaches(const Fighter& attacker, const Fighter& victim) const;
  float ShareOf(const Fighter& attacker, const Fighter& victim, PlayerHitZone zone) const;

  Match& _match;
  const Cause _cause;
  std::map<int, PlayerHitZone> _wounded;  // and where at last
};

// What happens to the fighters' lives.
class Combat {
 public:
  explicit Combat(Match& match) : _match(match) {}

  void Shoot(const Request& request);
  // The quick one from behind a gun. Whom it meets is told by a shot.
  void Stab(const Request& request);
  void UseBooster(const Request& request);

  // Something that clings to a fighter for some milliseconds; a new one of its type takes its place.
  struct Impact {
    ImpactType Type = ImpactType::None;
    int Duration = 0;
    float Damage = 0;    // each half second
    int Strength = 100;  // percent
    server::Cause Cause;
  };
  void Afflict(Fighter& victim, const Impact& impact);

  // His health has run out.
  void Kill(Fighter& victim, const Cause& cause, PlayerHitZone zone);
  // The mode takes him off the map: no death is counted.
  void Withdraw(Fighter& fighter);

 private:
  struct Affliction {
    Impact What;
    int Life = 0;
    std::int64_t Until = 0;
  };
  void Tick(int actor, ImpactType type);
  std::vector<RewardType> CountKill(Fighter& killer, Fighter& victim, const Cause& cause, PlayerHitZone zone);
  Fighter* HelperOf(const Fighter& killer, const Fighter& victim) const;
  void Bury(Fighter& victim);

  Match& _match;
  std::map<std::pair<int, ImpactType>, Affliction> _afflictions;
};

// The event that tells how he is.
Parameters HealthOf(const Fighter& fighter);

}  // namespace server
