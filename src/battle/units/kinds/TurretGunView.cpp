/*
 * Plays the shots of a gun with turning barrels and lets them run down afterwards. A shot plays
 * its effects, sets the spin timer back to zero and turns the tween on at full speed.
 * CustomUpdate() lets the timer grow, and when no shot has come in time it plays the closing sound
 * and starts the routine that slows the tween to a stop.
 */
#include "battle/units/kinds/TurretGunView.h"

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/effects/WeaponEffectsPool.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Tween.h"
#include "foundation/GameLayers.h"
#include "foundation/SoundManager.h"
#include "foundation/Utils.h"

REGISTER(TurretGunView)

namespace {

constexpr float SLOWEST_TURN_SECONDS = 2;

}  // namespace

void TurretGunView::SingleShotEffect() {
  for (const AnimationEffectData& effect : _shotEffects) {
    // A failed effect ends the shot here: neither the shot sound nor the spin follows, though
    // earlier effects have already been played.
    if (!Play(effect)) {
      return;
    }
  }
  SoundManager::Instance().PlayEffect(_audioSource, "SHOT_GatlingGun_2", AudioPlayMode::Play);
  _currentSpinTime = 0;
  ShotEffect(true);
}

bool TurretGunView::Play(const AnimationEffectData& effect) {
  if (effect.EffectType == WeaponEffectType::MuzzleEffect) {
    const auto flash = BattleEffectManager::Instance().WeaponEffectsPool().GetAttached(effect.EffectName, _shotTarget);
    Vexil::Utils::SetLayerRecursively(flash->Owner(), GameLayers::IGNORE_PHYSICS);
  } else if (effect.EffectType == WeaponEffectType::SoundEffect) {
    if (!_audioSource) {
      engine::Log::Error("Weapon audio source is missing or not initialized!");
      return false;
    }
    const EffectPath folder = WeaponEditorDescription::WeaponDescription::GetPathToEffect(
        "", effect.EffectType, AnimationBindType::ThirdLook, "");
    SoundManager::Instance().PlayEffect(_audioSource, effect.EffectName, folder.path, AudioPlayMode::PlayStop);
  }
  return true;
}

void TurretGunView::ShotEffect(bool spin) {
  // A rundown that still goes on would keep slowing the barrels and then switch the tween off in
  // the middle of new shots.
  StopRoutine(_smoothStopRoutine);
  if (spin) {
    // At the default 4 turns a second, one turn lasts 0.25 seconds.
    _gunTween->SetDuration(engine::Div(1.0f, _shotSpeed, SLOWEST_TURN_SECONDS));
    _gunTween->SetEnabled(true);
  } else {
    _smoothStopRoutine = StartRoutine(SmoothStop());
  }
  _isSpin = spin;
}

engine::Routine TurretGunView::SmoothStop() {
  // Starts at the present speed. With the defaults a turn grows from 0.25 to 2 seconds by 1.5 a
  // second, so the barrels stop after about 1.2 seconds.
  for (float turn = _gunTween->Duration(); turn < SLOWEST_TURN_SECONDS;
       turn += engine::Time::Frame() * _stoppageSpeed) {
    _gunTween->SetDuration(turn);
    co_await engine::EndOfFrame();
  }
  _gunTween->SetEnabled(false);
}

void TurretGunView::CustomUpdate() {
  if (!_isSpin) {
    return;
  }
  _currentSpinTime += engine::Time::Frame();
  if (_currentSpinTime >= _turretShotSpinTimeout) {
    SoundManager::Instance().PlayEffect(_audioSource, "SHOT_GatlingGun_2_End", AudioPlayMode::PlayStop);
    // This clears the spin flag too, so the closing sound plays once for a series.
    ShotEffect(false);
  }
}

// It leaves the pool at rest.
void TurretGunView::OnDisabled() {
  _isSpin = false;
  if (_gunTween) {
    _gunTween->SetEnabled(false);
  }
}
