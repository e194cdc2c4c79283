#pragma once

#include <functional>

#include "engine/math/Vectors.h"

// A position that tells when it changes.
class LocalWorldPosition {
 public:
  using ChangeHandler = std::function<void(const engine::Vec3& oldPosition, const engine::Vec3& newPosition)>;
  ChangeHandler OnChangePosition;

  const engine::Vec3& position() const { return _position; }
  // Quiet when the change is too small to count.
  void SetPosition(const engine::Vec3& position);

  // Apart from the other one; nobody hears of it.
  engine::Vec3 localPosition;

 private:
  engine::Vec3 _position;
};
