#pragma once

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// A button that can pulse to draw the eye.
class HUDBtnWithPulseAnimation : public BaseHUDObject {
 public:
  void SetAnimationState(bool active);
  // The pulse starts from the scale that the button has now.
  void UpdateTweenScaleFromToValues();

 protected:
  void OnCreated() override { UpdateTweenScaleFromToValues(); }

 private:
  bool IsRunning() const;

  engine::Ref<engine::AlphaTween> _tweenAlpha;
  engine::Ref<engine::ScaleTween> _tweenScale;

  COMPONENT(HUDBtnWithPulseAnimation, BaseHUDObject)
  FIELDS(_tweenAlpha, _tweenScale)
};

class HUDReloadBtn : public HUDBtnWithPulseAnimation {
 public:
  void SetButtonState(bool active);
  void SetButtonGOState(bool active) { Owner().SetActive(active); }
  void ResetView();

 private:
  engine::Ref<engine::Button> _button;

  COMPONENT(HUDReloadBtn, HUDBtnWithPulseAnimation)
  FIELDS(_button)
};

// A button that is there only when it has a use. Missing parts are skipped.
class HUDSwitchableBtn : public BaseHUDObject {
 public:
  void SetButtonGOState(bool active);
  // Whether it takes touches.
  void SetButtonCompState(bool active);
  virtual void ResetView() { SetButtonGOState(false); }

 private:
  engine::Ref<engine::Object> _btnObj;
  engine::Ref<engine::Button> _button;

  COMPONENT(HUDSwitchableBtn, BaseHUDObject)
  FIELDS(_btnObj, _button)
};

// Strikes an enemy who is close.
class HUDKnifeBtn : public HUDSwitchableBtn {
  COMPONENT(HUDKnifeBtn, HUDSwitchableBtn)
  FIELDS()
};

// Puts down the turret that the player carries.
class HUDPlaceKillStreakBtn : public HUDSwitchableBtn {
 public:
  void Fill() { SetButtonGOState(false); }

  COMPONENT(HUDPlaceKillStreakBtn, HUDSwitchableBtn)
  FIELDS()
};

class HUDCrouchBtn : public engine::Component {
 public:
  void SetButtonState(bool state) { _btnObj->SetActive(state); }
  void UpdateBtnStateSprite(bool crouch);

 private:
  engine::Ref<engine::Object> _btnObj;
  engine::Ref<engine::Widget> _activeSprite;
  engine::Ref<engine::Widget> _inactiveSprite;

  COMPONENT(HUDCrouchBtn, engine::Component)
  FIELDS(_btnObj, _activeSprite, _inactiveSprite)
};

// Held to plant or to defuse.
class HUDPlantingDifusingButton : public BaseHUDObject {
 public:
  void Show(bool planting);
  void Hide() { _mainGO->SetActive(false); }

 private:
  engine::Ref<engine::Object> _mainGO;
  engine::Ref<engine::Object> _bombIconGO;
  engine::Ref<engine::Object> _difuseKitIconGO;

  COMPONENT(HUDPlantingDifusingButton, BaseHUDObject)
  FIELDS(_mainGO, _bombIconGO, _difuseKitIconGO)
};

// The same picture, with how far the work has come.
class HUDPlantingDifusingProgressMarker : public HUDPlantingDifusingButton {
 public:
  void Show(bool planting, float progress);
  void UpdateProgress(float progress);

 private:
  engine::Ref<engine::SpriteWidget> _progressBar;

  COMPONENT(HUDPlantingDifusingProgressMarker, HUDPlantingDifusingButton)
  FIELDS(_progressBar)
};

}  // namespace GameUI::Battle::HUD
