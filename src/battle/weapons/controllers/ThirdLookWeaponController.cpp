/*
 * Puts weapon views into the hands of a body that others see. InitContainers must run before
 * weapons are made, because views and shields hang below the hands it finds. InitWeaponView adds a
 * shield where the weapon calls for one, and CleanWeapon takes it off again before the view goes
 * to the pool.
 */
#include "battle/weapons/controllers/ThirdLookWeaponController.h"

#include "battle/presentation/third_look/ThirdLookWeaponViewController.h"
#include "battle/presentation/third_look/WeaponEffectController.h"
#include "battle/weapons/BattleWeapon.h"
#include "foundation/GameLayers.h"

using engine::Ref;

REGISTER(ThirdLookWeaponController)

int ThirdLookWeaponController::GetWeaponLayer() const {
  return GameLayers::IGNORE_PHYSICS;
}

void ThirdLookWeaponController::InitContainers() {
  // The path starts at this component's own object, and both arms branch off below the ribcage, so
  // a skeleton with other bone names needs other paths.
  const std::string ribcage = "CATRigPelvis/CATRigSpine0/CATRigSpine1/CATRigSpine2/CATRigRibcage/";
  _rightWeaponContainer =
      Owner().Child(ribcage + "CATRigRArmCollarbone/CATRigRArm1/CATRigRArm2/CATRigRArmPalm/CATRigRWeapons");
  _leftWeaponContainer =
      Owner().Child(ribcage + "CATRigLArmCollarbone/CATRigLArm1/CATRigLArm2/CATRigLArmPalm/CATRigLWeapons");
}

Ref<BaseWeaponViewController> ThirdLookWeaponController::InitWeaponView(BattleWeapon& weapon, engine::Object& model) {
  const Ref<BaseWeaponViewController> view = BaseWeaponController::InitWeaponView(weapon, model);
  const auto withShield = view.As<ThirdLookWeaponWithShieldViewController>();
  // A shield needs the weapon type, a template and a fitting view together. If one of them is
  // lacking, the view is attached like that of other weapons.
  if (weapon.Type() == WeaponType::HAND_GUN_SHIELD && _shieldTemplate && withShield) {
    const Ref<engine::Object> shield = engine::Clone(_shieldTemplate, _leftWeaponContainer);
    shield->SetLocalPosition(withShield->ShieldLocalPosition());
    shield->SetLocalAngles(withShield->ShieldLocalRotation());
    // The shield starts hidden; it is handed to its view, which has it from then on.
    shield->SetActive(false);
    withShield->SetShield(shield);
  } else if (view) {
    view->OnAttachToCharacter(*this);
  }
  return view;
}

void ThirdLookWeaponController::InitEffects(const Ref<engine::AudioSource>& audioSource) {
  Get<WeaponEffectController>()->Init(this, audioSource, _player);
}

void ThirdLookWeaponController::CleanWeapon(BattleWeapon& weapon) {
  if (!weapon.WeaponView()) {
    return;
  }
  // The shield hangs in this body's hand, and the next holder makes his own.
  if (const auto withShield = weapon.WeaponView().As<ThirdLookWeaponWithShieldViewController>()) {
    engine::Destroy(withShield->Shield());
  }
  // Pooling comes before the view is cleared, while the weapon still knows it.
  weapon.AddToPool();
  weapon.SetWeaponView(nullptr);
}

void ThirdLookWeaponController::Kill() {
  for (const WeaponPtr& weapon : {PreviousWeapon(), CurrentWeapon()}) {
    if (weapon && weapon->WeaponView()) {
      weapon->WeaponView()->HideWeapon(nullptr);
    }
  }
  BaseWeaponController::Kill();
}
