/*
 * Drives an alpha tween and a scale tween as one effect, and lets a group start several such
 * effects together. Each tweener either jumps to an end or plays towards it with the curves of
 * that direction. A group that starts on enabling first resets its tweeners, then plays them
 * forward two frames later.
 */
#include "ui/framework/widgets/UIAlphaScaleTweener.h"

#include <algorithm>

#include "engine/ui/Rect.h"
#include "engine/ui/Tween.h"

namespace GameUI {

REGISTER(UIAlphaScaleTweener)
REGISTER(UIAlphaScaleTweenersGroup)

void UIAlphaScaleTweener::OnCreated() {
  _tAlpha->Stop();
  _tScale->Stop();
}

float UIAlphaScaleTweener::MaxTweenDuration() const {
  return std::max(_tAlpha->Duration(), _tScale->Duration());
}

bool UIAlphaScaleTweener::CanPlayReverse() const {
  return _tAlpha->Value() > 0.75f;
}

void UIAlphaScaleTweener::FindTweens() {
  _tAlpha = Get<engine::AlphaTween>();
  _tScale = Get<engine::ScaleTween>();
  _mainWidget = Get<engine::UIRect>();
}

void UIAlphaScaleTweener::ForceSetTo(bool target, bool disable) {
  const auto reset = [target, disable](engine::Tween& tween) {
    // Read before Play can change it and put back last, so a tween at rest stays at rest.
    const bool runs = tween.Enabled() && !disable;
    // The opposite direction starts at the wanted end: for target true, the reverse direction
    // starts at To, and the reset lands there.
    tween.Play(!target);
    tween.ResetToDirectionStart();
    tween.SetEnabled(runs);
  };
  reset(*_tAlpha);
  reset(*_tScale);
  _mainWidget->SetAlpha(target ? _tAlpha->To() : _tAlpha->From());
  Owner().SetLocalScale(target ? _tScale->To() : _tScale->From());
}

void UIAlphaScaleTweener::Play(bool forward, bool force) {
  if (force) {
    ForceSetTweenValue(*_tAlpha, forward ? 1 : 0);
    ForceSetTweenValue(*_tScale, forward ? 1 : 0);
    return;
  }
  // Each direction has curves of its own, so they are set before the tweens start.
  _tAlpha->SetCurve(forward ? tweenAlphaForwardCurve : tweenAlphaReverseCurve);
  _tScale->SetCurve(forward ? tweenScaleForwardCurve : tweenScaleReverseCurve);
  _tAlpha->Play(forward);
  _tScale->Play(forward);
}

void UIAlphaScaleTweener::ForceSetTweenValue(engine::Tween& tween, float value) {
  tween.Stop();
  tween.Sample(value);
}

// ---- the group

void UIAlphaScaleTweenersGroup::OnCreated() {
  if (_resetToStartOnAwake) {
    ForceSetToStartValues(false);
  }
}

void UIAlphaScaleTweenersGroup::OnEnabled() {
  if (_startOnEnable) {
    ForceSetToStartValues(false);
    // Enabled again within the two frames, the group would otherwise play twice.
    StopRoutine(_delayedPlay);
    _delayedPlay = StartRoutine(PlaySoon());
  }
}

engine::Routine UIAlphaScaleTweenersGroup::PlaySoon() {
  co_await engine::Frames(2);
  Play(true, false);
}

float UIAlphaScaleTweenersGroup::Play(bool forward, bool force) {
  // Tweeners of 0.2 and 0.5 seconds give 0.5; an empty group gives 0.
  float longest = 0;
  for (const engine::Ref<UIAlphaScaleTweener>& tweener : _effectsTweeners) {
    forward ? tweener->PlayForward(force) : tweener->PlayReverse(force);
    longest = std::max(longest, tweener->MaxTweenDuration());
  }
  return longest;
}

void UIAlphaScaleTweenersGroup::ForceSetToStartValues(bool disable) {
  for (const engine::Ref<UIAlphaScaleTweener>& tweener : _effectsTweeners) {
    tweener->ForceSetToStartValues(disable);
  }
}
void UIAlphaScaleTweenersGroup::ForceSetToTargetValues(bool disable) {
  for (const engine::Ref<UIAlphaScaleTweener>& tweener : _effectsTweeners) {
    tweener->ForceSetToTargetValues(disable);
  }
}

bool UIAlphaScaleTweenersGroup::CanPlayReverse() const {
  // The test for empty comes first, since front() of an empty vector is undefined.
  return !_effectsTweeners.empty() && _effectsTweeners.front()->CanPlayReverse();
}

}  // namespace GameUI
