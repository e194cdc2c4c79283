#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Curve.h"

namespace engine {
class AlphaTween;
class ScaleTween;
class Tween;
class UIRect;
}  // namespace engine

namespace GameUI {

// Fades and scales a widget at once, in and out.
class UIAlphaScaleTweener : public engine::Component {
 public:
  // Seconds of the longer tween.
  float MaxTweenDuration() const;
  // Whether there is enough to be seen for fading out.
  bool CanPlayReverse() const;
  // Takes the tweens and the widget of its own object.
  void FindTweens();

  // Faded out, and shown. A tween that runs goes on from there unless disable is set.
  void ForceSetToStartValues(bool disable) { ForceSetTo(false, disable); }
  void ForceSetToTargetValues(bool disable) { ForceSetTo(true, disable); }
  // Forced, it is there at once.
  void PlayForward(bool force) { Play(true, force); }
  void PlayReverse(bool force) { Play(false, force); }
  void ForceSetTweenValue(engine::Tween& tween, float value);

 protected:
  void OnCreated() override;

 private:
  void ForceSetTo(bool target, bool disable);
  void Play(bool forward, bool force);

  engine::Ref<engine::AlphaTween> _tAlpha;
  engine::Ref<engine::ScaleTween> _tScale;
  engine::Ref<engine::UIRect> _mainWidget;
  engine::Curve tweenAlphaForwardCurve = Ramp();
  engine::Curve tweenAlphaReverseCurve = Ramp();
  engine::Curve tweenScaleForwardCurve = Ramp();
  engine::Curve tweenScaleReverseCurve = Ramp();

  static engine::Curve Ramp() { return engine::Curve::Straight(0, 0, 1, 1); }

  COMPONENT(UIAlphaScaleTweener, engine::Component)
  FIELDS(_tAlpha, _tScale, _mainWidget, tweenAlphaForwardCurve, tweenAlphaReverseCurve, tweenScaleForwardCurve,
         tweenScaleReverseCurve)
};

// Tweeners that are played together. What plays answers how many seconds that takes.
class UIAlphaScaleTweenersGroup : public engine::Component {
 public:
  float Play(bool forward, bool force);
  float PlayForward(bool force) { return Play(true, force); }
  float PlayReverse(bool force) { return Play(false, force); }
  void ForceSetToStartValues(bool disable);
  void ForceSetToTargetValues(bool disable);
  // Whether the first one can.
  bool CanPlayReverse() const;

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Routine PlaySoon();

  std::vector<engine::Ref<UIAlphaScaleTweener>> _effectsTweeners;
  bool _resetToStartOnAwake = false;
  bool _startOnEnable = false;
  engine::RoutineHandle _delayedPlay;

  COMPONENT(UIAlphaScaleTweenersGroup, engine::Component)
  FIELDS(_effectsTweeners, _resetToStartOnAwake, _startOnEnable)
};

}  // namespace GameUI
