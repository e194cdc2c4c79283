#pragma once

#include "network/realtime/battle/BattleUnitType.h"
#include "server/battle/Combat.h"

namespace server {

// What fighters set loose: grenades, rockets, turrets, helicopters and cars. The owner's client runs a unit and reports
// what it does; here it is decided what comes of that.
class Units {
 public:
  explicit Units(Match& match) : _match(match) {}

  void PrimeGrenade(const Request& request);
  void ThrowGrenade(const Request& request);
  void FireRocket(const Request& request);
  void Move(const Request& request);
  void Shoot(const Request& request);
  void Blow(const Request& request);
  void GiveUp(const Request& request);

  // The unit of a killstreak, when it has one.
  void SetUp(const Fighter& owner, const Killstreak& streak, const Vec3& position, int rotation);
  void Dismiss(int owner, KillStreakType streak);
  void RemoveAll(int owner);
  // What has blown up waits for its client to give it up. An heir of that client would blow it once more.
  void RemoveBlown();

  // Gives what it has cost the unit; a wreck stays until the hit has been told.
  int Hurt(int id, const Fighter& attacker, int damage);
  void ClearWrecks();
  std::optional<Vec3> PlaceOf(int id) const;
  std::vector<Parameters> Describe() const;

 private:
  struct Unit {
    int Id = 0;
    int Owner = 0;
    BattleUnitType Type = BattleUnitType::None;
    // What only its kind has, as the clients read it.
    Parameters Data;
    Vec3 Position;
    int Rotation = 0;  // packed
    int ItemId = 0;
    KillStreakType Streak = KillStreakType::None;
    GrenadeType Grenade = GrenadeType::None;
    int Health = 0;
    int MaxHealth = 0;  // 0 for what can't be shot
    float Damage = 0;
    float Radius = 0;
    int Rounds = 0;
    int Blows = 0;
    int Interval = 0;
    int Serial = 0;  // ids come again

    bool HasBlown() const { return MaxHealth == 0 && Blows == 0; }
  };

  Unit& Add(Unit unit);
  void AddFlying(Unit unit, int lifetime);
  static Parameters Describe(const Unit& unit);
  // None when it has ended meanwhile; throws when it is another client's.
  Unit* Asked(const Request& request);
  Cause CauseOf(const Unit& unit) const;
  void Reach(const Unit& unit, Volley& volley, BattleUnitShotTarget& hit);
  void AfterReach(const Unit& unit, const BattleUnitShotTarget& hit);
  void Destroy(int id, DestroyReason reason);
  void RemoveIf(const std::function<bool(const Unit&)>& isMeant);

  Match& _match;
  std::map<int, Unit> _units;
  int _lastId = 0;
  int _serial = 0;
};

}  // namespace server
