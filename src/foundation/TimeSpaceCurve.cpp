/*
 * Delays poses by queueing them with a time stamp moved TIME_BACK ahead. Push appends without
 * sorting, so times must not decrease between calls.
 */
#include "foundation/TimeSpaceCurve.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

void TimeSpaceCurve::Push(const engine::Vec3& position, const engine::Vec3& rotation, bool isGrounded,
                          std::int64_t time) {
  _curve.push_back({position, rotation, time + TIME_BACK, isGrounded});
}
TimeSpaceTransform TimeSpaceCurve::Pop(std::int64_t time) {
  if (_curve.empty()) {
    throw engine::InvalidOperation("There is no pose");
  }
  // A head that is young enough stays for the next call; one that older poses gave way to doesn't.
  TimeSpaceTransform pose = _curve.front();
  // With stamps 1100 and 1200, Pop(1050) returns 1100 and keeps both; Pop(1150) removes both and
  // returns 1200. The queue may then be empty, and another Pop before a Push throws.
  while (pose.TimeStamp < time && !_curve.empty()) {
    pose = _curve.front();
    _curve.pop_front();
  }
  return pose;
}
engine::Vec3 TimeSpaceCurve::GetAveragePosition() const {
  const std::size_t count = std::min<std::size_t>(_curve.size(), 10);
  if (count == 0) {
    return {};
  }
  engine::Vec3 sum;
  for (std::size_t i = 0; i < count; ++i) {
    sum += _curve[i].Position;
  }
  engine::Log::Error(Format("Counter : {0} curve.Length: {1}", count, _curve.size()));
  return sum / static_cast<float>(count);
}
