#pragma once

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/avatar/players/IControllerProcessor.h"
#include "battle/weapons/controllers/BaseWeaponController.h"

class ShotController;
struct WeaponAmmoData;

// The weapons of the local player, seen through the weapon camera. It has his hands unless a booster or the bomb does.
class FirstLookWeaponController : public BaseWeaponController,
                                  public IFirstLookSkinManager,
                                  public IControllerProcessor {
 public:
  void SetShotController(const engine::Ref<ShotController>& shotController) { _shotController = shotController; }

  void Kill() override;
  using BaseWeaponController::RestoreWeapon;
  // Then takes the first weapon that can fire into the hands.
  void RestoreWeapon(const WeaponPtr& weapon, bool cleanDroppedWeapons) override;
  int InitWeapon(int slot, const WeaponPtr& weapon, bool cleanDroppedWeapons) override;
  void InitEffects(const engine::Ref<engine::AudioSource>& audioSource) override;
  int GetWeaponLayer() const override;
  // Puts the last weapon away, then draws this one. When he holds something else, he draws it after that.
  void SetCurrentWeaponIndex(int slot) override;
  // While he changes weapons, that of the last one; while he stabs from behind a gun, the knife's.
  engine::Ref<BaseWeaponViewController> ViewInHand() const;
  // The server refused a switch and says what is in the hands: no animation.
  void HardSwitchWeapon(int slot);

  // The server's answers. Both give the weapon that took it, or none.
  WeaponPtr ProcessReloadingData(int weaponID, int timeWhenReloadingWillBeFinished, int loadedAmmo, int reservedAmmo);
  WeaponPtr InterruptReloading(const std::optional<WeaponAmmoData>& ammo);

  void SetActiveSkin(SkinType skinType) override;
  void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& asset) override;

  void OnSetProcessor() override;
  // At once when something else is in his hands.
  void OnChangeProcessor(std::function<void()> complete) override;
  // Somebody waits until it has.
  bool IsLettingGo() const { return !_waiting.empty(); }
  void Launch(std::int64_t, std::int64_t, std::function<void()>) override {}
  // Nobody waits any more.
  void Abort() override { _waiting.clear(); }
  bool Process(std::int64_t) override { return false; }

  void DrawDebugGUI() override;

 protected:
  engine::Ref<engine::Object> LoadWeapon(const std::string& modelName) override;
  void CleanWeapon(BattleWeapon& weapon) override;

 private:
  std::vector<engine::Ref<BaseWeaponViewController>> Views() const;
  void OnPutAway();

  engine::Ref<ShotController> _shotController;
  // For empty hands. The view itself calls back only who has hidden it last.
  std::vector<std::function<void()>> _waiting;

  COMPONENT(FirstLookWeaponController, BaseWeaponController, IFirstLookSkinManager, IControllerProcessor)
  FIELDS()
};
