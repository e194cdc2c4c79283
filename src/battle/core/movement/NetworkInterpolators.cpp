/*
 * Draws a unit slightly in the past, between samples that came over the network. StartReceiving
 * sets the first pose and opens the gate, ReceiveTransform fills the buffer, and
 * UpdateInterpolator picks the pose for the delayed server time and hands it to the unit. The last
 * drawn pose is kept between steps, as smoothing and catching up start from it. Derived classes
 * change how a pose is followed, how rotations are blended and whether stopping drops the samples.
 */
#include "battle/core/movement/NetworkInterpolators.h"

#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/movement/NetworkDev.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

using engine::Vec3;

REGISTER(INetworkInterpolator)
REGISTER(NetworkInterpolatorDoubleLerp)
REGISTER(NetworkInterpolatorSimple)
REGISTER(NetworkInterpolatorQuaternion)

void INetworkInterpolator::StartReceiving(const Vec3& startPos, const Vec3& startRot) {
  if (!_affectedUnit) {
    engine::Log::Error(Format("[{0}.StartReceiving] Has no affected unit!", _logName));
    return;
  }
  _lastPosition = startPos;
  _lastRotation = startRot;
  _isRunning = true;
}

void INetworkInterpolator::ReceiveTransform(const NetworkTransformData& sample) {
  // A sample with neither position nor rotation would only take up room in the buffer and could
  // become the newest, leaving nothing to catch up with.
  if (_isRunning && (sample.Position || sample.Rotation)) {
    _samples.Push(sample);
  }
}

void INetworkInterpolator::StopReceiving() {
  _isRunning = false;
  _samples.Clear();
}

// The running flag stays as it is; without a unit UpdateInterpolator does nothing until Init gives
// a new one.
void INetworkInterpolator::Clean() {
  _samples.Clear();
  _affectedUnit = nullptr;
}

void INetworkInterpolator::UpdateInterpolator(bool useForceIfNeed) {
  if (!_isRunning || _samples.IsEmpty() || !_affectedUnit) {
    return;
  }
  const NetworkInterpolationMode mode = NetworkDev::InterpolationMode;
  if (mode != NetworkInterpolationMode::SMOOTH_LINEAR_IN && mode != NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX) {
    engine::Log::Error(Format("[{0}.{1}] Can't perform interpolation. Unknown NetworkInterpolationMode '{2}'!",
                              _logName, _logStep, mode));
    return;
  }
  // With 400 milliseconds of delay, server time 10000 asks for the pose at 9600, which leaves
  // later samples time to arrive.
  const std::int64_t time = std::int64_t{BattleServerTimeManager::ServerTimestamp()} - _interpolationBackTime;
  if (!_samples.EndsBefore(time)) {
    Interpolate(time);
  } else if (mode == NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX) {
    const NetworkTransformData& newest = _samples.Newest();
    // Without force each step covers a fifth of what is left: a gap of 10 shrinks to 8, then 6.4.
    // A share of 1 lands on the sample at once.
    const float share = useForceIfNeed ? 1 : CATCH_UP_SHARE;
    Approach(newest.Position, share, newest.Rotation, share);
  } else {
    // In the plain mode a unit whose samples have run out isn't told anything and rests at its
    // last pose.
    return;
  }
  _affectedUnit->ProcessInterpolationResults(_lastPosition, _lastRotation);
}

void INetworkInterpolator::Interpolate(std::int64_t time) {
  const auto [older, newer, share] = _samples.Around(time);
  // What the newer sample doesn't tell has stayed as it was.
  std::optional<Vec3> position;
  // If the older sample has no position, the newer one's isn't used either, and Follow keeps the
  // drawn one.
  if (older.Position) {
    position = engine::Lerp(*older.Position, newer.Position.value_or(*older.Position), share);
  }
  std::optional<Vec3> rotation;
  if (older.Rotation) {
    rotation = BlendRotations(*older.Rotation, newer.Rotation.value_or(*older.Rotation), share);
  }
  Follow(position, rotation);
}

// Takes the pose over at once; NetworkInterpolatorDoubleLerp goes only part of the way instead.
void INetworkInterpolator::Follow(const std::optional<Vec3>& position, const std::optional<Vec3>& rotation) {
  _lastPosition = position.value_or(_lastPosition);
  _lastRotation = rotation.value_or(_lastRotation);
}

void INetworkInterpolator::Approach(const std::optional<Vec3>& position, float positionShare,
                                    const std::optional<Vec3>& rotation, float rotationShare) {
  if (position) {
    _lastPosition = engine::Lerp(_lastPosition, *position, positionShare);
  }
  if (rotation) {
    _lastRotation = BlendRotations(_lastRotation, *rotation, rotationShare);
  }
}

Vec3 INetworkInterpolator::BlendRotations(const Vec3& from, const Vec3& to, float share) const {
  return BlendAngles(from, to, share);
}

Vec3 NetworkInterpolatorQuaternion::BlendRotations(const Vec3& from, const Vec3& to, float share) const {
  // Blended as one turn, then changed back, because the drawn pose is kept in angles.
  return engine::Lerp(engine::Quat::FromAngles(from), engine::Quat::FromAngles(to), share).Angles();
}
