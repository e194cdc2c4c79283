#pragma once

#include "engine/reflect/CallList.h"
#include "engine/ui/Pictures.h"

namespace engine {

NAMED_ENUM(SliderDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

// A value from 0 to 1, shown by a foreground that fills the background, and by a thumb. Moved by touch while it has a
// touch area.
class Slider : public Component {
 public:
  float Value() const { return _value; }
  // Clamped; no number counts as 0. OnChange runs when the value is another than before, whoever set it.
  void SetValue(float value);
  void SetSilently(float value);
  CallList OnChange;
  // When the finger leaves it.
  CallList OnRelease;

  // The number of positions; 0 = any.
  int Steps() const { return _steps; }
  void SetSteps(int steps) { _steps = steps; }
  // The whole length, and the part that shows the value: a filled sprite, else its size is set.
  const Ref<Widget>& Background() const { return _background; }
  void SetBackground(const Ref<Widget>& widget);
  const Ref<Widget>& Foreground() const { return _foreground; }
  void SetForeground(const Ref<Widget>& widget);
  const Ref<Widget>& Thumb() const { return _thumb; }
  SliderDirection Direction() const { return _direction; }
  void SetDirection(SliderDirection direction);
  virtual void Redraw();

  virtual void OnPressed(bool pressed);
  virtual void OnDragged(Vec2 delta);

 protected:
  void OnEnabled() override;
  void OnFieldsSet() override;
  // The place along the whole length, 0 to 1, at which the touch lies.
  float TouchedPlace() const;
  bool IsUpright() const;
  bool IsReversed() const;
  void Cover(const Ref<Widget>& widget, float from, float to) const;

 private:
  Ref<Widget> Track() const;
  void MoveTo(Widget& widget, const Vec2& middle) const;

  float _value = 0;
  int _steps = 0;
  Ref<Widget> _background;
  Ref<Widget> _foreground;
  Ref<Widget> _thumb;
  SliderDirection _direction = SliderDirection::LeftToRight;

  COMPONENT(Slider, Component)
  FIELDS(OnChange, OnRelease, FIELD_AS(_value, "Value"), FIELD_AS(_steps, "Steps"), FIELD_AS(_background, "Background"),
         FIELD_AS(_foreground, "Foreground"), FIELD_AS(_thumb, "Thumb"), FIELD_AS(_direction, "Direction"))
  METHODS(FIELD_AS(OnPressed, "OnPress"), FIELD_AS(OnDragged, "OnDrag"))
};

// Shows which part of a list is seen; dragging it scrolls.
class ScrollBar : public Slider {
 public:
  // The visible part of the whole, 0 to 1.
  float VisiblePart() const { return _visiblePart; }
  void SetVisiblePart(float part);
  void Redraw() override;
  void OnPressed(bool pressed) override;
  void OnDragged(Vec2 delta) override;

 private:
  float _visiblePart = 1;

  COMPONENT(ScrollBar, Slider)
  FIELDS(FIELD_AS(_visiblePart, "VisiblePart"))
};

}  // namespace engine
