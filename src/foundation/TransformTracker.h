#pragma once

#include <vector>

#include "engine/core/Object.h"

// Records the local pose of an object, frame by frame. The game itself doesn't use it.
class TransformTracker {
 public:
  TransformTracker(const engine::Ref<engine::Object>& target, bool trackPosition, bool trackRotation, bool trackScale);

  void recordFrame();

  // Those that are not tracked stay empty.
  std::vector<engine::Vec3> posDataList;
  std::vector<engine::Quat> rotDataList;
  std::vector<engine::Vec3> scaleDataList;

 private:
  engine::Ref<engine::Object> _targetTransform;
  bool _recordPos;
  bool _recordRot;
  bool _recordScale;
};
