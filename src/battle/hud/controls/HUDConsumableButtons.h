#pragma once

#include <memory>
#include <vector>

#include "battle/hud/controls/HUDButtons.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/math/Colour.h"

namespace GameUI::Battle::HUD {

// A button for something that is used up: how many are left, and a shade that shrinks as the next gets ready.
class HUDButtonWithRadialProgressBar : public HUDSwitchableBtn {
 public:
  enum class ViewState { None = -1, Active, Cooldown, Inactive };

  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer) { _localPlayer = localPlayer; }
  void ResetView() override;
  ViewState CurrentViewState() const { return _currentViewState; }
  // Of the shade: 1 covers the button.
  float CooldownProgress() const;

 protected:
  void SetCount(int count);
  // The progress is 1 when the next is ready.
  void UpdateViewState(int loadedAmmo, float cooldownProgress, bool usable);
  virtual void SetViewState(ViewState vs);

  engine::Ref<FirstLookBattlePlayer> _localPlayer;

 private:
  std::vector<engine::Ref<engine::Object>> _viewStates;  // by ViewState; one is shown
  engine::Ref<engine::SpriteWidget> _cooldownSprite;
  engine::Ref<engine::Label> _countLabel;
  engine::Colour _activeCountColor = engine::Colour::White();
  engine::Colour _inactiveCountColor = engine::Colour::FromBytes(255, 106, 84);

  ViewState _currentViewState = ViewState::None;

  COMPONENT(HUDButtonWithRadialProgressBar, HUDSwitchableBtn)
  FIELDS(_viewStates, _cooldownSprite, _countLabel, _activeCountColor, _inactiveCountColor)
};

// Heals. Hidden for a kit without a booster.
class HUDBoosterBtn : public HUDButtonWithRadialProgressBar {
 public:
  void Fill();
  void ResetView() override;
  void OnBoosterHasBeenLaunched(const std::shared_ptr<BattleBooster>& booster);
  // Of health or armour.
  void OnLocalUserHPChanged();
  // It pulses only while there is something left.
  void SetAnimationState(bool active);
  void UpdateTweenScaleFromToValues() { _pulseAnimCtrl->UpdateTweenScaleFromToValues(); }

 protected:
  void OnPhysicsStep() override;
  void SetViewState(ViewState vs) override;

 private:
  engine::Ref<HUDBtnWithPulseAnimation> _pulseAnimCtrl;
  engine::Ref<engine::SpriteWidget> _boosterSprite;
  engine::Ref<engine::SpriteWidget> _boosterRedSprite;
  engine::Vec2 _boosterSpriteFitRect{111, 111};
  engine::Vec2 _boosterSpriteFitRectRed{196, 196};
  float _inactiveBoosterIconAlpha = 0.4f;

  std::shared_ptr<BattleBooster> _bb;

  COMPONENT(HUDBoosterBtn, HUDButtonWithRadialProgressBar)
  FIELDS(_pulseAnimCtrl, _boosterSprite, _boosterRedSprite, _boosterSpriteFitRect, _boosterSpriteFitRectRed,
         _inactiveBoosterIconAlpha)
};

// Throws the grenade of one slot. Hidden while that is empty.
class HUDGrenadeBtn : public HUDButtonWithRadialProgressBar {
 public:
  void Fill();
  void ResetView() override;
  void OnGrenadeHasBeenLaunched(const std::shared_ptr<BattleGrenade>& grenade);
  const engine::Ref<engine::Widget>& MainWidget() const { return _mainWidget; }

 protected:
  void OnPhysicsStep() override;
  void SetViewState(ViewState vs) override;

 private:
  engine::Ref<engine::Widget> _mainWidget;
  engine::Ref<engine::SpriteWidget> _grenadeSprite;
  engine::Vec2 _grenadeSpriteFitRect{111, 111};
  float _inactiveGrenadeIconAlpha = 0.4f;
  GrenadeSlotNumber _slot = GrenadeSlotNumber::None;

  std::shared_ptr<BattleGrenade> _gr;

  COMPONENT(HUDGrenadeBtn, HUDButtonWithRadialProgressBar)
  FIELDS(_mainWidget, _grenadeSprite, _grenadeSpriteFitRect, _inactiveGrenadeIconAlpha, _slot)
};

}  // namespace GameUI::Battle::HUD
