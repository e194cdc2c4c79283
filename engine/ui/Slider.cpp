/*
 * Keeps a value from 0 to 1 and lays the foreground and thumb over the track to show it. A touch
 * becomes a place along the track and goes through SetValue, which stores and redraws by way of
 * SetSilently and then reports a change. The scroll bar shares that path, but its value runs over
 * the room that its handle leaves free.
 */
#include "engine/ui/Slider.h"

#include "engine/ui/Touch.h"

namespace engine {

REGISTER(Slider)
REGISTER(ScrollBar)

void Slider::SetValue(float value) {
  const float before = _value;
  SetSilently(value);
  // Compared after rounding, so a drag within one step reports nothing.
  if (_value != before) {
    OnChange();
  }
}

void Slider::SetSilently(float value) {
  // A value that is no number would pass the clamp and differ from itself at each comparison.
  value = std::isnan(value) ? 0 : std::clamp(value, 0.0f, 1.0f);
  if (_steps > 1) {
    // Both ends count as positions: 5 steps lie 0.25 apart, and 0.4 becomes 0.5.
    const float last = static_cast<float>(_steps - 1);
    value = std::round(value * last) / last;
  }
  if (value != _value) {
    _value = value;
    Redraw();
  }
}

void Slider::SetBackground(const Ref<Widget>& widget) {
  _background = widget;
  Redraw();
}
void Slider::SetForeground(const Ref<Widget>& widget) {
  _foreground = widget;
  Redraw();
}
void Slider::SetDirection(SliderDirection direction) {
  _direction = direction;
  Redraw();
}

bool Slider::IsUpright() const {
  return _direction == SliderDirection::BottomToTop || _direction == SliderDirection::TopToBottom;
}
bool Slider::IsReversed() const {
  return _direction == SliderDirection::RightToLeft || _direction == SliderDirection::TopToBottom;
}

// The widget on the slider's own object stands in for a missing background. There may be none, so
// callers check.
Ref<Widget> Slider::Track() const {
  return _background ? _background : HasOwner() ? Get<Widget>() : nullptr;
}

// Puts a widget over a part of the track, 0 to 1 from its left or bottom.
void Slider::Cover(const Ref<Widget>& widget, float from, float to) const {
  const Ref<Widget> track = Track();
  // Resizing the track itself would change the length that everything is measured by.
  if (!widget || !track || widget == track) {
    return;
  }
  const Rectangle whole = track->LocalRect();
  const Vec2 low(whole.x + (IsUpright() ? 0 : whole.width * from), whole.y + (IsUpright() ? whole.height * from : 0));
  const Vec2 size =
      IsUpright() ? Vec2(whole.width, whole.height * (to - from)) : Vec2(whole.width * (to - from), whole.height);
  widget->SetSize(static_cast<int>(std::lround(size.x)), static_cast<int>(std::lround(size.y)));
  // After the size, since the widget's middle depends on it.
  MoveTo(*widget, low + size * 0.5f);
}

void Slider::MoveTo(Widget& widget, const Vec2& middle) const {
  Object& object = widget.Owner();
  // By way of the world, as the widget and the track may have different parents.
  const Vec3 world = Track()->Owner().PointToWorld(Vec3(middle));
  const Ref<Object> parent = object.Parent();
  const Vec3 at = parent ? parent->PointToLocal(world) : world;
  const Vec2 own = widget.LocalRect().Centre();
  object.SetLocalPosition({at.x - own.x, at.y - own.y, object.LocalPosition().z});
}

void Slider::Redraw() {
  if (const Ref<PictureWidget> picture = _foreground.As<PictureWidget>();
      picture && picture->Kind() == PictureKind::Filled) {
    picture->SetFillAmount(_value);
  } else {
    // Reversed, a value of 0.3 covers 0.7 to 1.
    Cover(_foreground, IsReversed() ? 1 - _value : 0, IsReversed() ? 1 : _value);
  }
  const Ref<Widget> track = Track();
  if (_thumb && track) {
    const Rectangle whole = track->LocalRect();
    const float part = IsReversed() ? 1 - _value : _value;
    MoveTo(*_thumb, IsUpright() ? Vec2(whole.Centre().x, whole.y + whole.height * part)
                                : Vec2(whole.x + whole.width * part, whole.Centre().y));
  }
}

float Slider::TouchedPlace() const {
  const Ref<Widget> track = Track();
  if (!track) {
    // The present value, so a touch changes nothing.
    return _value;
  }
  const Rectangle whole = track->LocalRect();
  const Vec3 point = track->Owner().PointToLocal(Touches::WorldPosition(track->Owner()));
  const float part = IsUpright() ? (point.y - whole.y) / std::max(1.0f, whole.height)
                                 : (point.x - whole.x) / std::max(1.0f, whole.width);
  // Beyond the ends this leaves 0 to 1; SetValue clamps it.
  return IsReversed() ? 1 - part : part;
}

void Slider::OnPressed(bool pressed) {
  if (pressed) {
    SetValue(TouchedPlace());
  } else {
    OnRelease();
  }
}

void Slider::OnDragged(Vec2 /*delta*/) {
  SetValue(TouchedPlace());
}

void Slider::OnEnabled() {
  Component::OnEnabled();
  if (const Ref<Widget> track = Track()) {
    // Removed first, so enabling again doesn't leave two calls.
    track->OnSizeChanged.Remove(this, &Slider::Redraw);
    track->OnSizeChanged.Add(this, &Slider::Redraw);
  }
  Redraw();
}

void Slider::OnFieldsSet() {
  Component::OnFieldsSet();
  // Loaded fields don't pass through SetValue.
  _value = std::isnan(_value) ? 0 : std::clamp(_value, 0.0f, 1.0f);
}

// ---- scroll bar: the value says how far the visible part has moved, 0 to 1

void ScrollBar::SetVisiblePart(float part) {
  part = std::isnan(part) ? 1 : std::clamp(part, 0.0f, 1.0f);
  if (part != _visiblePart) {
    _visiblePart = part;
    Redraw();
  }
}

void ScrollBar::Redraw() {
  constexpr float SHORTEST = 0.06f;
  const float part = std::max(_visiblePart, SHORTEST);
  // With a part of 0.25 and a value of 0.5 the handle covers 0.375 to 0.625.
  const float start = (1 - part) * (IsReversed() ? 1 - Value() : Value());
  Cover(Foreground(), start, start + part);
}

void ScrollBar::OnPressed(bool pressed) {
  if (pressed) {
    OnDragged({});
  } else {
    OnRelease();
  }
}

void ScrollBar::OnDragged(Vec2 /*delta*/) {
  // Puts the handle's middle under the finger: place 0.5 with 0.25 visible gives 0.375 / 0.75 =
  // 0.5. When all is visible there is no room to move, and the divisor would be 0.
  if (_visiblePart < 1) {
    SetValue((TouchedPlace() - _visiblePart / 2) / (1 - _visiblePart));
  }
}

}  // namespace engine
