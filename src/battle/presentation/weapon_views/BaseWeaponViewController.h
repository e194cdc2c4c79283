#pragma once

#include <memory>
#include <string>

#include "battle/avatar/appearance/SkinType.h"
#include "battle/presentation/animator_events/AnimationEventData.h"
#include "battle/presentation/loaders/ModelSkin.h"
#include "battle/presentation/loaders/RenderController.h"
#include "battle/presentation/shakes/CameraShakeParameters.h"
#include "battle/presentation/weapon_parts/WeaponSlotController.h"
#include "battle/presentation/weapon_views/IWeaponAnimator.h"
#include "foundation/IPoolObject.h"

namespace engine {
class AudioSource;
class ParticleSystem;
}  // namespace engine
class BattleWeapon;
class BattleWeaponPart;
class ICharacterContainer;
struct WeaponViewStateContext;

// Sits on the root of a weapon's model and shows what the weapon does; it decides nothing. The base holds what both
// looks have: parts, skins, shells, and the way into the pool and out of it. Durations are seconds.
class BaseWeaponViewController : public WeaponSlotController, public IWeaponAnimator, public IPoolObject {
 public:
  virtual bool IsThirdLookController() const { return false; }
  virtual bool VisualState() const { return Owner().ActiveSelf(); }
  virtual void SetVisualState(bool visible) { Owner().SetActive(visible); }
  // Whether its states report. It can only be switched on.
  bool EventSystemState() const;
  void SetEventSystemState(bool state);

  const std::string& SystemName() const { return _systemName; }
  bool IsDoubleHanded() const { return _isDoubleHanded; }
  CameraShakeParameters& ShakeParameters() { return _shakeParameters; }
  const engine::Vec3& RotationCorrection() const { return _rotationCorrection; }
  // Its object also tells where a dropped weapon is placed.
  const engine::Ref<::RenderController>& RenderController() const { return _renderController; }
  const engine::Ref<engine::AudioSource>& WeaponAudioSource() const { return _weaponAudioSource; }

  // ---- setting up
  // Loads the model's textures. Runs when the view starts, and again when a pooled one is reused.
  virtual void Start();
  // Without a skin, and started again.
  void ReinitView();
  virtual void InitView(const BattleWeapon&) {}
  void InitAudioSource(const engine::Ref<engine::AudioSource>& audioSource) { _weaponAudioSource = audioSource; }
  virtual void OnAttachToCharacter(const ICharacterContainer&) {}

  // ---- parts and skins
  void Attach(const BattleWeaponPart& part);
  // Without the name of a layer the part gets that of the view's look.
  void Attach(const std::string& systemName, WeaponPart::Type type, const std::string& layerName = "");
  void Dettach(WeaponPart::Type type);
  // A skin that still loads is forgotten too.
  void ResetSkinToDefault();

  // ---- the hands of the two sides
  virtual void InitSkin() {}
  virtual void EnableSkin(SkinType type) = 0;
  virtual void SetSkinDiffuseTexture(SkinType, const engine::Ref<engine::Texture>&) {}

  // ---- what the weapon does
  using IWeaponAnimator::HideWeapon;
  using IWeaponAnimator::ShowWeapon;
  virtual void ShowWeapon(Callback, float /*duration*/) {}
  virtual void ShowWeaponImmidiate() {}
  virtual void HideWeapon(Callback, float /*duration*/) {}
  virtual void HideWeaponImmidiate() {}
  void OnUpdateAmmo(const AmmoData&) override {}
  void Shot() override {}
  virtual void Shot(float /*duration*/) {}
  virtual void Bolt(Callback) {}
  void Reload_OLD(const AmmoData&) override {}
  virtual void Reload_OLD(const AmmoData&, float /*duration*/) {}
  // A reload shell by shell begins; Reload without a duration then tells of each shell.
  virtual void StartReload(const AmmoData&) {}
  virtual void Reload(const AmmoData&) {}
  virtual void Reload(const AmmoData&, float /*duration*/) {}
  virtual void InterruptReloading() {}
  void Aim(bool) override {}
  virtual void Inspect() = 0;
  // 1 while its owner runs, else 0.
  virtual void SetSpeed(float speed);

  // ---- the effects of a shot
  // One for each such effect of the event. The emitter stays with the model as long as the battle lasts.
  void EjectShells(const AnimationEventData& data);
  // The effect itself, or what the muzzle part shows in its place.
  const AnimationEffectData& ShotEffect(const AnimationEffectData& effect) const;

  void OnPop() override;
  void OnSendToPool() override;
  // Its parts go back to their own group.
  void AddToPool() override;

 protected:
  void OnCreated() override;
  void OnStarted() override { Start(); }
  virtual int GetWeaponLayer() const = 0;

  std::shared_ptr<WeaponViewStateContext> _context;  // a knife has none

 private:
  void AttachSkin(const std::string& systemName);
  void AttachPart(WeaponViewSlot& slot, const std::string& systemName, WeaponPart::Type type, int layer);
  engine::Ref<WeaponPartViewController> TakePartView(const std::string& systemName, WeaponPart::Type type) const;
  bool PrepareSlot(WeaponViewSlot& slot, WeaponPartBindingType binding, int layer) const;
  void TellContext(WeaponPart::Type type);
  bool HasRenderers(std::string_view operation) const;
  void ShowSkin();

  CameraShakeParameters _shakeParameters;
  engine::Vec3 _rotationCorrection;
  bool _isDoubleHanded = false;
  std::string _systemName;
  engine::Ref<::RenderController> _renderController;
  TextureController _textureController;
  ModelSkin _skin;
  engine::Ref<engine::ParticleSystem> _bulletShellParticleSystem;
  engine::Ref<engine::AudioSource> _weaponAudioSource;

  COMPONENT(BaseWeaponViewController, WeaponSlotController, IWeaponAnimator, IPoolObject)
  FIELDS(_shakeParameters, _rotationCorrection, FIELD_AS(_isDoubleHanded, "IsDoubleHanded"),
         FIELD_AS(_systemName, "SystemName"), FIELD_AS(_renderController, "renderController"), _textureController)
};
