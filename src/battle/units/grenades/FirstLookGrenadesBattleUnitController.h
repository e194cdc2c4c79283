#pragma once

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"

// That of the local player: asks the server for a launch, and throws when the arm has swung.
class FirstLookGrenadesBattleUnitController : public BaseGrenadesBattleUnitController, public IFirstLookSkinManager {
 public:
  // Loads only the models that are missing, always for the weapon camera.
  void InitGrenadesViews(const engine::Ref<engine::Object>& grenadeTarget,
                         const engine::Ref<engine::Object>& grenadeContainer, int weaponLayer,
                         const engine::Ref<engine::AudioSource>& audio) override;
  void CleanGrenades() override;

  // Also while the player holds the weapon of a killstreak.
  bool IsShotControllerBusy() const;
  bool IsAnyGrenadeInAction() const override { return IsAnyHeldInAction(); }
  bool LaunchGrenade(Slot slot) override;
  void OnLaunchGrenadeResponseReceived(const GrenadeRef& grenade) override;
  void Update() override;
  void OnPlayerHasBeenKilled() override;
  void ResetGrenades() override;

  void SetActiveSkin(SkinType skinType) override;
  void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) override;

 protected:
  const char* ClassName() const override { return "FirstLookGrenadesBattleUnitController"; }

 private:
  engine::Ref<FirstLookBattlePlayer> LocalPlayer() const;
  void LoadView(BattleGrenade& grenade, const engine::Ref<engine::Object>& grenadeTarget,
                const engine::Ref<engine::Object>& grenadeContainer) const;
  void ThrowGrenade(BattleGrenade& grenade);
};
