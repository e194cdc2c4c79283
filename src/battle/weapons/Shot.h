#pragma once

#include <optional>
#include <vector>

#include "battle/weapons/LaunchModes.h"
#include "data/catalogue/WeaponType.h"
#include "engine/realtime/Values.h"
#include "network/realtime/battle/ShotTarget.h"

namespace Vexil::Network::Nexar::Battle::Event {
struct ShotEvent;
}

// What came of one shot or one swing of a knife.
class Shot {
 public:
  Shot(const engine::Vec3& hitPoint, const engine::Vec3& direction, ::WeaponType weaponType)
      : HitPoint(hitPoint), Direction(direction), WeaponType(weaponType) {}
  static Shot FromShotEvent(const Vexil::Network::Nexar::Battle::Event::ShotEvent& event);

  engine::Vec3 HitPoint;   // of a launched knife: where it starts
  engine::Vec3 Direction;  // the normal at the hit; of a launched knife: where it goes
  engine::Vec3 Origin;     // stays on this side
  ::WeaponType WeaponType;
  LaunchModes LaunchMode = LaunchModes::SHOT;
  bool Crit = false;          // only the server says so
  std::optional<int> Moment;  // of the battle clock, from which it counts; without one that of the sending

  void AddTarget(const ShotTarget& target) { _targets.push_back(target); }
  std::vector<ShotTarget>& GetTargets() { return _targets; }
  const std::vector<ShotTarget>& GetTargets() const { return _targets; }
  // The first; none when there is none.
  const ShotTarget* GetTarget() const { return _targets.empty() ? nullptr : &_targets.front(); }
  bool HasTargets() const { return !_targets.empty(); }
  bool HasPlayerTargets() const;

  // For the server. Walls and gates stay behind.
  engine::Parameters ToDictionary() const;
  std::string ToText() const;

 private:
  std::vector<ShotTarget> _targets;
};
