#pragma once

#include "battle/avatar/appearance/ICharacterSkinner.h"
#include "battle/weapons/controllers/BaseWeaponController.h"

// The weapons of a remote player, a bot or the death dummy, in the hands of his body.
class ThirdLookWeaponController : public BaseWeaponController, public ICharacterSkinner, public ICharacterContainer {
 public:
  void Kill() override;
  void InitEffects(const engine::Ref<engine::AudioSource>& audioSource) override;
  int GetWeaponLayer() const override;
  engine::Vec3 ThrowOrigin() const override { return _rightWeaponContainer->Position(); }
  // Finds both hands in the skeleton below.
  void InitContainers();

  engine::Ref<engine::Object> leftHand() const override { return _leftWeaponContainer; }
  engine::Ref<engine::Object> rightHand() const override { return _rightWeaponContainer; }
  // Weapons look the same in both teams.
  void SetSkin(SkinType) override {}

 protected:
  engine::Ref<BaseWeaponViewController> InitWeaponView(BattleWeapon& weapon, engine::Object& model) override;
  void CleanWeapon(BattleWeapon& weapon) override;

 private:
  engine::Ref<engine::Object> _shieldTemplate;

  COMPONENT(ThirdLookWeaponController, BaseWeaponController, ICharacterSkinner, ICharacterContainer)
  FIELDS(_shieldTemplate)
};
