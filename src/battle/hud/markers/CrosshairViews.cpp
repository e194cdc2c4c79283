/*
 * Switches the parts of a crosshair on and off and animates its colour and marks. Each animation
 * sits in an optional that OnFrame advances while it is filled; replacing the optional restarts
 * it, and resetting it stops it. Hits and kills share the view: a kill clears the hit marks, and
 * new hits are ignored until the kill's fade has begun to move.
 */
#include "battle/hud/markers/CrosshairViews.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/ui/Widget.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

using Additional::GroupWidgetAlphaTweener;
using engine::Ref;

REGISTER(CrosshairViewBase)
REGISTER(StaticCrosshairView)
REGISTER(DynamicCrosshairView)

namespace {

// The marks are put back to full alpha first, since the ForceHide methods leave them at 0.
GroupWidgetAlphaTweener StartFade(const Ref<engine::Widget>& marks, float delay, float speed) {
  GroupWidgetAlphaTweener fade({marks}, 1, 0, delay, speed);
  fade.ResetToStart();
  fade.SetProcessTween(true);
  return fade;
}

}  // namespace

bool CrosshairViewBase::SetContainerState(bool active) {
  return Vexil::Utils::ChangeGameObjectActiveState(_containerGO, active);
}

bool CrosshairViewBase::SetCantShootByDistanceIndicatorActiveState(bool active) {
  return Vexil::Utils::ChangeGameObjectActiveState(_cantShootByDistanceIndicator, active);
}

void CrosshairViewBase::SetColor(const engine::Colour& color, bool tween) {
  if (tween) {
    _colorTweener.emplace(_crosshairSprites, engine::Colour::White(), color, _colorTweenDelay, _colorTweenSpeed);
    _colorTweener->SetProcessTween(true);
    return;
  }
  // A tween left in place would paint over the new colour in the next frame.
  _colorTweener.reset();
  for (const Ref<engine::Widget>& sprite : _crosshairSprites) {
    sprite->SetColour(color);
  }
}

void CrosshairViewBase::OnFrame() {
  if (_colorTweener) {
    _colorTweener->Update();
  }
}

void DynamicCrosshairView::OnCreated() {
  ForceHideHitIndicators();
  ForceHideKillIndicators();
}

void DynamicCrosshairView::OnFrame() {
  CrosshairViewBase::OnFrame();
  if (_hitFade) {
    _lerpProgress += engine::Time::Frame() * _hitLerpSpeed;
    // The progress may run past 1; SetHitRectWidth keeps the width from falling below the minimum.
    SetHitRectWidth(engine::Lerp(_startWidth, static_cast<float>(_minHitIndicatorsSpan), _lerpProgress));
    _hitFade->Update();
  }
  if (_killFade) {
    _killFade->Update();
  }
}

void DynamicCrosshairView::ShowHitIndicators() {
  const bool killIsFresh = _killFade && _killFade->Progress() == 0;
  if (!_hitRect || killIsFresh) {
    return;
  }
  const float width = _hitRect->LocalSize().x;
  // Rounding the step up makes even narrow marks grow: 2 becomes 3, and 10 becomes 12. A hit
  // during the shrinking starts from the width reached so far, so quick hits add up.
  SetHitRectWidth(width + std::ceil(_hitIndicatorStepPercent * width));
  // Read back, since SetHitRectWidth may have limited the width.
  _startWidth = _hitRect->LocalSize().x;
  _lerpProgress = 0;
  _hitFade = StartFade(_hitRect, 0, 0.3f);
}

void DynamicCrosshairView::ForceHideHitIndicators() {
  _hitFade.reset();
  if (_hitRect) {
    _hitRect->SetAlpha(0);
    _hitRect->SetWidth(_minHitIndicatorsSpan);
  }
}

void DynamicCrosshairView::ShowKillIndicators() {
  ForceHideHitIndicators();
  _killFade = StartFade(_killPointersRect, 0.1f, 0.1f);
}

void DynamicCrosshairView::ForceHideKillIndicators() {
  _killFade.reset();
  _killPointersRect->SetAlpha(0);
}

// With a crosshair 40 wide and the default spans, the result lies between 2 and 50. The minimum
// must not exceed the upper limit, or std::clamp is undefined.
void DynamicCrosshairView::SetHitRectWidth(float width) {
  const int widest = _crosshairRect->Width() + _maxHitIndicatorsSpan;
  _hitRect->SetWidth(std::clamp(engine::CeilToInt(width), _minHitIndicatorsSpan, widest));
}

}  // namespace GameUI::Battle::HUD
