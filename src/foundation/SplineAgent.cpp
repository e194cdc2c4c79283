/*
 * Moves a progress value along a spline and keeps the sampled position and rotation for others to
 * read. Sampling comes before the advance, so the position read belongs to the progress before
 * this update.
 */
#include "foundation/SplineAgent.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

REGISTER(SplineAgent)

void SplineAgent::UpdateAgent() {
  UpdateAgentBySpline();
  const float progress = currentProgress + engine::Time::Frame() * sampleSpeedMult;
  currentProgress = RepeatProgress ? engine::Repeat(progress, 1) : engine::Clamp01(progress);
}
void SplineAgent::UpdateAgentBySpline() {
  if (!spline) {
    return;
  }
  // Once a looped spline has switched repeating on, it stays on, even with another spline.
  RepeatProgress = RepeatProgress || spline->IsLoop;
  _currentPosition = spline->Sample(currentProgress);
  const engine::Vec3 motion = _currentPosition - _lastSamplePosition;
  _lastSamplePosition = _currentPosition;
  // Without motion there is no direction to look along.
  if (UseDirection && motion != engine::Vec3()) {
    _currentRotation = engine::Quat::LookAlong(motion);
  }
}
