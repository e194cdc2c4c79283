#pragma once

#include "engine/core/Object.h"

// Tells from the places of a model how its legs should move.
class SpeedFilterSmooth {
 public:
  // Metres per second: he walks below the first, runs above the second, and at the third his legs can go no faster.
  static constexpr float WalkAnimationSpeed = 2;
  static constexpr float RunAnimationSpeed = 3;
  static constexpr float MaxRunAnimationSpeed = 6;
  // Seconds in which the animator follows the move vector.
  static constexpr float AnimationDumping = 0.5f;

  void Start();
  // He stands here, without having walked here.
  void Place(const engine::Vec3& position);
  void Update(const engine::Object& model);

  // Along the ground.
  float Speed() const { return _speed; }
  // 0 = walking, 1 = running.
  float WalkRunBlend() const { return _walkRunBlend; }
  // To his right and forward, -1 to 1.
  const engine::Vec2& MoveVectorThreasholded() const { return _moveVector; }

 private:
  engine::Vec3 _lastPosition;
  int _lastFrame = 0;
  engine::Vec3 _smoothVector;
  engine::Vec2 _moveVector;
  float _speed = 0;
  float _walkRunBlend = 0;
  bool _isRunning = false;
};
