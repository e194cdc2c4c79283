/*
 * Scales a target by pinching, between its start scale and a multiple of it. InitStartAndMaxScale
 * must run before the limits are used. A pinch sets a factor relative to the scale it began with,
 * and OnFrame eases the target towards the result, also after the fingers lift.
 */
#include "ui/shop/viewer3d/View3DScaler.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "engine/ui/Widget.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(View3DScaler)

using engine::Vec2;
using engine::Vec3;

bool View3DScaler::IsZoomed() const {
  // The squared length sums the three axes: a uniform change of 2 gives 12 and counts as zoomed, a
  // change of 1 gives 3 and doesn't.
  return (_target->LocalScale() - _initScale).SquaredLength() > 9;
}

void View3DScaler::InitStartAndMaxScale() {
  _initScale = _target->LocalScale();
  _maxScale = _initScale * _maxZoomScaleFactor;
}

void View3DScaler::InitActionBoundsWidget(const engine::Ref<engine::Widget>& widget) {
  const auto windows = WindowsManager::Instance();
  if (const auto camera = windows ? windows->Cam() : nullptr; camera && widget) {
    const auto corners = widget->WorldCorners();
    const Vec2 low = camera->WorldToScreen(corners[0]);
    const Vec2 high = camera->WorldToScreen(corners[2]);
    _actionRectInPixels = {low.x, low.y, high.x - low.x, high.y - low.y};
  }
}

bool View3DScaler::IsTouchInsideActionBounds(const Vec2& touchPos) const {
  // Until a rectangle has been set, touches anywhere count.
  return !_actionRectInPixels || _actionRectInPixels->Contains(touchPos);
}

void View3DScaler::ZoomOut(bool force) {
  // A factor of 1 on the start scale makes that scale the goal. Unforced, OnFrame glides back to
  // it; forced, it is set at once.
  _dist = 1;
  _startScalingScale = _initScale;
  if (force && _target) {
    _target->SetLocalScale(_initScale);
    _isZoomingActive = false;
  }
}

bool View3DScaler::FollowPinch() {
  const engine::Touch first = engine::Input::GetTouch(0);
  const engine::Touch second = engine::Input::GetTouch(1);
  if (!IsTouchInsideActionBounds(first.Position) || !IsTouchInsideActionBounds(second.Position)) {
    return false;
  }
  const float distance = Distance(first.Position, second.Position);
  // A finger that has just landed starts the measure afresh, so the factor is 1 again and the
  // scale doesn't jump.
  if (first.Phase == engine::TouchPhase::Began || second.Phase == engine::TouchPhase::Began) {
    _startScalingScale = _target->LocalScale();
    _startDist = distance;
  }
  _dist = (distance - _startDist) * _sens + 1;
  return true;
}

void View3DScaler::OnFrame() {
  // A pinch with a finger outside the bounds holds the scale where it is. With fewer than two
  // fingers the easing goes on.
  if (engine::Input::TouchCount() >= 2 && !FollowPinch()) {
    return;
  }
  const auto limited = [this](float Vec3::* axis) {
    // With start scale 100, limit 200 and a pinch begun at 150, a factor of 1.5 gives 225, cut to
    // 200; a factor of 0.5 gives 75, raised to 100.
    return std::max(_initScale.*axis, std::min(_startScalingScale.*axis * _dist, _maxScale.*axis));
  };
  const Vec3 wanted(limited(&Vec3::x), limited(&Vec3::y), limited(&Vec3::z));
  _target->SetLocalScale(Lerp(_target->LocalScale(), wanted, _zoomLerpSpeed * engine::Time::Frame()));
  _isZoomingActive = (_target->LocalScale() - wanted).SquaredLength() > 3;
}

}  // namespace GameUI
