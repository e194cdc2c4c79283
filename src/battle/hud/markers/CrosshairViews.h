/*
 * Puts the forms of the crosshair behind one interface, so a caller can report hits and kills
 * without knowing whether the form shows them. The base class holds what the forms share: a
 * container, an indicator and the colour of the sprites. One form answers hits and kills with
 * empty bodies, the other with two widgets that fade out frame by frame.
 */
#pragma once

#include <optional>
#include <vector>

#include "battle/hud/BaseHUDObject.h"
#include "ui/framework/widgets/GroupWidgetTweeners.h"

namespace GameUI::Battle::HUD {

// One form of the crosshair.
class CrosshairViewBase : public BaseHUDObject {
 public:
  // Both answer whether something changed.
  virtual bool SetContainerState(bool active);
  virtual bool SetCantShootByDistanceIndicatorActiveState(bool active);
  // Switches the view's own object, whereas SetContainerState switches _containerGO.
  virtual void SetTotalState(bool active) { Owner().SetActive(active); }
  // With the tween the sprites run from white to the colour; without it they take the colour at
  // once, and a running tween is dropped.
  void SetColor(const engine::Colour& color, bool tween);

  virtual void ShowHitIndicators() = 0;
  virtual void ForceHideHitIndicators() = 0;
  virtual void ShowKillIndicators() = 0;
  virtual void ForceHideKillIndicators() = 0;

 protected:
  // An override has to call this one, or the colour tween stands still.
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _containerGO;
  std::vector<engine::Ref<engine::Widget>> _crosshairSprites;
  float _colorTweenDelay = 0.1f;
  float _colorTweenSpeed = 1;
  engine::Ref<engine::Object> _cantShootByDistanceIndicator;

  std::optional<Additional::GroupWidgetColorTweener> _colorTweener;  // while it runs

  COMPONENT(CrosshairViewBase, BaseHUDObject)
  FIELDS(_containerGO, _crosshairSprites, _colorTweenDelay, _colorTweenSpeed, _cantShootByDistanceIndicator)
};

// A crosshair without marks. The game itself doesn't use it.
class StaticCrosshairView : public CrosshairViewBase {
 public:
  void ShowHitIndicators() override {}
  void ForceHideHitIndicators() override {}
  void ShowKillIndicators() override {}
  void ForceHideKillIndicators() override {}

  COMPONENT(StaticCrosshairView, CrosshairViewBase)
  FIELDS()
};

// A crosshair that marks hits, wider with each, and kills.
class DynamicCrosshairView : public CrosshairViewBase {
 public:
  // Ignored without a hit widget, or while a kill's fade is still at its start.
  void ShowHitIndicators() override;
  void ForceHideHitIndicators() override;
  // Hides the hit marks first, so that the two kinds aren't shown together.
  void ShowKillIndicators() override;
  void ForceHideKillIndicators() override;

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  using Fade = std::optional<Additional::GroupWidgetAlphaTweener>;

  void SetHitRectWidth(float width);

  engine::Ref<engine::Widget> _hitRect;
  engine::Ref<engine::Widget> _crosshairRect;
  engine::Ref<engine::Widget> _killPointersRect;
  // A fraction of the present width, in spite of its name: 0.15 adds 15 percent, rounded up.
  float _hitIndicatorStepPercent = 0.15f;
  // Progress per unit of frame time: at 3, the marks are back at their smallest width after a
  // third of a unit.
  float _hitLerpSpeed = 3;
  // Also the width to which the marks shrink after a hit.
  int _minHitIndicatorsSpan = 2;
  int _maxHitIndicatorsSpan = 10;  // beyond the crosshair's width

  float _startWidth = 0;
  // 0 at the moment of a hit, 1 once the width is back at its minimum.
  float _lerpProgress = 1;
  Fade _hitFade;  // none while the marks are hidden
  Fade _killFade;

  COMPONENT(DynamicCrosshairView, CrosshairViewBase)
  FIELDS(_hitRect, _crosshairRect, _killPointersRect, _hitIndicatorStepPercent, _hitLerpSpeed, _minHitIndicatorsSpan,
         _maxHitIndicatorsSpan)
};

}  // namespace GameUI::Battle::HUD
