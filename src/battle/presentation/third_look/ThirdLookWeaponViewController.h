#pragma once

#include <optional>

#include "battle/presentation/weapon_parts/LODGroupInfo.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "foundation/TransformVersion.h"

// A weapon in the hand of a character, in a battle or in the menu. Only the character's own animator moves it: the
// callbacks of showing and hiding are never called, and asking for an animator, an inspection or hands throws.
class ThirdLookWeaponViewController : public BaseWeaponViewController, public ILODManager {
 public:
  using BaseWeaponViewController::HideWeapon;
  using BaseWeaponViewController::ShowWeapon;

  bool IsThirdLookController() const override { return true; }
  engine::Ref<engine::Animator> Animator() const override;
  void Inspect() override;
  void EnableSkin(SkinType type) override;

  void ShowWeapon(Callback onShow) override;
  void HideWeapon(Callback onHide) override;
  void OnAttachToCharacter(const ICharacterContainer& container) override;
  // Its pose in the hand.
  void ApplyTransformVersion();

  LODGroupInfo& ActiveLODGroupInfo();
  // Outside a battle it and its parts show their best level of detail.
  void UpdateRender(bool state);
  void InitLODGroup() override;
  void OnPop() override;

 protected:
  void OnCreated() override;
  int GetWeaponLayer() const override;

 private:
  TransformVersion _thirdLookTransformVersion;
  std::optional<LODGroupInfo> _lodGroupInfo;

  COMPONENT(ThirdLookWeaponViewController, BaseWeaponViewController, ILODManager)
  FIELDS(FIELD_AS(_thirdLookTransformVersion, "thirdLookTransformVersion"))
};

// With a second model for the left hand, which goes to the pool with it. The game itself doesn't use it.
class DoubleHandedWeaponViewController : public ThirdLookWeaponViewController {
 public:
  using ThirdLookWeaponViewController::HideWeapon;
  using ThirdLookWeaponViewController::ShowWeapon;

  bool VisualState() const override;
  void SetVisualState(bool visible) override;
  void ShowWeapon(Callback onShow) override;
  void HideWeapon(Callback onHide) override;
  void OnAttachToCharacter(const ICharacterContainer& container) override;
  void AddToPool() override;

 private:
  engine::Ref<ThirdLookWeaponViewController> _leftHandView;

  COMPONENT(DoubleHandedWeaponViewController, ThirdLookWeaponViewController)
  FIELDS(_leftHandView)
};

// A pistol with a shield, which the character's weapon controller puts into the other hand.
class ThirdLookWeaponWithShieldViewController : public ThirdLookWeaponViewController {
 public:
  using ThirdLookWeaponViewController::HideWeapon;
  using ThirdLookWeaponViewController::ShowWeapon;

  const engine::Ref<engine::Object>& Shield() const { return _shield; }
  // The one that it had is destroyed.
  void SetShield(const engine::Ref<engine::Object>& shield);
  const engine::Vec3& ShieldLocalPosition() const { return _shieldLocalPosition; }
  const engine::Vec3& ShieldLocalRotation() const { return _shieldLocalRotation; }

  void SetVisualState(bool visible) override;
  void ShowWeapon(Callback onShow) override;
  void HideWeapon(Callback onHide) override;
  void OnSendToPool() override;

 private:
  engine::Ref<engine::Object> _shield;
  engine::Vec3 _shieldLocalPosition;
  engine::Vec3 _shieldLocalRotation;

  COMPONENT(ThirdLookWeaponWithShieldViewController, ThirdLookWeaponViewController)
  FIELDS(FIELD_AS(_shieldLocalPosition, "shieldLocalPosition"), FIELD_AS(_shieldLocalRotation, "shieldLocalRotation"))
};
