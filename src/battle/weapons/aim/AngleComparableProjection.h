#pragma once

#include <optional>

#include "engine/core/Object.h"

namespace Battle {
class ITargetPointsContainer;
}
namespace engine {
class Camera;
}

// One target as a camera sees it: the point of it that is nearest to the crosshair in height, and whether that is free.
struct AngleComparableProjection {
  // For the masks here, which name the layers to leave out: leave out what the engine does by itself.
  static constexpr int DEFAULT_LAYERS = -1;

  // Without a target.
  AngleComparableProjection() = default;
  AngleComparableProjection(Battle::ITargetPointsContainer& container, const engine::Ref<engine::Object>& target,
                            const engine::Camera& camera, std::optional<float> topToBottomLerp = {},
                            int layerMask = DEFAULT_LAYERS);

  float Angle = 0;  // degrees between the two directions
  engine::Vec3 ProjectionDirection;
  engine::Vec3 CameraDirection;
  engine::Ref<Battle::ITargetPointsContainer> Container;
  engine::Ref<engine::Object> TargetTranfrom;
  engine::Ref<engine::Object> CameraTransform;
  bool IsContainerVisibleByObject = false;

  bool IsContainTarget() const { return static_cast<bool>(TargetTranfrom); }
  bool operator<(const AngleComparableProjection& other) const { return Angle < other.Angle; }
};
