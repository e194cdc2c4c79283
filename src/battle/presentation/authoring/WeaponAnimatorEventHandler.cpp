/*
 * Turns the events of weapon clips into sounds and muzzle flashes outside a battle. Init comes
 * first, since the handlers use the view and the audio source that it sets. A frame event builds
 * an asset path for each of its effects: muzzle effects become clones in a list, and other paths
 * are played as sounds if a clip loads. UpdateManual then ages, samples and removes the clones.
 */
#include "battle/presentation/authoring/WeaponAnimatorEventHandler.h"

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/effects/BasePoolObject.h"
#include "battle/presentation/effects/MuzzleEffect.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "engine/audio/AudioSource.h"

REGISTER(WeaponAnimatorEventHandler)

void WeaponAnimatorEventHandler::Init(const engine::Ref<BaseWeaponViewController>& weaponView) {
  _weaponView = weaponView;
  _audioSource = Owner().Add<engine::AudioSource>();
}

void WeaponAnimatorEventHandler::AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data) {
  for (const AnimationEffectData& effect : data->effects) {
    const EffectPath asset = WeaponEditorDescription::WeaponDescription::GetPathToEffect("", effect.EffectType,
                                                                                         data->AnimationBindType, "") +
                             effect.EffectName;
    if (effect.EffectType == WeaponEffectType::MuzzleEffect) {
      ShowFlash(asset.path);
    } else if (const auto clip = engine::Assets::Load<engine::AudioClip>(asset.path)) {
      _audioSource->PlayOnce(clip);
    }
  }
}

void WeaponAnimatorEventHandler::ShowFlash(const std::string& path) {
  const engine::Ref<MuzzleEffect> prefab = engine::Assets::Load<MuzzleEffect>(path);
  if (!prefab) {
    return;
  }
  const engine::Ref<MuzzleEffect> flash = engine::Clone(prefab, _weaponView->ShotTarget());
  flash->Owner().SetLocalPosition({});
  const auto timer = flash->Get<WeaponsEffectsPool::ReturnToPoolAfterSeconds>();
  timer->SetEnabled(false);  // there is no pool to return to
  // The delay of the switched-off timer becomes the flash's lifetime, so UpdateManual has to end
  // it.
  _effectPlaybackList.push_back({flash, timer->ReturnToPoolDelay()});
}

void WeaponAnimatorEventHandler::UpdateManual(float deltaTime, float timeScale) {
  for (EditorEffectPlaybackInfo& flash : _effectPlaybackList) {
    flash.currentPlaybackTime += deltaTime;
    // With a lifetime of 0.5 and steps of 0.2, the flash is sampled at 0.2 and 0.4 and destroyed
    // at 0.6. Its age ignores timeScale, which goes to Sample alone.
    if (flash.currentPlaybackTime >= flash.playbackTime) {
      engine::DestroyNow(flash.effect->Owner());
    } else {
      flash.effect->Sample(deltaTime, timeScale);
    }
  }
  // Entries are dropped after the loop, as erasing inside it would upset the iteration. The test
  // relies on a reference reading as empty once its object is destroyed.
  std::erase_if(_effectPlaybackList, [](const EditorEffectPlaybackInfo& flash) { return !flash.effect; });
}

void WeaponAnimatorEventHandler::SwitcherAnimationEventHandler(const engine::Ref<SwitcherEventData>& data) {
  _weaponView->Owner().SetActive(data->state);
}
void WeaponAnimatorEventHandler::GlobalEvent(const std::string& text) {
  _weaponView->Owner().SetActive(ParseGlobalEvent(text));
}
