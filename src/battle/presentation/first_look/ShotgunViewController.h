#pragma once

#include "battle/presentation/first_look/WeaponViewController.h"

// A shotgun, which may be reloaded shell by shell: the graph loops until the view's own count says full or empty.
class ShotgunViewController : public WeaponViewController {
 public:
  using WeaponViewController::Reload;
  using WeaponViewController::Reload_OLD;
  using WeaponViewController::Shot;

  float ReloadingStartingDurSec() const { return GetAnimationLenght("ReloadStart"); }
  float ReloadingFinishingDurSec() const { return GetAnimationLenght("ReloadEnd"); }

  void InitView(const BattleWeapon& weapon) override;
  void Shot() override;
  void StartReload(const AmmoData& ammo) override;
  void Reload(const AmmoData& ammo) override;
  void Reload_OLD(const AmmoData& ammo) override;
  void InterruptReloading() override;

 protected:
  void OnInitEventBehaviour() override;
  void OnReloadStateEvents(StateEventType type) override;

 private:
  void CountFrom(const AmmoData& ammo);
  void EndReloadLoop();

  bool _reloadsByShells = false;
  int _shellsToLoad = 0;

  COMPONENT(ShotgunViewController, WeaponViewController)
  FIELDS()
};
