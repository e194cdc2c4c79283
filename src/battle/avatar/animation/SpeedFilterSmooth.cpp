#include "battle/avatar/animation/SpeedFilterSmooth.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

using engine::Vec3;

namespace {

// The parts of the way to a new value that one update covers.
constexpr float LERP_SMOOTH = 0.5f;
constexpr float SPEED_LERP = 0.1f;

}  // namespace

void SpeedFilterSmooth::Start() {
  _lastFrame = engine::Time::FrameCount();
}

void SpeedFilterSmooth::Place(const Vec3& position) {
  _lastPosition = position;
  _smoothVector = Vec3::Zero();
  _speed = 0;
}

void SpeedFilterSmooth::Update(const engine::Object& model) {
  // Counted in frames: after some days without a restart the game's time is too coarse to tell one from the next.
  const int frames = engine::Time::FrameCount() - std::exchange(_lastFrame, engine::Time::FrameCount());
  const float passed = static_cast<float>(frames) * engine::Time::Frame();
  Vec3 velocity;
  if (passed > 0) {
    velocity = model.DirectionToLocal((model.Position() - _lastPosition) / passed);
  } else {
    const float now = engine::Time::Now();
    engine::Log::Error(Format("Solving NAN moveVector problem! lastTime call: {0}, currentTime call: {0}", now));
  }
  _lastPosition = model.Position();

  _smoothVector = engine::Lerp(_smoothVector, velocity, LERP_SMOOTH);
  const engine::Vec2 flat(_smoothVector.x, _smoothVector.z);
  _speed = flat.Length();
  _isRunning = _speed > RunAnimationSpeed || (_isRunning && _speed >= WalkAnimationSpeed);

  const engine::Vec2 share = flat / (_isRunning ? MaxRunAnimationSpeed : RunAnimationSpeed);
  _moveVector = {std::clamp(share.x, -1.0f, 1.0f), std::clamp(share.y, -1.0f, 1.0f)};
  _walkRunBlend = engine::Lerp(_walkRunBlend, _isRunning ? 1.0f : 0.0f, SPEED_LERP);
}
