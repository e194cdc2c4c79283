/*
 * Finds where on a target a camera would aim, how many degrees that lies off the view, and whether
 * the way there is free. The constructor projects the target points into the viewport, spans them
 * from lowest to highest, picks a height on that span and turns it back into a direction. That
 * direction then gives the angle and serves for the last visibility cast.
 */
#include "battle/weapons/aim/AngleComparableProjection.h"

#include "battle/units/combat/ITargetPointsContainer.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "data/config/Configuration.h"
#include "data/config/StaticAndConstItems.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"
#include "foundation/Utils.h"

using engine::Vec3;

namespace {

// The lowest and the highest of some points of the viewport.
struct Span {
  // A single point is both ends, so the span then has no length.
  explicit Span(const Vec3& first) : Bottom(first), Top(first) {}
  void Add(const Vec3& point) {
    Bottom = point.y < Bottom.y ? point : Bottom;
    Top = point.y > Top.y ? point : Top;
  }

  Vec3 Bottom;
  Vec3 Top;
};

Vec3 OnViewport(const engine::Camera& camera, const Vec3& point) {
  const Vec3 projected = camera.WorldToViewport(point);
  // Depth is dropped, so that heights are compared and projected in the flat viewport alone.
  return {projected.x, projected.y, 0};
}

}  // namespace

AngleComparableProjection::AngleComparableProjection(Battle::ITargetPointsContainer& container,
                                                     const engine::Ref<engine::Object>& target,
                                                     const engine::Camera& camera, std::optional<float> topToBottomLerp,
                                                     int layerMask)
    : CameraDirection(camera.Owner().Forward()),
      Container(container),
      TargetTranfrom(target),
      CameraTransform(camera.Owner()) {
  const Vec3 eye = camera.Owner().Position();
  const auto& points = container.GetTargetPoints();
  std::optional<Span> seen;
  for (const engine::Ref<engine::Object>& point : points) {
    // With the full raycast switched off, each point counts without a ray of its own.
    if (!Configuration::AimFullPointRaycast() ||
        ShotAssistant::CheckVisibilityRay(eye, point->Position() - eye, *target, layerMask)) {
      const Vec3 projected = OnViewport(camera, point->Position());
      seen = seen.value_or(Span(projected));
      seen->Add(projected);
    }
  }
  // With no point seen, the first point or the target itself still yields an angle, but seen stays
  // empty and the result is not visible.
  const Span span = seen ? *seen : Span(OnViewport(camera, (points.empty() ? target : points.front())->Position()));
  // An absent lerp compares as not above 0. A lerp of 0.25 aims a quarter of the way down from the
  // top; otherwise the crosshair's own height decides.
  const Vec3 aimPoint = topToBottomLerp > 0 ? engine::Lerp(span.Top, span.Bottom, *topToBottomLerp)
                                            : Vexil::Utils::HorizontalProject(
                                                  StaticAndConstItems::SCREEN_CENTER_VIEWPORT, span.Bottom, span.Top);
  // Right beside the camera a point has no place in the viewport.
  if (!std::isfinite(aimPoint.SquaredLength())) {
    Angle = 90;
    return;
  }
  ProjectionDirection = camera.ViewportRay(aimPoint).Direction;
  Angle = engine::AngleBetween(ProjectionDirection, CameraDirection);
  IsContainerVisibleByObject =
      seen && ShotAssistant::CheckVisibilitySphere(eye, ProjectionDirection, *target, layerMask);
}
