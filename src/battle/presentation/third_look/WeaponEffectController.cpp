/*
 * Turns the events of animation clips into shells, muzzle flashes and sounds. A shot event goes
 * through the view of the current weapon, which chooses the effects, and its sounds use the shot
 * audio source. The effects of other events are played as the clip lists them, through the source
 * given to Init. The weapon is looked up again at each event, so a change of weapon needs no new
 * Init.
 */
#include "battle/presentation/third_look/WeaponEffectController.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/SoundManager.h"

REGISTER(WeaponEffectController)

void WeaponEffectController::Init(const engine::Ref<BaseWeaponController>& weaponController,
                                  const engine::Ref<engine::AudioSource>& audioSource,
                                  const engine::Ref<Battle::IBattlePlayer>& owner) {
  _weaponController = weaponController;
  _audioSource = audioSource;
  _player = owner;
}

void WeaponEffectController::AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data) {
  if (!data) {
    // A clip can carry an event whose data reference is empty; it is logged and the frame goes on.
    engine::Log::Error("[WeaponEffectController] Animation event data reference is null. Please check animations",
                       this);
  } else if (data->BelongsTo(ThirdLookWeaponAnimatorStates::Shot)) {
    HandleShotEffectData(*data);
  } else {
    for (const AnimationEffectData& effect : data->effects) {
      HandleEffect(effect, _audioSource);
    }
  }
}

void WeaponEffectController::HandleShotEffectData(const AnimationEventData& data) {
  // A shot clip may still run when the player has died, and then nothing is shown or heard.
  // Without a player the check is passed over.
  if (_player && _player->IsDead()) {
    return;
  }
  if (!_weaponController) {
    engine::Log::Error("[WeaponEffectController.HandleShotEffectData] ThirdLookWeaponController is null");
    return;
  }
  const std::shared_ptr<BattleWeapon> weapon = _weaponController->CurrentWeapon();
  if (!weapon) {
    engine::Log::Error(
        Format("[WeaponEffectController.HandleShotEffectData] WeaponController exist, but current weapon is not "
               "setted. UserID={0}, ActorID={1}, IsDead={2}",
               _player->UserID(), _player->ActorID(), _player->IsDead()));
    return;
  }
  // A weapon may have no view at this moment; then there is nothing to eject from or to flash at,
  // and the event is dropped without a log entry.
  const engine::Ref<BaseWeaponViewController> view = weapon->WeaponView();
  if (!view) {
    return;
  }
  // Shells need both the configuration's consent and quality level 0; at any other level only the
  // effects below are played.
  if (Configuration::IsThirdLookShellEffectAllowed() && engine::App::QualityLevel() == 0) {
    view->EjectShells(data);
  }
  for (const AnimationEffectData& effect : data.effects) {
    // The clip names a general effect and the view answers with the one to play for this weapon,
    // so one shot clip can serve several weapons.
    HandleEffect(view->ShotEffect(effect), _shotAudioSource);
  }
}

// Only flashes and sounds are handled; an effect of another type is ignored. The audio source
// matters for sounds alone.
void WeaponEffectController::HandleEffect(const AnimationEffectData& effect,
                                          const engine::Ref<engine::AudioSource>& audioSource) {
  if (effect.EffectType == WeaponEffectType::MuzzleEffect) {
    ShowMuzzleEffect(effect.EffectName);
  } else if (effect.EffectType == WeaponEffectType::SoundEffect) {
    // The description gives the folder for third look sounds, and the effect's own name picks the
    // sound in it.
    const EffectPath folder = WeaponEditorDescription::WeaponDescription::GetPathToEffect(
        "", effect.EffectType, AnimationBindType::ThirdLook, "");
    SoundManager::Instance().PlayEffect(audioSource, effect.EffectName, folder.path);
  }
}

void WeaponEffectController::ShowMuzzleEffect(const std::string& name) {
  // Without a muzzle the flash is skipped; GetWeaponTarget has logged the reason by then.
  if (const engine::Ref<engine::Object> muzzle = GetWeaponTarget()) {
    BattleEffectManager::Instance().WeaponEffectsPool().GetAttached(name, muzzle);
  }
}

// Walks from the controller to the weapon, its view and its shot target. The first link that is
// missing is logged with this object's name, and the result is null.
engine::Ref<engine::Object> WeaponEffectController::GetWeaponTarget() const {
  const auto missing = [this](const char* what) {
    engine::Log::Error(Format("JXR-1210 Get weapon target: {0}{1}", what, Name()));
    return nullptr;
  };
  if (!_weaponController) {
    return missing("weapon controller is null");
  }
  const std::shared_ptr<BattleWeapon> weapon = _weaponController->CurrentWeapon();
  if (!weapon) {
    return missing("weapon controller current weapon is null");
  }
  if (!weapon->WeaponView()) {
    return missing("current weapon view is null");
  }
  const engine::Ref<engine::Object> muzzle = weapon->WeaponView()->ShotTarget();
  return muzzle ? muzzle : missing("current weapon shot target is missing");
}
