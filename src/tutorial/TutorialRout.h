#pragma once

#include <optional>
#include <vector>

#include "battle/avatar/kinematics/PoseRecords.h"
#include "engine/core/Object.h"

namespace Tutorial {

// A pose with a scale.
struct AdditionalOrientationData : OrientationData {
  using OrientationData::OrientationData;

  float sclX = 1;
  float sclY = 1;
  float sclZ = 1;
  FIELDS_WITH(OrientationData, sclX, sclY, sclZ)
};

struct RoutConfigData {
  // With their poses in the world, and their own scales.
  static RoutConfigData From(const std::vector<engine::Ref<engine::Object>>& places);

  std::vector<std::optional<AdditionalOrientationData>> data;
  FIELDS(data)
};

// The places along the way through the training camp. An empty entry stands at the origin.
// The game itself doesn't use it.
class TutorialRout {
 public:
  static int DataCount();
  static engine::Vec3 GetPosition(int index);
  static engine::Quat GetOrientation(int index);
  static engine::Vec3 GetScale(int index);
};

}  // namespace Tutorial
