/*
 * Describes a rocket whose flight and landing normal are fixed when it is created. The remote unit
 * shows the flight and the explosion; the controllable one is a copy of it that adds the decision
 * when to blow. The end comes in two ways: DestroyUnit returns the model and lets the explosion
 * play, while RemoveUnit stops the explosion as well.
 */
#pragma once

#include "battle/units/BattleUnitViewBase.h"
#include "battle/units/kinds/TrajectoryBattleUnit.h"

class BaseBattleUnitParticleEffect;
namespace engine {
class ParticleSystem;
}

class RocketBattleUnitView : public BattleUnitViewBase {
 public:
  // With its trail.
  void SetRocketVisible(bool visible);

 private:
  engine::Ref<engine::ParticleSystem> _smokeParticles;
  engine::Ref<engine::ParticleSystem> _flameParticles;

  COMPONENT(RocketBattleUnitView, BattleUnitViewBase)
  FIELDS(_smokeParticles, _flameParticles)
};

// What a rocket launcher fires.
class RocketBattleUnit : public TrajectoryBattleUnit, public IWeaponBattleUnit, public IBlowableBattleUnit {
 public:
  // The normal is that of the surface on which the flight ends.
  RocketBattleUnit(const PlayerRef& owner, std::uint8_t unitID, Flight moveTrajectory, const engine::Vec3& blowNormal,
                   std::shared_ptr<BattleWeapon> wpn, IBattleUnitsGameDataProvider& gameDataProvider);

  WeaponType WpnType() const override;
  bool CanVictimTrackThisUnitPosition() const override { return false; }
  // Empty, so relayed shots change nothing on a rocket.
  void ProcessShootingData(const BattleUnitShotData&) override {}

  bool Prepare(const engine::Vec3& position, const engine::Vec3& rotation) override;
  void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                              const std::optional<engine::Vec3>& rotation) override;
  void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) override;
  // Its explosion plays on.
  void DestroyUnit(DestroyReason reason) override;
  void RemoveUnit() override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;
  std::string ToText() const override;

 protected:
  // WpnType and the blow radius read it without a check, so it must be set.
  std::shared_ptr<BattleWeapon> _wpn;

 private:
  // Passed to the explosion effect along with the blow's position.
  engine::Vec3 _blowNormal;
  // Empty until ProcessBlowingData has started an explosion, and it expires with the effect.
  std::weak_ptr<BaseBattleUnitParticleEffect> _explosion;
};

// Blows where it lands, or earlier when it passes an enemy.
class RocketBattleUnitControllable : public RocketBattleUnit, public IBattleUnitControllable {
 public:
  static constexpr int SCAN_PERIOD_MSEC = 50;

  RocketBattleUnitControllable(const RocketBattleUnit& remote, BattleUnitsCreationData creationData);

  void UpdateUnit() override;
  void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) override;
  std::vector<BattleUnitShotTarget> GetBlowTargets(const engine::Vec3& blowPos) const;
  std::string ToText() const override;

 private:
  void Blow(const engine::Vec3& blowPos);

  BattleUnitsCreationData _reports;
  // Stops UpdateUnit for good and lets ProcessBlowingData report the unit's own end.
  bool _hasSentBlow = false;
  // Server time in milliseconds; at 0 the first scan is due at once.
  std::int64_t _nextScanTime = 0;
};
