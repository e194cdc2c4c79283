#pragma once

#include "battle/presentation/animator_events/AnimationEventData.h"
#include "battle/presentation/animator_events/BaseStateHandler.h"
#include "battle/presentation/first_look/HandsSkins.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "engine/animation/Animator.h"

// The grenade in the local player's own hand: taken out and thrown, or put away.
class GrenadeViewController : public BaseGrenadeViewController {
 public:
  const engine::Ref<engine::Animator>& Animator() const { return _animator; }
  void SetHandleEffects(bool handle) { _handleEffects = handle; }

  // onShown runs at every end of "Get" until another one takes its place, onHidden once.
  void ShowGrenade(Callback onShown) override;
  void HideGrenade(Callback onHidden) override;
  void LaunchGrenade() override;

  void InitSkin() override { _skins.Find(Owner()); }
  void EnableSkin(SkinType type) override { _skins.Enable(type); }
  void SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) override;

  void AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data);
  void OnSendToPool() override;

 protected:
  void OnEnabled() override;

 private:
  void OnGetWeaponStateEvent(StateEventType type);
  void OnThrowStateEvent(StateEventType type);
  void OnWeaponAwayEvents(StateEventType type);

  engine::Ref<engine::Animator> _animator;
  Callback _onGrenadeShownHandler;
  Callback _onGrenadeHiddenHandler;
  bool _handleEffects = true;
  HandsSkins _skins;

  COMPONENT(GrenadeViewController, BaseGrenadeViewController)
  FIELDS(_animator)
  METHODS(AnimationFrameEventHandler)
};
