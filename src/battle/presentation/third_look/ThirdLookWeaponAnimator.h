#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "battle/presentation/animator_events/BaseStateHandler.h"
#include "foundation/OptionalAction.h"

namespace engine {
class ParticleSystem;
}
class BaseWeaponController;
enum class KillStreakType : std::uint8_t;

// The arms of a remote player: plays the states that are named after the model in the hands, and reports their ends.
// Durations are seconds.
class ThirdLookWeaponAnimator : public engine::Component {
 public:
  using Callback = std::function<void()>;

  // The clips tell when the hand brings the weapon up, and when the weapon has gone down.
  OptionalAction OnWeaponRaiseUp;
  OptionalAction OnWeaponHide;
  // Both stay set until the next launch, or the player's death.
  Callback OnKillstreakAnimationEnd;
  Callback OnBoosterAnimationEnd;

  const engine::Ref<engine::Animator>& Animator() const { return _animator; }
  // At every spawn.
  void Initialize(const engine::Ref<BaseWeaponController>& weaponController);

  // By the name of the weapon's model.
  void ShowWeapon(const std::string& name);
  void ShowWeapon(const std::string& name, float duration);
  void ForceSetWeapon(const std::string& name);
  void HideWeapon(Callback onHide);
  void HideWeapon(Callback onHide, float duration);

  // The speeds are those of the clips.
  void Shot(float speed = 1);
  void ForcedShot(const std::string& weaponName, const std::string& shotStateName, int n);
  void Reload(float speed = 1);
  void Aim(bool state);

  // After each of these the weapon is taken out again.
  void LaunchGrenade();
  void LaunchKnife(const std::string& knifeName, Callback onComplete);
  void LaunchBooster(const std::string& boosterName, Callback onComplete);
  // Only for those that are launched with the tablet; for the others onComplete never runs.
  void LaunchKillStreak(KillStreakType type, Callback onComplete);

  void ShowBomb();
  void HideBomb(Callback onHide);
  void LaunchPlant(Callback onPlant);

  void ResetStateMachine();
  void Kill() { ResetStateMachine(); }
  // Hears nothing until the next Initialize.
  void Hide();

  void GlobalEvent(const std::string& text);

 protected:
  void OnFrame() override;

 private:
  using Reaction = void (ThirdLookWeaponAnimator::*)(StateEventType);

  static Reaction ReactionTo(const std::string& stateName);
  void OnKnifeHitEvents(StateEventType type);
  void OnThrowGrenadeEvents(StateEventType type);
  void OnBombAway(StateEventType type);
  void OnTabletEvent(StateEventType type);
  void OnPlant(StateEventType type);
  void OnFlameShot(StateEventType type);
  void OnHealEvents(StateEventType type);
  void ReturnToWeapon(Callback onEnd);
  void StartFlame();
  void StopFlame();
  void FitStateToDuration(const std::string& suffix, const std::string& parameter, float duration);
  bool IsAnimating() const;
  void EndDeeds();
  void ReturnFromDeed();
  // The one that they are in, or on their way to.
  std::string ArmsState() const;

  engine::Ref<engine::Animator> _animator;
  engine::Ref<BaseWeaponController> _weaponController;
  Callback _onHideWeapon;
  Callback _onBombHide;
  Callback _onBombPlant;
  Callback _onKnifeAnimationEnd;
  std::string _currentWeaponSystemName;
  float _currentShotTimeout = 0;
  engine::Ref<engine::ParticleSystem> _flameEffect;
  int _flameShots = 0;
  engine::RoutineHandle _durationSettingRoutine;

  COMPONENT(ThirdLookWeaponAnimator, engine::Component)
  FIELDS(_animator)
  METHODS(GlobalEvent)
};
