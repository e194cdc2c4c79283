#pragma once

#include "battle/presentation/first_look/HandsSkins.h"
#include "battle/presentation/weapon_views/IWeaponAnimator.h"
#include "engine/core/Component.h"

enum class StateEventType;

// The bomb in the local player's hands. It is active from the start of a plant until it is put away.
class BombViewController : public engine::Component, public IItemAnimator {
 public:
  engine::Ref<engine::Animator> Animator() const override { return _animator; }

  // Each callback runs once, at the end of its animation.
  void Show(Callback onShow = nullptr);
  void Plant(Callback onPlant);
  // At once when nothing can be animated.
  void Hide(Callback onHide);
  void Abort();
  void SetActive(bool active);
  void SetSpeed(float speed);

  void InitSkin() { _skins.Find(Owner()); }
  void EnableSkin(SkinType type) { _skins.Enable(type); }
  void SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture) {
    _skins.SetDiffuseTexture(type, texture);
  }

 protected:
  void OnEnabled() override;

 private:
  bool CanAnimate() const;
  void OnGetState(StateEventType type);
  void OnPlantState(StateEventType type);
  void OnAwayState(StateEventType type);

  engine::Ref<engine::Animator> _animator;
  HandsSkins _skins;
  Callback _onShow;
  Callback _onPlant;
  Callback _onHide;

  COMPONENT(BombViewController, engine::Component)
  FIELDS(_animator)
};
