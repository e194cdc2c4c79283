#pragma once

#include "battle/units/grenades/GrenadeBattleUnit.h"

class BaseBattleUnitParticleEffect;

// Turns into a fire or a cloud at its first blow, which lasts until the server ends the unit.
class LingeringGrenadeBattleUnit : public GrenadeBattleUnit {
 public:
  using GrenadeBattleUnit::GrenadeBattleUnit;

  // The effect dies out; when the unit is removed it is gone at once.
  void DestroyUnit(DestroyReason reason) override;
  void RemoveUnit() override;
  std::string ToText() const override;

 protected:
  using Effect = engine::Ref<BaseBattleUnitParticleEffect>;

  // None when its template is missing.
  virtual Effect LaunchEffect(const engine::Vec3& position) const = 0;
  // Who joins late sees the effect at once.
  void OnPrepared() override;
  void ShowBlow(const engine::Vec3& blowPos) override;
  void SetEffect(const Effect& effect);

  std::weak_ptr<BaseBattleUnitParticleEffect> _effect;  // over a slow link the unit may outlast it

 private:
  bool _isFirstBlow = true;
};

// Burns the players, turrets and cars that stand in it, until it is over or a cloud puts it out.
class FireGrenadeBattleUnit : public LingeringGrenadeBattleUnit {
 public:
  using LingeringGrenadeBattleUnit::LingeringGrenadeBattleUnit;

  std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const override;
  void DestroyUnit(DestroyReason reason) override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override;
  Effect LaunchEffect(const engine::Vec3& position) const override;
};

// Hides what is behind it, and puts out fires.
class SmokeGrenadeBattleUnit : public LingeringGrenadeBattleUnit {
 public:
  using LingeringGrenadeBattleUnit::LingeringGrenadeBattleUnit;

  std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override;
  Effect LaunchEffect(const engine::Vec3& position) const override;
};

// Poisons the players that stand in it, and puts out fires.
class ToxicGrenadeBattleUnit : public LingeringGrenadeBattleUnit {
 public:
  using LingeringGrenadeBattleUnit::LingeringGrenadeBattleUnit;

  std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const override;
  void DestroyUnit(DestroyReason reason) override;
  void RemoveUnit() override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override;
  Effect LaunchEffect(const engine::Vec3& position) const override;

 private:
  void StopHissing() const;
};
