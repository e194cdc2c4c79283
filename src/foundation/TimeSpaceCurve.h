#pragma once

#include <cstdint>
#include <deque>

#include "engine/math/Vectors.h"

struct TimeSpaceTransform {
  engine::Vec3 Position;
  engine::Vec3 Rotation;  // degrees
  std::int64_t TimeStamp = 0;
  bool Grounded = false;
};

// Poses that come out again a while after they went in.
class TimeSpaceCurve {
 public:
  // Milliseconds.
  static constexpr std::int64_t TIME_BACK = 100;

  void Push(const engine::Vec3& position, const engine::Vec3& rotation, bool isGrounded, std::int64_t time);
  // The first pose that is not older than this time, else the newest one; drops those before it. Throws
  // InvalidOperation when there is none.
  TimeSpaceTransform Pop(std::int64_t time);
  // Of the ten oldest poses.
  engine::Vec3 GetAveragePosition() const;

 private:
  std::deque<TimeSpaceTransform> _curve;
};
