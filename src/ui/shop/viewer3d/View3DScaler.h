#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/math/Rectangle.h"

namespace engine {
class Widget;
}

namespace GameUI {

// Lets two fingers enlarge a pivot. What counts as zoomed is a fixed difference of scale, so the pivot's own scale must
// be large: 20 or more.
class View3DScaler : public engine::Component {
 public:
  bool IsZoomed() const;
  // The scale is still on its way.
  bool IsZoomingActive() const { return _isZoomingActive; }

  // The present scale is the smallest one.
  void InitStartAndMaxScale();
  // Where the fingers count; without it the whole screen.
  void InitActionBoundsWidget(const engine::Ref<engine::Widget>& widget);
  bool IsTouchInsideActionBounds(const engine::Vec2& touchPos) const;
  // Forced, it is there at once.
  void ZoomOut(bool force);

 protected:
  void OnFrame() override;

 private:
  // False when a finger is outside.
  bool FollowPinch();

  engine::Ref<engine::Object> _target;
  float _maxZoomScaleFactor = 2;
  float _zoomLerpSpeed = 2;
  float _sens = 0.005f;  // for a pixel

  engine::Vec3 _initScale = engine::Vec3::One();
  engine::Vec3 _maxScale = engine::Vec3::One();
  engine::Vec3 _startScalingScale = engine::Vec3::One();  // when the pinch began
  float _startDist = 0;                                   // between the fingers then
  float _dist = 1;                                        // the factor since then
  std::optional<engine::Rectangle> _actionRectInPixels;
  bool _isZoomingActive = false;

  COMPONENT(View3DScaler, engine::Component)
  FIELDS(_target, _maxZoomScaleFactor, _zoomLerpSpeed, _sens)
};

}  // namespace GameUI
