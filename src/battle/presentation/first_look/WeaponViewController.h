#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/presentation/animator_events/BaseStateHandler.h"
#include "battle/presentation/first_look/HandsSkins.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "engine/animation/Animator.h"

class AnimatorEventBehavior;

// How long the clip of a state is, in seconds.
struct WeaponAnimationStateInfo {
  std::string StateName;
  float AnimationOriginalLenght = 0;
  FIELDS(StateName, AnimationOriginalLenght)

  float GetModifiedSpeed(float mult) const { return AnimationOriginalLenght * mult; }
};

// The speeds at which the clips last as long as the weapon's own actions.
struct WeaponAnimatorPlaybackData {
  float WholeReloadAnimationSpeed = 1;
  float SingleReloadAnimationSpeed = 1;
  float BoltAnimationSpeed = 1;
  float ShotAnimationSpeed = 1;
  float AimingSpeed = 1;

  std::string ToText() const;
};

// The weapon in the local player's own hands. It drives the model's animator, reports the ends of its states, and
// plays the shells, flashes and sounds that its clips ask for. While it is hidden the animator hears nothing.
class WeaponViewController : public BaseWeaponViewController {
 public:
  engine::Event<> OnReload;
  engine::Event<> OnReloadComplete;
  engine::Event<> OnBolt;
  engine::Event<> OnBoltComplete;
  engine::Event<> OnAimUp;
  engine::Event<> OnAimDown;

  engine::Ref<engine::Animator> Animator() const override { return _animator; }
  void SetAnimator(const engine::Ref<engine::Animator>& animator) { _animator = animator; }
  void SetHandleEffects(bool handle) { _handleEffects = handle; }
  // As the model lists it, else as its graph has it; 0 for an unknown state.
  float GetAnimationLenght(std::string_view stateName) const;
  float GetWholeReloadLenght() const;

  // The speeds reach the animator when the view is next shown.
  void InitView(const BattleWeapon& weapon) override;
  void InitSkin() override { _skins.Find(Owner()); }
  void EnableSkin(SkinType type) override { _skins.Enable(type); }
  void SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) override;

  // onShow runs at every end of "Get" until another one takes its place, onHide once.
  void ShowWeapon(Callback onShow) override;
  void ShowWeapon(Callback onShow, float duration) override;
  void ShowWeaponImmidiate() override;
  void HideWeapon(Callback onHide) override;
  void HideWeapon(Callback onHide, float duration) override;
  void HideWeaponImmidiate() override { SetActive(false); }
  void SetActive(bool enable) { Owner().SetActive(enable); }
  void ResetView();
  void Shot() override;
  void Shot(float duration) override;
  // The callback runs when the bolt begins to move.
  void Bolt(Callback onComplete) override;
  void Reload(const AmmoData& ammo) override;
  void Reload(const AmmoData& ammo, float duration) override;
  void Reload_OLD(const AmmoData& ammo) override { WeaponViewController::Reload(ammo); }
  void Reload_OLD(const AmmoData& ammo, float duration) override { Reload(ammo, duration); }
  void Aim(bool state) override;
  void Inspect() override;

  void AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data);
  void OnSendToPool() override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  int GetWeaponLayer() const override;

  virtual void CreateContext();
  virtual void OnInitEventBehaviour();
  virtual void InitEvents(const std::string& stateName, BaseStateHandler& handler);
  virtual void OnInitAnimatorParams();
  virtual void OnReloadStateEvents(StateEventType type);
  virtual void OnBoltStateEvents(StateEventType type);
  void OnAimUpStateEvent(StateEventType type);
  void OnAimDownStateEvent(StateEventType type);
  void OnGetWeaponStateEvent(StateEventType type);
  void OnWeaponAwayEvents(StateEventType type);

  bool IsAnimating() const;
  // The speed at which so many seconds of clips last so many milliseconds; 1 for an action that takes no time.
  static float SpeedFor(float length, int durationMSec);

  engine::Ref<engine::Animator> _animator;
  engine::Ref<AnimatorEventBehavior> _animatorEventBehavior;
  WeaponAnimatorPlaybackData _playback;

 private:
  void FitStateToDuration(std::string stateName, std::string parameter, float duration);

  std::vector<WeaponAnimationStateInfo> _stateInfos;
  Callback _onShowWeapon;
  Callback _onHideWeapon;
  bool _handleEffects = true;
  HandsSkins _skins;
  engine::RoutineHandle _durationSettingRoutine;

  COMPONENT(WeaponViewController, BaseWeaponViewController)
  FIELDS(_animator, FIELD_AS(_stateInfos, "stateInfos"))
  METHODS(AnimationFrameEventHandler)
};
