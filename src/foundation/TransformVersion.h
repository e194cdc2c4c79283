#pragma once

#include "engine/core/Object.h"

// A pose to keep and to apply again.
struct TransformVersion {
  engine::Vec3 position;
  engine::Quat rotation;
  FIELDS(position, rotation)

  TransformVersion() = default;
  TransformVersion(const engine::Vec3& place, const engine::Quat& turn) : position(place), rotation(turn) {}
  // Its present pose in the world.
  explicit TransformVersion(const engine::Ref<engine::Object>& object)
      : TransformVersion(object->Position(), object->Rotation()) {}

  engine::Vec3 eulerRotation() const { return rotation.Angles(); }
};
