/*
 * Turns weapon actions into animator parameters, and animator states back into events and
 * callbacks. InitView works out playback speeds from clip lengths and the weapon's timings;
 * enabling the object subscribes the state handlers and sends those speeds. Shot, Reload, Bolt and
 * HideWeapon then set triggers, and the handlers report how the states proceed. Frame events of
 * the clips take a separate path, through AnimationFrameEventHandler to the effects.
 */
#include "battle/presentation/first_look/WeaponViewController.h"

#include <algorithm>

#include "battle/presentation/animator_events/AnimatorEventBehavior.h"
#include "battle/presentation/animator_events/StatePlayback.h"
#include "battle/presentation/first_look/FirstLookEffects.h"
#include "battle/presentation/weapon_parts/WeaponViewStateContext.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"

REGISTER(WeaponViewController)

namespace {
constexpr int SHELLS_FROM_QUALITY = 2;
}

std::string WeaponAnimatorPlaybackData::ToText() const {
  return Format(
      "WholeReloadAnimationSpeed:{0}, \n SingleReloadAnimationSpeed:{1}, \n ShotAnimationSpeed:{2}, \n AimingSpeed:{3} "
      "BoltAnimationSpeed:{4}",
      WholeReloadAnimationSpeed, SingleReloadAnimationSpeed, ShotAnimationSpeed, AimingSpeed, BoltAnimationSpeed);
}

// ---- setting up

void WeaponViewController::OnCreated() {
  BaseWeaponViewController::OnCreated();
  // Virtual, so a view that needs no context overrides it with an empty body and leaves _context
  // null.
  CreateContext();
}
void WeaponViewController::CreateContext() {
  const WeaponViewSlot* muzzle = Slot(WeaponPart::Type::MUZZLE);
  _context = std::make_shared<WeaponViewStateContext>(true, RotationCorrection(), Owner(),
                                                      muzzle ? muzzle->SlotContainer() : nullptr);
}
int WeaponViewController::GetWeaponLayer() const {
  return GameLayers::WEAPON_CAMERA;
}
void WeaponViewController::SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) {
  _skins.SetDiffuseTexture(type, texture);
}

float WeaponViewController::GetAnimationLenght(std::string_view stateName) const {
  const auto state = std::ranges::find(_stateInfos, stateName, &WeaponAnimationStateInfo::StateName);
  if (state != _stateInfos.end()) {
    return state->AnimationOriginalLenght;
  }
  // Layer 0 alone is searched, and of a state with several clips the first gives the length.
  const engine::StateGraph::State* authored =
      _animator && _animator->Graph() ? _animator->Graph()->Content()->Find(0, stateName) : nullptr;
  return authored == nullptr || authored->Clips.empty() ? 0 : authored->Clips.front()->Length();
}
float WeaponViewController::GetWholeReloadLenght() const {
  return GetAnimationLenght("ReloadStart") + GetAnimationLenght("Reload") + GetAnimationLenght("ReloadEnd");
}
float WeaponViewController::SpeedFor(float length, int durationMSec) {
  // A clip of 3 s for an action of 1500 ms gives 3 / 1.5 = 2, twice the normal speed. The test
  // also keeps zero and negative durations out of the division.
  return durationMSec > 0 ? length / (static_cast<float>(durationMSec) / 1000) : 1;
}

void WeaponViewController::InitView(const BattleWeapon& weapon) {
  // Spreads the reload time over start, reload and end together, while the next line gives all of
  // it to the one Reload clip. With clips of 0.5, 2 and 0.5 s and 1500 ms the two speeds are 2 and
  // about 1.33.
  _playback.WholeReloadAnimationSpeed = SpeedFor(GetWholeReloadLenght(), weapon.ReloadDurMSec());
  _playback.SingleReloadAnimationSpeed = SpeedFor(GetAnimationLenght("Reload"), weapon.ReloadDurMSec());
  _playback.BoltAnimationSpeed = SpeedFor(GetAnimationLenght("Bolt"), weapon.BoltDurMSec());
  _playback.ShotAnimationSpeed = SpeedFor(GetAnimationLenght("HipShot"), weapon.ShotDurMSec());
  // A longer clip lowers the value: an AimUp of 1 s gives about 2.59, one of 2 s about 1.30.
  _playback.AimingSpeed = engine::Div(7.0f, GetAnimationLenght("AimUp") * 2.6999998f, 1);
}

void WeaponViewController::OnEnabled() {
  if (!_animator) {
    engine::Log::Error("VIEW error: animator is missing", this);
    return;
  }
  OnInitEventBehaviour();
  OnInitAnimatorParams();
}
void WeaponViewController::OnInitEventBehaviour() {
  _animator->SetLayerWeight(0, 1);
  // Passes each handler on with the name of its state, so a subclass hears more states by
  // overriding InitEvents and calling the base version as well.
  for (const engine::Ref<BaseStateHandler>& handler : _animator->Behaviours<BaseStateHandler>()) {
    InitEvents(handler->StateName(), *handler);
  }
}
void WeaponViewController::InitEvents(const std::string& stateName, BaseStateHandler& handler) {
  if (stateName == "Away") {
    handler.Subscribe(this, &WeaponViewController::OnWeaponAwayEvents);
  } else if (stateName == "Reload") {
    handler.Subscribe(this, &WeaponViewController::OnReloadStateEvents);
  } else if (stateName == "Bolt") {
    handler.Subscribe(this, &WeaponViewController::OnBoltStateEvents);
  } else if (stateName == "Get") {
    handler.Subscribe(this, &WeaponViewController::OnGetWeaponStateEvent);
  }
}
void WeaponViewController::OnInitAnimatorParams() {
  if (IsAnimating()) {
    _animator->SetFloat("ReloadSpeed", _playback.WholeReloadAnimationSpeed);
    _animator->SetFloat("ShotSpeed", _playback.ShotAnimationSpeed);
    _animator->SetFloat("BoltSpeed", _playback.BoltAnimationSpeed);
    _animator->SetFloat("AimMultiplier", _playback.AimingSpeed);
  }
}

void WeaponViewController::OnSendToPool() {
  BaseWeaponViewController::OnSendToPool();
  if (_animatorEventBehavior) {
    _animatorEventBehavior->Clear();
  }
  _skins.Clear();
  // These belong to the last user of the model; kept, they would run for whoever takes it from the
  // pool next.
  _onShowWeapon = _onHideWeapon = nullptr;
  OnBolt.Clear();
}

// ---- what the weapon does

bool WeaponViewController::IsAnimating() const {
  // An active object below an inactive parent counts as hidden too.
  return _animator && _animator->Owner().ActiveInHierarchy();
}

void WeaponViewController::ShowWeapon(Callback onShow) {
  _onShowWeapon = std::move(onShow);
  SetActive(true);
}
void WeaponViewController::ShowWeapon(Callback onShow, float duration) {
  // Has to come first, since the fitting below starts its routine only if the animator is active.
  ShowWeapon(std::move(onShow));
  FitStateToDuration("Get", "GetSpeed", duration);
}
void WeaponViewController::ShowWeaponImmidiate() {
  SetActive(true);
  ResetView();
}
void WeaponViewController::ResetView() {
  // A trigger left over from an interrupted hiding could otherwise start the change again out of
  // Idle.
  _animator->ResetTrigger("ChangeWeapon");
  _animator->Play("Idle");
}

void WeaponViewController::HideWeapon(Callback onHide) {
  // The Away state can only play on an active object; its end hides the object again and runs
  // onHide.
  SetActive(true);
  _onHideWeapon = std::move(onHide);
  if (IsAnimating()) {
    _animator->SetTrigger("ChangeWeapon");
  }
}
void WeaponViewController::HideWeapon(Callback onHide, float duration) {
  HideWeapon(std::move(onHide));
  FitStateToDuration("Away", "AwaySpeed", duration);
}

void WeaponViewController::Shot() {
  if (IsAnimating()) {
    _animator->SetTrigger("Shot");
  }
}
void WeaponViewController::Shot(float duration) {
  // The qualified name bypasses overrides, so a subclass's additions to Shot() don't run for a
  // timed shot.
  WeaponViewController::Shot();
  FitStateToDuration("HipShot", "ShotSpeed", duration);
}

void WeaponViewController::Bolt(Callback onComplete) {
  if (!IsAnimating()) {
    return;
  }
  // Removes all subscribers of OnBolt, not just the callback of the last bolt, so others have to
  // subscribe again after this call.
  OnBolt.Clear();
  if (onComplete) {
    OnBolt.Add(this, "Bolt", std::move(onComplete));
  }
  _animator->SetTrigger("Bolt");
  // A shot that is still waiting is withdrawn, or it could fire once the bolt is done.
  _animator->ResetTrigger("Shot");
}

void WeaponViewController::Reload(const AmmoData&) {
  if (IsAnimating()) {
    _animator->SetTrigger("Reload");
    _animator->ResetTrigger("Shot");
  }
}
void WeaponViewController::Reload(const AmmoData& ammo, float duration) {
  // Bypasses overrides as the timed shot does.
  WeaponViewController::Reload(ammo);
  FitStateToDuration("Reload", "ReloadSpeed", duration);
}

void WeaponViewController::Aim(bool state) {
  // Null in views that create no context. The aim is noted here even while the model is hidden,
  // though the animator isn't told.
  if (_context) {
    _context->IsAim = state;
  }
  if (IsAnimating()) {
    _animator->SetBool("Aiming", state);
  }
}
void WeaponViewController::Inspect() {
  _animator->Play("Inspect");
}

// The strings are taken by value because they are moved on to a routine that runs beyond this
// call.
void WeaponViewController::FitStateToDuration(std::string stateName, std::string parameter, float duration) {
  // One fitting runs at a time for all states: a new request ends the last one, even if the model
  // is hidden and nothing replaces it.
  StopRoutine(_durationSettingRoutine);
  if (IsAnimating()) {
    _durationSettingRoutine =
        StartRoutine(FitState(_animator, std::move(stateName), 0, std::move(parameter), duration));
  }
}

// ---- what the animator tells

void WeaponViewController::OnGetWeaponStateEvent(StateEventType type) {
  if (type == StateEventType::End) {
    RunCallback(_onShowWeapon);
  }
}
void WeaponViewController::OnWeaponAwayEvents(StateEventType type) {
  if (type == StateEventType::End) {
    // Hidden first and the callback taken out of its field before it runs, so that it may show the
    // view again or store another callback without either being undone here.
    SetActive(false);
    RunCallback(std::exchange(_onHideWeapon, nullptr));
  }
}
void WeaponViewController::OnReloadStateEvents(StateEventType type) {
  // With updates left out, Start raises the opening event and the end of the state the completing
  // one.
  if (type != StateEventType::Update) {
    (type == StateEventType::Start ? OnReload : OnReloadComplete)();
  }
}
void WeaponViewController::OnBoltStateEvents(StateEventType type) {
  if (type != StateEventType::Update) {
    (type == StateEventType::Start ? OnBolt : OnBoltComplete)();
  }
}
void WeaponViewController::OnAimUpStateEvent(StateEventType type) {
  if (type == StateEventType::Start) {
    OnAimUp();
  }
}
void WeaponViewController::OnAimDownStateEvent(StateEventType type) {
  if (type == StateEventType::Start) {
    OnAimDown();
  }
}

void WeaponViewController::AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data) {
  // Turns off shells, flashes and sounds together; the state events still arrive.
  if (!_handleEffects) {
    return;
  }
  if (!data) {
    engine::Log::Error("animation handle data is NULL");
    return;
  }
  // Hip and aimed shots are treated alike: both may eject shells, and both have their effects
  // replaced below.
  const bool isShot = data->BelongsTo(FirstLookWeaponAnimatorStates::HipShot) ||
                      data->BelongsTo(FirstLookWeaponAnimatorStates::AimShot);
  if (isShot && engine::App::QualityLevel() >= SHELLS_FROM_QUALITY) {
    EjectShells(*data);
  }
  // Built for each event from the current barrel end and audio source, so no outdated reference is
  // kept.
  const FirstLookEffects effects{"Weapon", BarrelEnd(), WeaponAudioSource()};
  for (const AnimationEffectData& effect : data->effects) {
    // The effects of a shot go through ShotEffect first; others play as the clip names them.
    effects.Play(isShot ? ShotEffect(effect) : effect);
  }
}
