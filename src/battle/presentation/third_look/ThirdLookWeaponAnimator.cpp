#include "battle/presentation/third_look/ThirdLookWeaponAnimator.h"

#include "battle/presentation/animator_events/StatePlayback.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/animation/AnimatorGraph.h"
#include "engine/core/Constraints.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Particles.h"
#include "foundation/AnimationExtension.h"
#include "foundation/Lookup.h"

REGISTER(ThirdLookWeaponAnimator)

namespace {
constexpr int ARMS = 1;
constexpr float FADE = 0.25f;
// So long after a shot the arms keep their pose.
constexpr float SHOT_TIMEOUT = 2;
}  // namespace

void ThirdLookWeaponAnimator::Initialize(const engine::Ref<BaseWeaponController>& weaponController) {
  _weaponController = weaponController;
  const auto handlers = _animator->Behaviours<BaseStateHandler>();
  if (handlers.empty()) {
    engine::Log::Error("ATTENTION!!! Something wron with handlers");
  }
  for (const engine::Ref<BaseStateHandler>& handler : handlers) {
    if (const Reaction reaction = ReactionTo(handler->StateName())) {
      handler->Subscribe(this, reaction);
    }
  }
}

ThirdLookWeaponAnimator::Reaction ThirdLookWeaponAnimator::ReactionTo(const std::string& stateName) {
  static const std::map<std::string, Reaction> reactions = {{"QuickHit", &Self::OnKnifeHitEvents},
                                                            {"Throw", &Self::OnThrowGrenadeEvents},
                                                            {"BombAway", &Self::OnBombAway},
                                                            {"TabletEnd", &Self::OnTabletEvent},
                                                            {"Plant", &Self::OnPlant},
                                                            {"FlameShot", &Self::OnFlameShot},
                                                            {"Heal", &Self::OnHealEvents}};
  return ValueOr(reactions, stateName);
}

bool ThirdLookWeaponAnimator::IsAnimating() const {
  return _animator && _animator->Owner().ActiveInHierarchy();
}

// ---- weapons

void ThirdLookWeaponAnimator::ShowWeapon(const std::string& name) {
  _animator->CrossFade(name + ".Get", FADE, ARMS);
  _currentWeaponSystemName = name;
}
void ThirdLookWeaponAnimator::ShowWeapon(const std::string& name, float duration) {
  ShowWeapon(name);
  FitStateToDuration(".Get", "GetSpeed", duration);
}
void ThirdLookWeaponAnimator::ForceSetWeapon(const std::string& name) {
  _animator->Play(name + ".Idle", ARMS);
  _currentWeaponSystemName = name;
}

void ThirdLookWeaponAnimator::HideWeapon(Callback onHide) {
  if (_animator->GetBool("Shot")) {
    _animator->Step(0);  // what he fired just before is seen first
  }
  _onHideWeapon = std::move(onHide);
  _animator->SetTrigger("ChangeWeapon");
}
void ThirdLookWeaponAnimator::HideWeapon(Callback onHide, float duration) {
  HideWeapon(std::move(onHide));
  FitStateToDuration(".Away", "AwaySpeed", duration);
}

void ThirdLookWeaponAnimator::FitStateToDuration(const std::string& suffix, const std::string& parameter,
                                                 float duration) {
  StopRoutine(_durationSettingRoutine);
  if (IsAnimating()) {
    _durationSettingRoutine =
        StartRoutine(FitState(_animator, _currentWeaponSystemName + suffix, ARMS, parameter, duration));
  }
}

void ThirdLookWeaponAnimator::GlobalEvent(const std::string& text) {
  if (ParseGlobalEvent(text)) {
    OnWeaponRaiseUp.Execute();
  } else {
    OnWeaponHide.Execute();
    RunCallback(_onHideWeapon);
  }
}

void ThirdLookWeaponAnimator::Shot(float) {
  if (_animator->ActiveAndEnabled()) {
    EndDeeds();
  }
  _animator->SetTrigger("Shot");
  _animator->SetBool("ShotTimeout", true);
  _currentShotTimeout = 0;
}
// What he does lasts longer here than in his own hands, and may still wait for the end of what he did before. He fires,
// so both are over.
void ThirdLookWeaponAnimator::EndDeeds() {
  ReturnFromDeed();
  if (_animator->GetBool("ChangeWeapon")) {
    _animator->Step(0);
  }
  const std::shared_ptr<BattleWeapon> weapon = _weaponController ? _weaponController->CurrentWeapon() : nullptr;
  const bool switches = weapon && weapon->ModelName() != _currentWeaponSystemName;
  if (!switches && ArmsState() == _currentWeaponSystemName + ".Away") {
    GlobalEvent("false");
    _animator->Step(0);
    ReturnFromDeed();
  }
}
void ThirdLookWeaponAnimator::ReturnFromDeed() {
  if (!ArmsState().starts_with(_currentWeaponSystemName + ".")) {
    _animator->Play(_currentWeaponSystemName + ".Get", ARMS);
    _animator->Step(0);
    _animator->Step(0);  // the end of the deed has asked for the weapon too
  }
}
void ThirdLookWeaponAnimator::ForcedShot(const std::string& weaponName, const std::string& shotStateName, int n) {
  _animator->Play(weaponName + "." + shotStateName + std::to_string(n), ARMS);
  _animator->SetBool("ShotTimeout", true);
}
void ThirdLookWeaponAnimator::OnFrame() {
  if (!IsAnimating() || !_animator->GetBool("ShotTimeout")) {
    return;
  }
  _currentShotTimeout += engine::Time::Frame();
  if (_currentShotTimeout > SHOT_TIMEOUT) {
    _currentShotTimeout = 0;
    _animator->SetBool("ShotTimeout", false);
  }
}
std::string ThirdLookWeaponAnimator::ArmsState() const {
  const engine::StateInfo next = _animator->Next(ARMS);
  return engine::NameOfHash(next.NameHash != 0 ? next.NameHash : _animator->Current(ARMS).NameHash);
}
void ThirdLookWeaponAnimator::Reload(float) {
  _animator->SetTrigger("Reload");
}
void ThirdLookWeaponAnimator::Aim(bool state) {
  _animator->SetBool("Aiming", state);
}

// ---- other things in his hands

void ThirdLookWeaponAnimator::LaunchGrenade() {
  HideWeapon([this] { _animator->Play("Grenade.Throw", ARMS); });
}
void ThirdLookWeaponAnimator::LaunchKnife(const std::string& knifeName, Callback onComplete) {
  _onKnifeAnimationEnd = std::move(onComplete);
  _animator->Play(knifeName + ".QuickHit" + std::to_string(engine::Random::Range(1, 3)), ARMS);
}
void ThirdLookWeaponAnimator::LaunchBooster(const std::string& boosterName, Callback onComplete) {
  OnBoosterAnimationEnd = std::move(onComplete);
  _animator->Play(boosterName + ".Heal", ARMS);
}
void ThirdLookWeaponAnimator::LaunchKillStreak(KillStreakType type, Callback onComplete) {
  if (type >= KillStreakType::Radar && type <= KillStreakType::HelicopterTurret) {
    OnKillstreakAnimationEnd = std::move(onComplete);
    _animator->Play("Tablet.Start", ARMS);
  }
}

void ThirdLookWeaponAnimator::ShowBomb() {
  _animator->CrossFade("Bomb.Get", FADE, ARMS);
}
void ThirdLookWeaponAnimator::LaunchPlant(Callback onPlant) {
  _onBombPlant = std::move(onPlant);
  ShowBomb();
}
void ThirdLookWeaponAnimator::HideBomb(Callback onHide) {
  engine::Log::Info("HideBomb()");
  _onBombHide = std::move(onHide);
  _animator->SetTrigger("ChangeWeapon");
}

// ---- what the animator tells

void ThirdLookWeaponAnimator::OnKnifeHitEvents(StateEventType type) {
  if (type == StateEventType::End) {
    ReturnToWeapon(std::exchange(_onKnifeAnimationEnd, nullptr));
  }
}
void ThirdLookWeaponAnimator::OnThrowGrenadeEvents(StateEventType type) {
  if (type == StateEventType::End) {
    ReturnToWeapon(nullptr);
  }
}
void ThirdLookWeaponAnimator::OnTabletEvent(StateEventType type) {
  if (type == StateEventType::End) {
    ReturnToWeapon(OnKillstreakAnimationEnd);
  }
}
void ThirdLookWeaponAnimator::OnHealEvents(StateEventType type) {
  if (type == StateEventType::End) {
    ReturnToWeapon(OnBoosterAnimationEnd);
  }
}
void ThirdLookWeaponAnimator::ReturnToWeapon(Callback onEnd) {
  RunCallback(std::move(onEnd));
  ShowWeapon(_currentWeaponSystemName);
}
void ThirdLookWeaponAnimator::OnBombAway(StateEventType type) {
  if (type == StateEventType::End) {
    RunCallback(_onBombHide);
  }
}
void ThirdLookWeaponAnimator::OnPlant(StateEventType type) {
  if (type == StateEventType::End) {
    RunCallback(_onBombPlant);
  }
}

// One shot fades into the next, so the flame burns as long as any of them runs.
void ThirdLookWeaponAnimator::OnFlameShot(StateEventType type) {
  if (type == StateEventType::Start) {
    ++_flameShots;
    StartFlame();
  } else if (type == StateEventType::End && --_flameShots <= 0) {
    StopFlame();
  }
}
void ThirdLookWeaponAnimator::StartFlame() {
  const std::shared_ptr<BattleWeapon> weapon = _weaponController->CurrentWeapon();
  if (!weapon || !weapon->WeaponView()) {
    return;
  }
  if (!_flameEffect) {
    _flameEffect = BattleEffectManager::Instance()
                       .WeaponEffectsPool()
                       .GetFromPool("FlameStream_enemy")
                       ->Get<engine::ParticleSystem>();
  }
  const engine::Ref<engine::Object> muzzle = weapon->WeaponView()->ShotTarget();
  const engine::Ref<engine::ParentConstraint> follow = _flameEffect->Get<engine::ParentConstraint>();
  follow->SetSources({{muzzle, 1}});
  follow->SetActive(true);
  _flameEffect->Owner().SetPose(muzzle->Position(), muzzle->Rotation());
  _flameEffect->Play();
}
void ThirdLookWeaponAnimator::StopFlame() {
  _flameShots = 0;
  if (_flameEffect) {
    _flameEffect->StopEmitting();
  }
}

// ---- death and the end of the battle

void ThirdLookWeaponAnimator::ResetStateMachine() {
  StopFlame();
  _animator->Play(_currentWeaponSystemName.empty() ? "New State" : _currentWeaponSystemName + ".Idle", ARMS);
  for (const char* wish : {"Shot", "Reload", "ChangeWeapon"}) {
    _animator->ResetTrigger(wish);
  }
  _onHideWeapon = _onBombHide = _onBombPlant = _onKnifeAnimationEnd = nullptr;
  OnKillstreakAnimationEnd = OnBoosterAnimationEnd = nullptr;
}

void ThirdLookWeaponAnimator::Hide() {
  ResetStateMachine();
  OnWeaponRaiseUp = OnWeaponHide = {};
  for (const engine::Ref<BaseStateHandler>& handler : _animator->Behaviours<BaseStateHandler>()) {
    if (const Reaction reaction = ReactionTo(handler->StateName())) {
      handler->Unsubscribe(this, reaction);
    }
  }
}
