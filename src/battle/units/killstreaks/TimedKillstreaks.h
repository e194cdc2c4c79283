#pragma once

#include "battle/units/killstreaks/BattleKillstreakBase.h"

class Spline;

namespace Battle::Killstreaks {

// A killstreak that runs until a time which the server names.
class BattleKillstreakTimedBase : public BattleKillstreakBase {
 public:
  BattleKillstreakTimedBase(const engine::Parameters& data, const PlayerRef& owner);

  int DurationMSec() const { return _durationMSec; }
  // The owner raises his tablet; then he gets his weapon back.
  void Launch(KillstreakLaunching onLaunchedHandler) override;
  // Without a time it runs for its duration.
  void Activate(std::optional<int> timeOfFinishingMSec) override;

 protected:
  struct Place {
    std::optional<engine::Vec3> Position;
    std::optional<engine::Vec3> Rotation;
  };

  bool IsUsedUp() const override;
  virtual KillStreakType TabletType() const { return Type(); }
  // Where its unit starts; none when there is no room for it.
  virtual std::optional<Place> FindPlace() const { return Place(); }
  // None is a failure. So is every launch that the owner's death has overtaken.
  void EndLaunch(const KillstreakLaunching& handler, const std::optional<Place>& place);
  void ReturnWeapon() const;

 private:
  int _durationMSec = 0;
  std::int64_t _timeToFinish = 0;
};

class BattleKillstreakRadar : public BattleKillstreakTimedBase {
 public:
  using BattleKillstreakTimedBase::BattleKillstreakTimedBase;

 protected:
  KillStreakType TabletType() const override { return KillStreakType::Radar; }
};

class BattleKillstreakAntiRadar : public BattleKillstreakRadar {
 public:
  using BattleKillstreakRadar::BattleKillstreakRadar;
};

// The car starts on the navigation mesh in front of its owner.
class BattleKillstreakRadioCar : public BattleKillstreakTimedBase {
 public:
  using BattleKillstreakTimedBase::BattleKillstreakTimedBase;

 protected:
  std::optional<Place> FindPlace() const override;
};

// The helicopter starts at the first point of the map's path.
class BattleKillstreakHelicopter : public BattleKillstreakTimedBase {
 public:
  BattleKillstreakHelicopter(const engine::Parameters& data, const PlayerRef& owner,
                             const engine::Ref<Spline>& copterWaypoints)
      : BattleKillstreakTimedBase(data, owner), _copterWaypoints(copterWaypoints) {}

  void SetWaypoints(const engine::Ref<Spline>& copterWaypoints) { _copterWaypoints = copterWaypoints; }

 protected:
  std::optional<Place> FindPlace() const override;

 private:
  engine::Ref<Spline> _copterWaypoints;
};

// The owner puts his weapon away and chooses the spot; the weapon comes back with the activation.
class BattleKillstreakTurret : public BattleKillstreakTimedBase {
 public:
  using BattleKillstreakTimedBase::BattleKillstreakTimedBase;

  void Launch(KillstreakLaunching onLaunchedHandler) override;
  void CancelLaunch() override;
  void Activate(std::optional<int> timeOfFinishingMSec) override;

 private:
  void StartPlacing(const KillstreakLaunching& handler);
};

}  // namespace Battle::Killstreaks
