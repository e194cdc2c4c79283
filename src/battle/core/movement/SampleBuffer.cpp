/*
 * Blends angles axis by axis, for samples whose angles lie between 0 and 360.
 */
#include "battle/core/movement/SampleBuffer.h"

namespace {

float BlendAngle(float from, float to, float share) {
  // Compares the direct way with the one through 360. From 350 to 10 they are 340 and 20, so 10
  // becomes 370; a share of 0.75 gives 365, returned as 5.
  if (std::abs(to - from) <= std::abs(std::min(from, to) + 360 - std::max(from, to))) {
    return from * (1 - share) + to * share;
  }
  (from < to ? from : to) += 360;
  const float angle = from * (1 - share) + to * share;
  return angle > 360 ? angle - 360 : angle;
}

}  // namespace

engine::Vec3 BlendAngles(const engine::Vec3& from, const engine::Vec3& to, float share) {
  return {BlendAngle(from.x, to.x, share), BlendAngle(from.y, to.y, share), BlendAngle(from.z, to.z, share)};
}
