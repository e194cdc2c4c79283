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

// The arms of a remote player, in states that are named after the model in the hands. They hold his weapon, or do one
// other thing with free hands, and then take up the weapon again. What is asked for next ends what they do: it may last
// longer here than it did in his own hands. Durations are seconds.
class ThirdLookWeaponAnimator : public engine::Component {
 public:
  using Callback = std::function<void()>;

  // The clips tell when the hand brings the weapon up, and when the weapon has gone down.
  OptionalAction OnWeaponRaiseUp;
  OptionalAction OnWeaponHide;

  const engine::Ref<engine::Animator>& Animator() const { return _animator; }
  // At every spawn.
  void Initialize(const engine::Ref<BaseWeaponController>& weaponController);

  // By the name of the weapon's model.
  void ShowWeapon(const std::string& name);
  void ShowWeapon(const std::string& name, float duration);
  void ForceSetWeapon(const std::string& name);
  // Calls back when his hands are free, at once if they are.
  void HideWeapon(Callback onHide);
  void HideWeapon(Callback onHide, float duration);

  // The speeds are those of the clips.
  void Shot(float speed = 1);
  void ForcedShot(const std::string& weaponName, const std::string& shotStateName, int n);
  void Reload(float speed = 1);
  void Aim(bool state);

  // Each needs free hands, and calls back when it is over or cut short, unless he dies.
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
  enum class Hands { Free, Armed, PuttingAway };

  void Begin(const std::string& state, Callback onEnd);
  engine::Routine WaitForEnd(std::string state);
  void EndDeed();
  void FinishDeeds();
  void TakeWeapon(const std::string& name);
  void ReturnToWeapon();
  // The one that they are in, or on their way to.
  std::string ArmsState() const;

  void OnFlameShot(StateEventType type);
  void StartFlame();
  void StopFlame();
  void FitStateToDuration(const std::string& suffix, const std::string& parameter, float duration);
  bool IsAnimating() const;

  engine::Ref<engine::Animator> _animator;
  engine::Ref<BaseWeaponController> _weaponController;
  Hands _hands = Hands::Free;
  std::string _currentWeaponSystemName;
  Callback _onHideWeapon;
  engine::RoutineHandle _deed;
  Callback _onDeedEnd;
  float _currentShotTimeout = 0;
  engine::Ref<engine::ParticleSystem> _flameEffect;
  int _flameShots = 0;
  engine::RoutineHandle _durationSettingRoutine;

  COMPONENT(ThirdLookWeaponAnimator, engine::Component)
  FIELDS(_animator)
  METHODS(GlobalEvent)
};
