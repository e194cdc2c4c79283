/*
 * Passes the questions and strikes of a knife to its ManualWeaponCalculator, and the quick strike
 * to its first-look view.
 */
#include "battle/weapons/kinds/ColdWeapon.h"

#include "battle/presentation/first_look/KnifeWeaponViewController.h"
#include "battle/weapons/calculators/ManualWeaponCalculator.h"

std::unique_ptr<WeaponCalculator> ColdWeapon::CreateCalculator(const WeaponServices& services) {
  return std::make_unique<ManualWeaponCalculator>(*this, services);
}

ManualWeaponCalculator& ColdWeapon::Swing() const {
  // The cast holds because CreateCalculator makes this type; a subclass that overrides it must
  // keep to that type.
  return static_cast<ManualWeaponCalculator&>(Calculator());
}

bool ColdWeapon::CanFire() {
  return Calculator().CanFire();
}

bool ColdWeapon::CanFireBot() {
  return Calculator().CanFireBot();
}

void ColdWeapon::Launch() {
  Swing().Launch();
}

bool ColdWeapon::IsInAction() const {
  // An ordinary knife strike doesn't count as action; any state besides that and readiness does.
  return CurrentState() != WeaponState::ReadyToShooting && CurrentState() != WeaponState::KnifeIsShooting;
}

void ColdWeapon::QuickShotHandle(std::function<void()> onComplete) {
  if (const auto view = WeaponView().As<KnifeWeaponViewController>()) {
    view->ShowWeapon(nullptr);
    view->QuickShot(std::move(onComplete));
  } else if (onComplete) {
    // Without a knife view there is nothing to wait for, so the caller is told at once.
    onComplete();
  }
}

std::optional<Shot> ColdWeapon::LaunchShot(const PlayerMotionState& motionState, const engine::Camera& camera) {
  return Swing().LaunchShot(motionState, camera);
}
