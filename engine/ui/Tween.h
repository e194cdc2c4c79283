#pragma once

#include "engine/math/Curve.h"
#include "engine/reflect/CallList.h"

namespace engine {

NAMED_ENUM(TweenStyle, Once, Loop, PingPong)
NAMED_ENUM(TweenClock, Frame, PhysicsStep)

// Moves a value of its object between two ends. Enabled = running; it disables itself before OnFinished runs, and a
// disabled one keeps its value.
class Tween : public Component {
 public:
  float Duration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }
  float Delay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }
  // How far it is, 0 to 1, before the curve.
  float Factor() const { return _factor; }
  void SetFactor(float factor);
  const engine::Curve& Curve() const { return _curve; }
  void SetCurve(engine::Curve curve) { _curve = std::move(curve); }
  TweenStyle Style() const { return _style; }
  void SetStyle(TweenStyle style) { _style = style; }
  TweenClock Clock() const { return _clock; }
  void SetClock(TweenClock clock) { _clock = clock; }
  bool IsForward() const { return _forward; }
  CallList OnFinished;

  // From the present factor.
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  void Stop() { SetEnabled(false); }
  // Forward, at factor 0, with its delay ahead.
  void ResetToStart();
  // At factor 0, or at 1 when it plays in reverse.
  void ResetToDirectionStart();
  // Applies the value now. OnFinished only when finished is set.
  void Sample(float factor, bool finished = false);

  // From the present value of the object; makes the tween when it has none.
  template <class T, class V>
  static Ref<T> Begin(const Ref<Object>& object, float duration, const V& target) {
    const Ref<T> tween = Prepare<T>(object, duration);
    tween->SetFrom(tween->Value());
    tween->SetTo(target);
    Launch(*tween);
    return tween;
  }
  template <class T>
  static Ref<T> Begin(const Ref<Object>& object, float duration) {
    const Ref<T> tween = Prepare<T>(object, duration);
    Launch(*tween);
    return tween;
  }

 protected:
  // The factor has gone through the curve and may lie beyond 0..1.
  virtual void Apply(float factor) = 0;
  void OnFrame() override;
  void OnPhysicsStep() override;

 private:
  template <class T>
  static Ref<T> Prepare(const Ref<Object>& object, float duration) {
    Ref<T> tween = object->Get<T>();
    if (!tween) {
      tween = object->Add<T>();
    }
    tween->SetDuration(duration);
    return tween;
  }
  static void Launch(Tween& tween);
  void Advance(float seconds);

  float _duration = 1;
  float _delay = 0;
  engine::Curve _curve = engine::Curve::Straight(0, 0, 1, 1);
  TweenStyle _style = TweenStyle::Once;
  TweenClock _clock = TweenClock::Frame;
  float _factor = 0;
  float _waited = 0;  // of the delay
  bool _forward = true;

  COMPONENT(Tween, Component)
  FIELDS(OnFinished, FIELD_AS(_duration, "Duration"), FIELD_AS(_delay, "Delay"), FIELD_AS(_curve, "Curve"),
         FIELD_AS(_style, "Style"), FIELD_AS(_clock, "Clock"))
  METHODS(PlayForward, PlayReverse, Stop, ResetToStart)
};

// The value and its two ends.
template <class V>
class TweenOf : public Tween {
 public:
  const V& From() const { return _from; }
  void SetFrom(const V& from) { _from = from; }
  const V& To() const { return _to; }
  void SetTo(const V& to) { _to = to; }
  // Of the object, now.
  virtual V Value() const = 0;
  virtual void SetValue(const V& value) = 0;

  using Self = TweenOf;
  using Super = Tween;
  FIELDS(FIELD_AS(_from, "From"), FIELD_AS(_to, "To"))

 protected:
  void Apply(float factor) override { SetValue(_from + (_to - _from) * factor); }

  V _from{};
  V _to{};
};

// Of the widget or panel on the object.
class AlphaTween : public TweenOf<float> {
 public:
  AlphaTween() { _from = _to = 1; }
  float Value() const override;
  void SetValue(const float& alpha) override;

  COMPONENT(AlphaTween, TweenOf<float>)
  FIELDS()
};

class ScaleTween : public TweenOf<Vec3> {
 public:
  ScaleTween() { _from = _to = Vec3::One(); }
  Vec3 Value() const override;
  void SetValue(const Vec3& scale) override;

  COMPONENT(ScaleTween, TweenOf<Vec3>)
  FIELDS()
};

class PositionTween : public TweenOf<Vec3> {
 public:
  void SetInWorld(bool inWorld) { _inWorld = inWorld; }
  Vec3 Value() const override;
  void SetValue(const Vec3& position) override;

 private:
  bool _inWorld = false;

  COMPONENT(PositionTween, TweenOf<Vec3>)
  FIELDS(FIELD_AS(_inWorld, "InWorld"))
};

// Local angles in degrees, each moved by itself: more than a full turn is possible.
class RotationTween : public TweenOf<Vec3> {
 public:
  Vec3 Value() const override;
  void SetValue(const Vec3& degrees) override;

  COMPONENT(RotationTween, TweenOf<Vec3>)
  FIELDS()
};

}  // namespace engine
