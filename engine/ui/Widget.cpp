/*
 * Holds a widget's size, pivot and look, and tells the panel that draws it what is out of date.
 * There are two ways to do so: Queue puts the widget on the panel's list of changes, with
 * MarkChanged also asking for new quads, while Restructure makes the panel drop it, for changes of
 * depth, disabling and destruction. Both do nothing while no panel draws it. Size changes go
 * through SetSize, which applies the aspect mode first and notifies last.
 */
#include "engine/ui/Widget.h"

#include <tuple>

#include "engine/ui/Layout.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TouchArea.h"

namespace engine {

REGISTER(Widget)

Vec2 PivotPlace(WidgetPivot pivot) {
  static constexpr Vec2 PLACES[] = {{0, 1},    {0.5f, 1}, {1, 1},    {0, 0.5f}, {0.5f, 0.5f},
                                    {1, 0.5f}, {0, 0},    {0.5f, 0}, {1, 0}};
  // The table follows the order of WidgetPivot; the clamp keeps a stray value inside it.
  return PLACES[std::clamp(static_cast<int>(pivot), 0, 8)];
}

void Quads::Add(const Rectangle& place, const Rectangle& uv, std::uint32_t colour) {
  Corners.push_back({{place.x, place.y}, {uv.x, uv.y}, colour});
  Corners.push_back({{place.x, place.Top()}, {uv.x, uv.Top()}, colour});
  Corners.push_back({{place.Right(), place.Top()}, {uv.Right(), uv.Top()}, colour});
  Corners.push_back({{place.Right(), place.y}, {uv.Right(), uv.y}, colour});
}

Widget::~Widget() {
  // The panel holds plain pointers to its widgets, so it has to let go of this one before it is
  // gone.
  Restructure();
}

// ---- size

int Widget::Width() const {
  Layout::Settle();
  return _width;
}

int Widget::Height() const {
  Layout::Settle();
  return _height;
}

Rectangle Widget::LocalRect() const {
  Layout::Settle();
  const Vec2 pivot = PivotPlace(_pivot);
  const float width = static_cast<float>(_width);
  const float height = static_cast<float>(_height);
  return {-pivot.x * width, -pivot.y * height, width, height};
}

void Widget::SetSize(int width, int height) {
  width = std::max(0, width);
  height = std::max(0, height);
  // A missing ratio is taken from the old size, before that is replaced: 200 by 100 gives 2, and a
  // new width of 300 then makes the height 150.
  if (_aspectMode != AspectMode::Free && _ratio <= 0 && _height > 0) {
    _ratio = static_cast<float>(_width) / static_cast<float>(_height);
  }
  if (_aspectMode == AspectMode::ByWidth && _ratio > 0) {
    height = static_cast<int>(std::lround(static_cast<float>(width) / _ratio));
  } else if (_aspectMode == AspectMode::ByHeight) {
    width = static_cast<int>(std::lround(static_cast<float>(height) * _ratio));
  }
  if (width == _width && height == _height) {
    return;
  }
  const Rectangle before = LocalRect();
  _width = width;
  _height = height;
  const Rectangle after = LocalRect();
  MarkChanged();
  // How far the lower left and upper right corners moved: from 100 to 120 wide around a centre
  // pivot, that is -10 and 10 in x.
  KeepSize({after.x - before.x, after.y - before.y}, {after.Right() - before.Right(), after.Top() - before.Top()});
  if (_touchAreaFollows) {
    FitTouchArea();
  }
  RectChanged();
  OnSizeChanged();
}

void Widget::SetAspect(AspectMode mode, float ratio) {
  _aspectMode = mode;
  _ratio = ratio;
  SetSize(_width, _height);
}

void Widget::SetTouchAreaFollowsSize(bool follows) {
  _touchAreaFollows = follows;
  if (follows) {
    FitTouchArea();
  }
}

void Widget::FitTouchArea() {
  if (const Ref<TouchArea> area = HasOwner() ? Get<TouchArea>() : nullptr) {
    const Rectangle rect = LocalRect();
    area->SetBox(rect.Centre(), {rect.width, rect.height});
  }
}

void Widget::SetPivot(WidgetPivot pivot) {
  if (pivot == _pivot) {
    return;
  }
  const Rectangle before = LocalRect();
  _pivot = pivot;
  const Rectangle after = LocalRect();
  const Vec3 scale = Owner().LocalScale();
  // Moves the object by what the rectangle shifted: 100 by 50 from Center to BottomLeft gives
  // (-50, -25), which is scaled and turned into the parent's space.
  const Vec3 offset = Vec3(before.x - after.x, before.y - after.y, 0).Scaled(scale);
  Owner().SetLocalPosition(Owner().LocalPosition() + Owner().LocalRotation() * offset);
  MarkChanged();
}

void Widget::TakeRect(const Rectangle& rect) {
  SetSize(static_cast<int>(std::lround(rect.width)), static_cast<int>(std::lround(rect.height)));
  // An aspect mode may have changed a side: then the rectangle is kept by its middle.
  const Vec2 pivot = PivotPlace(_pivot);
  const Vec2 middle = rect.Centre();
  Vec3 at = Owner().LocalPosition();
  // Position of the pivot, not of the middle: for a middle at 100, a width of 80 and a pivot on
  // the right edge, x is 140.
  const Vec3 goal(middle.x + (pivot.x - 0.5f) * static_cast<float>(_width),
                  middle.y + (pivot.y - 0.5f) * static_cast<float>(_height), at.z);
  if (goal.x != at.x || goal.y != at.y) {
    Owner().SetLocalPosition(goal);
  }
}

// ---- look

void Widget::SetColour(const engine::Colour& colour) {
  // Exactly, while colours compare roughly: whoever fades it waits for the last small step.
  const auto parts = [](const engine::Colour& c) { return std::tie(c.r, c.g, c.b, c.a); };
  if (parts(colour) == parts(_colour)) {
    return;
  }
  const bool faded = colour.a != _colour.a;
  _colour = colour;
  MarkChanged();
  if (faded) {
    AlphaChanged();
  }
}

void Widget::SetAlpha(float alpha) {
  SetColour(_colour.WithAlpha(alpha));
}

void Widget::SetDepth(int depth) {
  if (depth != _depth) {
    _depth = depth;
    Restructure();
  }
}

Ref<engine::Panel> Widget::Panel() const {
  return HasOwner() ? GetInParents<engine::Panel>() : nullptr;
}

bool Widget::IsVisible() const {
  return ActiveAndEnabled() && FinalAlpha() > 0.001f && engine::Panel::InView(*this);
}

// ---- what the panel has to do

void Widget::MarkChanged() {
  // Stays set even when no panel draws it yet, so the quads are known to be stale later.
  _redraw = true;
  Queue();
}

void Widget::UpdateNow() {
  MarkChanged();
  engine::Panel::DrawAll();
}

void Widget::Queue() {
  // _queued is the index in the panel's list, and below zero means not listed; this keeps a widget
  // from being listed twice.
  if (_drawnBy != nullptr && _queued < 0) {
    _queued = static_cast<int>(_drawnBy->_changed.size());
    _drawnBy->_changed.push_back(this);
  }
}

void Widget::Restructure() {
  if (_drawnBy != nullptr) {
    _drawnBy->Drop(*this);
  }
}

void Widget::MarkBelow(const Object& object) {
  if (const Ref<Widget> widget = object.Get<Widget>()) {
    widget->Queue();
  }
  for (const std::unique_ptr<Object>& child : object.Children()) {
    MarkBelow(*child);
  }
}

void Widget::OnPoseChanged() {
  UIRect::OnPoseChanged();
  // The quads are in the widget's own space, so a move leaves them valid and _redraw untouched.
  Queue();
}

void Widget::OnFieldsSet() {
  UIRect::OnFieldsSet();
  if (_aspectMode != AspectMode::Free) {
    // Fields are set without SetSize, so the aspect mode is applied here.
    SetSize(_width, _height);
  }
  MarkChanged();
}

void Widget::OnEnabled() {
  UIRect::OnEnabled();
  _redraw = true;
  // Restructure would not do: it needs a panel that already draws the widget, so the nearest one
  // above is asked.
  if (const Ref<engine::Panel> panel = Panel()) {
    panel->RebuildDrawCalls();
  }
}

void Widget::OnDisabled() {
  Restructure();
  UIRect::OnDisabled();
}

}  // namespace engine
