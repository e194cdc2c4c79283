#pragma once

#include "battle/units/grenades/GrenadeBattleUnit.h"

// Hurts the players and units around it.
class ExplosiveGrenadeBattleUnit : public GrenadeBattleUnit {
 public:
  using GrenadeBattleUnit::GrenadeBattleUnit;

  // Whether the grenade is of this kind, and tumbles in flight.
  static bool Spins(const BattleGrenade& grenade);

  std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override;
  void OnPrepared() override;
  void ShowBlow(const engine::Vec3& blowPos) override;
};

// Blinds the players who see it go off.
class FlashbangGrenadeBattleUnit : public GrenadeBattleUnit {
 public:
  // The hit zones of its targets.
  static constexpr std::uint8_t FULLY_BLINDED = 32;
  static constexpr std::uint8_t PARTLY_BLINDED = 16;

  using GrenadeBattleUnit::GrenadeBattleUnit;

  std::vector<BattleUnitShotTarget> CalculateTargets(const engine::Vec3& blowPoint) const override;
  // By the cosine between a player's view and the grenade; 0 for one who looks away.
  std::uint8_t BlindToHitZone(float facing) const;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override;
  void OnPrepared() override;
  void ShowBlow(const engine::Vec3& blowPos) override;

 private:
  // The edge of a screen with this device's field of view.
  static float MinDotForFullBlind();

  float _minDotForFullBlind = MinDotForFullBlind();
};
