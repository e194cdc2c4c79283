#pragma once

namespace engine {

// The state behind Time, for the engine's own modules.
struct Clock {
  double Now = 0;  // game time
  double UnscaledNow = 0;
  float Frame = 0;  // as it reads now: the step's length inside a physics step
  float UnscaledFrame = 0;
  float SmoothFrame = 0;
  float PhysicsStep = 0.02f;
  int FrameCount = 0;
  int PhysicsCount = 0;
  bool PhysicsRoutinesRan = false;  // those of the present step
  bool EndRoutinesRan = false;      // those of the present frame

  static Clock& Shared();
};

}  // namespace engine
