/*
 * Joins a weapon part's model to its skin, its levels of detail and the pool. The skin reports
 * changes through OnChanged, and ShowSkin then applies it to the base parts. The level-of-detail
 * wrapper is made on first use and kept, so it must be dropped when the group changes. Going to
 * the pool undoes a forced level, and coming out resets the local pose.
 */
#include "battle/presentation/weapon_parts/WeaponPartViewController.h"

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/loaders/TextureLoadManager.h"
#include "battle/presentation/weapon_parts/LaserSightEffectController.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"

REGISTER(WeaponPartViewController)
REGISTER(MuzzlePartViewController)
REGISTER(UnderbarrelPartViewController)

void WeaponPartViewController::OnCreated() {
  // Subscribed before Init, so that a change reported during it is caught too.
  _skin.OnChanged.Add(this, &WeaponPartViewController::ShowSkin);
  if (!_skin.Init(_baseParts)) {
    engine::Log::Error("Error init base mat because base part array is empty", this);
  }
  if (_isMyOptic) {
    engine::Log::Info(Format("Awake My Optics: {0} root:{1}", Name(), Owner().Root()));
  }
}

engine::Ref<engine::Object> WeaponPartViewController::Target() {
  // The child is looked up only while no target is set, so one given through SetTarget or the
  // fields wins.
  if (!_target) {
    _target = Owner().Child(WeaponEditorDescription::WeaponDescription::Standart_Weapon_Target_Name);
  }
  return _target;
}

void WeaponPartViewController::InitMaterial(bool isThirdLook) {
  _skin.LoadTextures(_textureController, isThirdLook);
}
void WeaponPartViewController::ShowSkin() {
  _skin.ApplyTo(_baseParts);
}

LODGroupInfo& WeaponPartViewController::LodInfo() {
  return _lodGroupInfo ? *_lodGroupInfo : _lodGroupInfo.emplace(Owner());
}
void WeaponPartViewController::BestRender(bool isThirdLook) {
  // The group is checked because ForceBest without one would activate the whole object.
  if (!TextureLoadManager::GetTextureLoadMode(isThirdLook) && LodInfo().Group()) {
    LodInfo().ForceBest(true);
  }
}
void WeaponPartViewController::ResetRender() {
  LodInfo().ResetForce();
}
void WeaponPartViewController::InitLODGroup() {
  if (!Get<engine::LodGroup>()) {
    Vexil::Utils::CreateLODGroup(Owner(), {1, 0.8f});
  }
  // The kept wrapper may date from before the group existed; the next LodInfo call searches again.
  _lodGroupInfo.reset();
}

void WeaponPartViewController::OnPop() {
  Owner().SetActive(true);
  // Clears what the last slot left behind, so the part sits exactly at its parent.
  Owner().SetLocalRotation({});
  Owner().SetLocalScale(engine::Vec3::One());
  Owner().SetLocalPosition({});
}
void WeaponPartViewController::OnSendToPool() {
  // Otherwise the next user would get a part whose group is still disabled.
  ResetRender();
  Owner().SetActive(false);
}

void UnderbarrelPartViewController::InitAdditionalEffects(const std::shared_ptr<WeaponViewStateContext>& context) {
  if (_laserSight) {
    _laserSight->Init(context);
  }
}
void UnderbarrelPartViewController::OnAfterFrame() {
  if (_laserSight) {
    // The sight does not update itself; this call drives its dot and beam.
    _laserSight->UpdateEffect();
  }
}
