#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/render/Texture.h"
#include "engine/ui/Rect.h"

namespace engine {

class DrawCall;
class Material;

NAMED_ENUM(WidgetPivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// How width and height depend on each other.
NAMED_ENUM(AspectMode, Free, ByWidth, ByHeight)

// The part of a rectangle at which the pivot lies, 0 to 1 each.
Vec2 PivotPlace(WidgetPivot pivot);

// The picture of a widget in its own space: four corners for each quad, from bottom left clockwise.
struct Quads {
  struct Corner {
    Vec2 Position;
    Vec2 Uv;
    std::uint32_t Colour;
  };
  std::vector<Corner> Corners;
  // Each quad is moved onto whole pixels, so that glyphs stay sharp.
  bool OnPixels = false;

  void Add(const Rectangle& place, const Rectangle& uv, std::uint32_t colour);
};

// A rectangle on the screen. By itself it draws nothing: a frame for touches, anchors and measures. Widgets are drawn
// by the nearest panel above them, in the order of their depth.
class Widget : public UIRect {
 public:
  ~Widget() override;

  int Width() const;
  int Height() const;
  void SetWidth(int width) { SetSize(width, _height); }
  void SetHeight(int height) { SetSize(_width, height); }
  virtual void SetSize(int width, int height);
  Vec2 LocalSize() const { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
  Rectangle LocalRect() const override;
  Event<> OnSizeChanged;

  const engine::Colour& Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour);
  float Alpha() const override { return _colour.a; }
  void SetAlpha(float alpha) override;

  int Depth() const { return _depth; }
  void SetDepth(int depth);
  WidgetPivot Pivot() const { return _pivot; }
  // The picture keeps its place.
  void SetPivot(WidgetPivot pivot);

  AspectMode Aspect() const { return _aspectMode; }
  void SetAspect(AspectMode mode) { SetAspect(mode, _ratio); }
  // Width divided by height; 0 = as it is now.
  void SetAspect(AspectMode mode, float ratio);
  float AspectRatio() const { return _ratio; }

  bool TouchAreaFollowsSize() const { return _touchAreaFollows; }
  void SetTouchAreaFollowsSize(bool follows);

  // The nearest panel on or above its object.
  Ref<engine::Panel> Panel() const;
  // None until it is first drawn, and while it isn't.
  engine::DrawCall* DrawCall() const { return _drawCall; }
  // Active, not faded out, and not outside of its panel's clip region.
  bool IsVisible() const;

  // For subclasses and those who change what these draw: it is drawn anew with the next frame, or at once.
  void MarkChanged();
  void UpdateNow();
  // Every widget on and below the object is shown anew, with the same picture.
  static void MarkBelow(const Object& object);

 protected:
  // In own space, within LocalRect, with the widget's colour; the panel multiplies by the alphas above.
  virtual void Draw(Quads& /*out*/) {}
  // None = it draws nothing.
  virtual std::shared_ptr<Image> Picture() const { return nullptr; }
  virtual Ref<Material> Paint() const { return {}; }

  void TakeRect(const Rectangle& rect) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  void OnPoseChanged() override;

 protected:
  int _width = 100;
  int _height = 100;
  engine::Colour _colour{1, 1, 1, 1};
  int _depth = 0;
  WidgetPivot _pivot = WidgetPivot::Center;

 private:
  friend class engine::Panel;
  friend class engine::DrawCall;

  AspectMode _aspectMode = AspectMode::Free;
  float _ratio = 0;
  bool _touchAreaFollows = false;

  void FitTouchArea();
  void Queue();
  // The panel looks anew which widgets it draws.
  void Restructure();

  // ---- kept by the panel that draws it
  engine::Panel* _drawnBy = nullptr;
  engine::DrawCall* _drawCall = nullptr;
  std::shared_ptr<Image> _picture;
  Quads _quads;
  float _alphaAbove = 1;
  std::uint32_t _firstCorner = 0;  // its place in the draw call
  std::uint32_t _room = 0;         // corners that it may fill there
  int _place = -1;                 // among the panel's widgets
  int _queued = -1;                // among those that changed
  bool _redraw = true;             // its quads are out of date
  bool _inView = false;            // not outside of the clip region

  COMPONENT(Widget, UIRect)
  FIELDS(FIELD_AS(_width, "Width"), FIELD_AS(_height, "Height"), FIELD_AS(_colour, "Colour"), FIELD_AS(_depth, "Depth"),
         FIELD_AS(_pivot, "Pivot"), FIELD_AS(_aspectMode, "Aspect"), FIELD_AS(_ratio, "AspectRatio"),
         FIELD_AS(_touchAreaFollows, "TouchAreaFollowsSize"))
};

}  // namespace engine
