#pragma once

#include <string_view>

#include "battle/presentation/animator_events/BaseStateHandler.h"
#include "battle/presentation/first_look/HandsSkins.h"
#include "battle/presentation/loaders/ModelSkin.h"
#include "battle/presentation/weapon_views/IWeaponAnimator.h"
#include "engine/animation/Animator.h"

// Sits on a tablet or a booster that a player holds: shows it for its one animation, and reports the end.
class BaseItemViewController : public engine::Component, public IItemAnimator {
 public:
  engine::Ref<engine::Animator> Animator() const override { return _animator; }
  // In which hand of a character it hangs.
  bool IsUseRightHand() const { return _isUseRightHand; }
  bool VisualState() const { return Owner().ActiveSelf(); }
  void SetVisualState(bool visible) { Owner().SetActive(visible); }
  // Whether its states report. It can only be switched on.
  bool EventSystemState() const;
  void SetEventSystemState(bool state);

  void Show() { SetVisualState(true); }
  void Hide() { SetVisualState(false); }
  // At the end of the animation onComplete runs and the item hides.
  virtual void Launch(Callback onComplete);
  // Before its time. Only after a launch.
  void Finish() { OnStateEvent(StateEventType::End); }

  // The hands of the two sides.
  void InitSkin() { _skins.Find(Owner()); }
  void EnableSkin(SkinType type) { _skins.Enable(type); }
  void SetSkinDiffuseTexture(SkinType type, const engine::Ref<engine::Texture>& texture);
  // Every renderer of the model takes its material.
  void InitBaseParts();

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  // The handler whose end is that of the animation.
  virtual std::string_view StateHandleName() const = 0;
  virtual bool IsThirdLook() const { return false; }

 private:
  void OnStateEvent(StateEventType type);
  void ShowSkin();

  engine::Ref<engine::Animator> _animator;
  Renderers _baseParts;
  TextureController _textureController;
  bool _isUseRightHand = false;
  Callback _onComplete;
  HandsSkins _skins;
  ModelSkin _skin;

  COMPONENT(BaseItemViewController, engine::Component, IItemAnimator)
  FIELDS(_animator, FIELD_AS(_baseParts, "BaseParts"), FIELD_AS(_textureController, "textureController"),
         FIELD_AS(_isUseRightHand, "isUseRightHand"))
};
