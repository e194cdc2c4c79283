#pragma once

#include <cstdint>
#include <string>

#include "foundation/TransformVersion.h"

// How an object moved and turned between two looks at it. The game itself doesn't use it.
struct TransformDelta {
  engine::Vec3 localDelta;  // along the object's own axes
  engine::Vec3 WorldDelta;
  engine::Vec3 angularDelta;  // degrees

  // Components above 1 are those of the normalised movement.
  engine::Vec3 NormalizedWorldDelta() const;
  std::string ToText() const;
};

NAMED_ENUM_OF(MoveDirection, std::uint8_t, none, forward, backward, left, right)

// In which directions something moves by its own axes.
struct TwoSideControllDirection {
  MoveDirection vertical = MoveDirection::none;    // left or right
  MoveDirection horizontal = MoveDirection::none;  // forward or backward

  TwoSideControllDirection() = default;
  explicit TwoSideControllDirection(const TransformDelta& delta);
  std::string ToText() const;
};

// Watches the movement of an object from call to call. The game itself doesn't use it.
class TransformDeltaAndDirection {
 public:
  explicit TransformDeltaAndDirection(const engine::Ref<engine::Object>& object);

  const TransformDelta& calculateDelta();
  const TwoSideControllDirection& calculateControllDirection();
  engine::Vec3 Direction() const { return _transf->Forward(); }

 private:
  engine::Ref<engine::Object> _transf;
  engine::Vec3 _lastPosition;
  engine::Quat _lastRotation;
  TransformDelta _handle;
  TwoSideControllDirection _controllDirection;
};
