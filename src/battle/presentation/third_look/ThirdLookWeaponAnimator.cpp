/*
 * Drives the arms layer of a soldier's animator through weapon changes, shots, reloads and deeds
 * such as a throw or a booster. _hands tells whether he holds his weapon, is putting it away or
 * has his hands free, and decides what later calls do. Begin starts a deed, and a routine waits
 * for its end and returns to the weapon. HideWeapon is completed by GlobalEvent, which frees the
 * hands and runs the callback.
 */
#include "battle/presentation/third_look/ThirdLookWeaponAnimator.h"

#include "battle/presentation/animator_events/StatePlayback.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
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
// The arms state that marks the end of a deed, and the one to reset to when no weapon is known.
constexpr const char* REST = "New State";
constexpr float FADE = 0.25f;
constexpr float AWAY_FADE = 0.1f;
// For anything but a switch he lets go of the weapon quickly.
constexpr float AWAY_SPEED = 2;
// So long after a shot the arms keep their pose.
constexpr float SHOT_TIMEOUT = 2;
constexpr const char* FLAME_SHOT = "FlameShot";
}  // namespace

void ThirdLookWeaponAnimator::Initialize(const engine::Ref<BaseWeaponController>& weaponController) {
  _weaponController = weaponController;
  const auto handlers = _animator->Behaviours<BaseStateHandler>();
  // This is logged and no more: the loop below is then empty, so no flame will start, but the rest
  // still works.
  if (handlers.empty()) {
    engine::Log::Error("ATTENTION!!! Something wron with handlers");
  }
  for (const engine::Ref<BaseStateHandler>& handler : handlers) {
    if (handler->StateName() == FLAME_SHOT) {
      handler->Subscribe(this, &Self::OnFlameShot);
    }
  }
}

bool ThirdLookWeaponAnimator::IsAnimating() const {
  return _animator && _animator->Owner().ActiveInHierarchy();
}

std::string ThirdLookWeaponAnimator::ArmsState() const {
  // During a fade the state being entered counts, not the one being left. A hash of 0 means that
  // no state is being entered.
  const engine::StateInfo next = _animator->Next(ARMS);
  return engine::NameOfHash(next.NameHash != 0 ? next.NameHash : _animator->Current(ARMS).NameHash);
}

// ---- what the hands do

void ThirdLookWeaponAnimator::Begin(const std::string& state, Callback onEnd) {
  // Ends the deed before this one, so that its callback runs before the new one takes its place.
  EndDeed();
  _hands = Hands::Free;
  _onDeedEnd = std::move(onEnd);
  _animator->Play(state, ARMS);
  // An inactive animator wouldn't reach the state, so no wait is started. The callback then stays
  // stored until a later call ends the deed or drops it.
  if (IsAnimating()) {
    _deed = StartRoutine(WaitForEnd(state));
  }
}
// Takes the name by value, since the routine outlives the caller's string.
engine::Routine ThirdLookWeaponAnimator::WaitForEnd(std::string state) {
  // Both waits are needed: right after Play the layer may still report REST, which would end the
  // deed at once.
  co_await engine::Until([&] { return ArmsState() == state; });
  co_await engine::Until([&] { return ArmsState() == REST; });
  ReturnToWeapon();
}
void ThirdLookWeaponAnimator::EndDeed() {
  StopRoutine(_deed);
  // The callback is taken out before it runs, so it can begin another deed without being run
  // twice.
  RunCallback(std::exchange(_onDeedEnd, nullptr));
}

// He fires, strikes or reloads, so all that he did before is over. What still waited for free hands passes unseen.
void ThirdLookWeaponAnimator::FinishDeeds() {
  if (_hands == Hands::Armed || !_animator->ActiveAndEnabled()) {
    return;
  }
  // Stands in for the event of the clip. The callback that it runs may begin a deed, such as the
  // grenade throw, which the next check then ends as well; so the two checks must stay in this
  // order.
  if (_hands == Hands::PuttingAway) {
    GlobalEvent("false");
  }
  if (_hands == Hands::Free) {
    ReturnToWeapon();
  }
  // Evaluates the animator without letting time pass, so that the change of state takes hold
  // before the caller sets its trigger.
  _animator->Step(0);
}

void ThirdLookWeaponAnimator::TakeWeapon(const std::string& name) {
  // Comes first because the callback of a deed may change the hands or the weapon; what is set
  // below then wins.
  EndDeed();
  _hands = Hands::Armed;
  _currentWeaponSystemName = name;
}
// To the one that he has by now.
void ThirdLookWeaponAnimator::ReturnToWeapon() {
  const std::shared_ptr<BattleWeapon> weapon = _weaponController ? _weaponController->CurrentWeapon() : nullptr;
  // The controller's weapon goes before the remembered name, since he may have switched during the
  // deed. With neither, the arms are left as they are.
  if (const std::string name = weapon ? weapon->ModelName() : _currentWeaponSystemName; !name.empty()) {
    ShowWeapon(name);
  }
}

// ---- weapons

void ThirdLookWeaponAnimator::ShowWeapon(const std::string& name) {
  TakeWeapon(name);
  _animator->CrossFade(name + ".Get", FADE, ARMS);
}
void ThirdLookWeaponAnimator::ShowWeapon(const std::string& name, float duration) {
  ShowWeapon(name);
  // The name of the state is built from _currentWeaponSystemName, so the call above has to set it
  // first.
  FitStateToDuration(".Get", "GetSpeed", duration);
}
void ThirdLookWeaponAnimator::ForceSetWeapon(const std::string& name) {
  TakeWeapon(name);
  _animator->Play(name + ".Idle", ARMS);
}

void ThirdLookWeaponAnimator::HideWeapon(Callback onHide) {
  if (_animator->GetBool("Shot")) {
    _animator->Step(0);  // what he fired just before is seen first
  }
  _animator->ResetTrigger("Reload");
  // A fit still running belongs to an earlier clip; the overload with a duration starts its own
  // afterwards.
  StopRoutine(_durationSettingRoutine);
  _animator->SetFloat("AwaySpeed", AWAY_SPEED);
  EndDeed();
  _onHideWeapon = std::move(onHide);
  // An armed soldier plays the clip and the callback waits for its event. With free hands there is
  // nothing to put away, so it runs at once. If he is already putting the weapon away, the new
  // callback replaces the old one and the clip runs on.
  if (_hands == Hands::Armed) {
    _hands = Hands::PuttingAway;
    _animator->CrossFade(_currentWeaponSystemName + ".Away", AWAY_FADE, ARMS);
  } else if (_hands == Hands::Free) {
    GlobalEvent("false");
  }
}
void ThirdLookWeaponAnimator::HideWeapon(Callback onHide, float duration) {
  HideWeapon(std::move(onHide));
  // With free hands the callback has already run and there is no clip to fit.
  if (_hands == Hands::PuttingAway) {
    FitStateToDuration(".Away", "AwaySpeed", duration);
  }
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
  } else if (_hands != Hands::Armed) {  // else he has kept it, and the clip is just being left
    // Set before the listeners run, so that one which begins a deed or takes a weapon isn't
    // overruled afterwards.
    _hands = Hands::Free;
    OnWeaponHide.Execute();
    RunCallback(_onHideWeapon);
  }
}

void ThirdLookWeaponAnimator::Shot(float) {
  FinishDeeds();
  _animator->SetTrigger("Shot");
  _animator->SetBool("ShotTimeout", true);
  // Restarts the count that OnFrame raises, so shots one second apart keep the bool set.
  _currentShotTimeout = 0;
}
void ThirdLookWeaponAnimator::ForcedShot(const std::string& weaponName, const std::string& shotStateName, int n) {
  FinishDeeds();
  _animator->Step(0);  // what he is just taking up is seen first
  // The weapon "Axe", the state "Hit" and 2 make "Axe.Hit2".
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
void ThirdLookWeaponAnimator::Reload(float) {
  FinishDeeds();
  _animator->SetTrigger("Reload");
}
void ThirdLookWeaponAnimator::Aim(bool state) {
  _animator->SetBool("Aiming", state);
}

// ---- other things in his hands

void ThirdLookWeaponAnimator::LaunchGrenade() {
  // The throw waits until the weapon is away. If he fires before that, FinishDeeds begins the
  // throw and ends it at once.
  HideWeapon([this] { Begin("Grenade.Throw", nullptr); });
}
void ThirdLookWeaponAnimator::LaunchKnife(const std::string& knifeName, Callback onComplete) {
  Begin(knifeName + ".QuickHit" + std::to_string(engine::Random::Range(1, 3)), std::move(onComplete));
}
void ThirdLookWeaponAnimator::LaunchBooster(const std::string& boosterName, Callback onComplete) {
  Begin(boosterName + ".Heal", std::move(onComplete));
}
void ThirdLookWeaponAnimator::LaunchKillStreak(KillStreakType type, Callback onComplete) {
  // A killstreak without a model gives him nothing to hold, so neither the clip nor the callback
  // runs.
  if (!Battle::Killstreaks::BattleKillstreaksController::GetModelName(type).empty()) {
    Begin("Tablet.Start", std::move(onComplete));
  }
}

void ThirdLookWeaponAnimator::ShowBomb() {
  LaunchPlant(nullptr);
}
void ThirdLookWeaponAnimator::LaunchPlant(Callback onPlant) {
  Begin("Bomb.Get", std::move(onPlant));
}
void ThirdLookWeaponAnimator::HideBomb(Callback onHide) {
  engine::Log::Info("HideBomb()");
  // The hands may be free for another deed, so the state is checked, too. Begin ends the planting
  // first and thereby runs its callback.
  if (_hands == Hands::Free && ArmsState().starts_with("Bomb.")) {
    return Begin("Bomb.Away", std::move(onHide));
  }
  // He hasn't taken it out yet, or has fired since.
  RunCallback(std::move(onHide));
  // An armed soldier would otherwise take out the weapon that he already holds.
  if (_hands != Hands::Armed) {
    ReturnToWeapon();
  }
}

// One shot fades into the next, so the flame burns as long as any of them runs.
void ThirdLookWeaponAnimator::OnFlameShot(StateEventType type) {
  if (type == StateEventType::Start) {
    // Two overlapping shots count 1, 2, 1, 0, and the flame stops at the last step.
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
  // Taken from the pool once and kept; later shots move the same effect and play it again.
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
  // Puts the effect at the muzzle at once, without waiting for the constraint to move it there.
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
  // Dropped before EndDeed, which would otherwise run the callback of a deed that was cut off.
  _onHideWeapon = _onDeedEnd = nullptr;
  EndDeed();
  if (_currentWeaponSystemName.empty()) {
    _animator->Play(REST, ARMS);
  } else {
    ForceSetWeapon(_currentWeaponSystemName);
  }
  for (const char* wish : {"Shot", "Reload"}) {
    // A trigger stays set until a transition uses it, so an unmet shot or reload would still play
    // after the reset.
    _animator->ResetTrigger(wish);
  }
}

void ThirdLookWeaponAnimator::Hide() {
  ResetStateMachine();
  OnWeaponRaiseUp = OnWeaponHide = {};
  for (const engine::Ref<BaseStateHandler>& handler : _animator->Behaviours<BaseStateHandler>()) {
    // Undoes what Initialize subscribed.
    handler->Unsubscribe(this, &Self::OnFlameShot);
  }
}
