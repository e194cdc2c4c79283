#pragma once

#include "battle/weapons/BattleWeapon.h"

class ManualWeaponCalculator;

// A knife: no sight, no ammunition, and a swing in place of a shot.
class ColdWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;

  float Distance() const override { return ShortRange(); }
  float ActualWeaponRange() const override { return ShortRange(); }
  float GetOpticsValue() const override { return 1; }
  void SetZoom(bool) override {}
  bool CanFire() override;
  bool CanFireBot() override;

  // Begins the swing of the quick knife.
  void Launch();
  // Its owner can do nothing else meanwhile.
  bool IsInAction() const;
  // The first-look view appears and strikes.
  void QuickShotHandle(std::function<void()> onComplete);
  // Tells the others of the swing; none without a view.
  std::optional<Shot> LaunchShot(const PlayerMotionState& motionState, const engine::Camera& camera);

 protected:
  std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services) override;

 private:
  ManualWeaponCalculator& Swing() const;
};
