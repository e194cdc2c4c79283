#pragma once

#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"

// That of a remote player only knows his grenades: another client throws them.
class ThirdLookGrenadesBattleUnitController : public BaseGrenadesBattleUnitController {
 public:
  // Loads no models; it starts the effects of the owner's weapons.
  void InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                         const engine::Ref<engine::Object>& grenadeContainer, int weaponLayer,
                         const engine::Ref<engine::AudioSource>& audio) override;
  void CleanGrenades() override;

  bool IsAnyGrenadeInAction() const override { return false; }
  bool LaunchGrenade(Slot) override { return true; }
  void OnLaunchGrenadeResponseReceived(const GrenadeRef&) override {}
  void Update() override {}
  void OnPlayerHasBeenKilled() override {}
  void ResetGrenades() override {}

 protected:
  const char* ClassName() const override { return "ThirdLookGrenadesBattleUnitController"; }
};
