#pragma once

#include "foundation/Spline.h"

// Travels along a spline; whoever needs the place reads it after each update.
class SplineAgent : public engine::Component {
 public:
  engine::Ref<Spline> spline;
  float currentProgress = 0;  // 0 to 1
  float sampleSpeedMult = 0;  // progress in a second
  bool RepeatProgress = false;
  bool UseDirection = false;

  void Init(const engine::Ref<Spline>& path) { spline = path; }
  const engine::Vec3& CurrentPosition() const { return _currentPosition; }
  // Looks along the last motion; without motion it stays.
  const engine::Quat& CurrentRotation() const { return _currentRotation; }

  // Samples where the last update arrived, then moves on.
  void UpdateAgent();
  // Only samples.
  void UpdateAgentBySpline();

 private:
  engine::Vec3 _currentPosition;
  engine::Quat _currentRotation;
  engine::Vec3 _lastSamplePosition;

  COMPONENT(SplineAgent, engine::Component)
  FIELDS(spline, currentProgress, sampleSpeedMult, RepeatProgress, UseDirection)
};
