/*
 * Drives three independent behaviours of map props: effects that follow the player's options,
 * animations picked at random with pauses between, and steady rotation. The first acts on option
 * changes, the second on the exit of an animator state and a countdown in OnFrame, the third on
 * frames alone.
 */
#include "battle/presentation/map_effects/MapProps.h"

#include "battle/presentation/animator_events/StateAnimationListener.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "foundation/Utils.h"

REGISTER(AdditionalEffectManager)
REGISTER(MapAnimatedObjectSimpleController)
REGISTER(Rotator)

void AdditionalEffectManager::OnStarted() {
  // The event tells only of later changes, so the present settings are applied here first.
  SyncByOptionSettings();
  OptionsManager::OnOptionChanged().Add(this, &AdditionalEffectManager::OnOptionChanged);
}
void AdditionalEffectManager::OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument&) {
  using enum OptionsManager::OptionFieldType;
  if (field == QualityChanged || field == EnableEffectChanged) {
    SyncByOptionSettings();
  }
}
void AdditionalEffectManager::SyncByOptionSettings() {
  SwitchAll(OptionsManager::QualityLevelIndex() >= 2 && OptionsManager::EnableMapEffects());
}
void AdditionalEffectManager::SwitchAll(bool state) {
  for (const SwitchableEffect& effect : _managedEffects) {
    Vexil::Utils::ChangeGameObjectActiveState(effect.EffectObject, state);
  }
}

void MapAnimatedObjectSimpleController::Subscribe() {
  for (const engine::Ref<StateAnimationListener>& listener : _animator->Behaviours<StateAnimationListener>()) {
    listener->OnStateExit.Add(this, &Self::OnStateExit);
  }
}
void MapAnimatedObjectSimpleController::Unsubscribe() {
  for (const engine::Ref<StateAnimationListener>& listener : _animator->Behaviours<StateAnimationListener>()) {
    listener->OnStateExit.Remove(this, &Self::OnStateExit);
  }
}
void MapAnimatedObjectSimpleController::OnStateExit() {
  // Playing the next state leaves one too.
  if (_states.empty() || _animator->Speed() < 1) {
    return;
  }
  _animator->Play(_states[engine::Random::Range(0, static_cast<int>(_states.size()))]);
  // The chosen state is held at speed 0 until OnFrame has counted the pause down. The low speed
  // also marks that a pause is running, so state exits in the meantime don't pick again.
  _animator->SetSpeed(0);
  _pauseLeft = engine::Random::Range(_delayBetweenActionFrom, _delayBetweenActionTo);
}
void MapAnimatedObjectSimpleController::OnFrame() {
  // The time runs down only while the speed is below 1. With 0.25 seconds left and frames of 0.1,
  // the third frame starts the animator again.
  if (_animator->Speed() < 1 && (_pauseLeft -= engine::Time::Frame()) <= 0) {
    _animator->SetSpeed(1);
  }
}

void Rotator::OnFrame() {
  const engine::Vec3 present = Owner().Angles();
  for (float engine::Vec3::* axis : {&engine::Vec3::x, &engine::Vec3::y, &engine::Vec3::z}) {
    // A turning axis goes on from the sum in _angles, not from the object's present angle; the
    // other axes take the present one, so changes made to them elsewhere are kept. Frame time
    // plays no part: a speed of 2 gives 120 degrees a second at 60 frames.
    _angles.*axis = _speedVector.*axis > 0 ? engine::WrapAngle(_angles.*axis + _speedVector.*axis) : present.*axis;
  }
  Owner().SetAngles(_angles);
}
