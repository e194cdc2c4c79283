#pragma once

#include <cstdint>
#include <functional>

namespace engine {

// A moment with a resolution of 100 ns, since the year 1, without a zone.
using Ticks100 = std::int64_t;

class Time {
 public:
  // Game time since the start and the length of this frame: constant within a frame, scaled. Inside a physics step
  // the length of the frame is that of the step.
  static float Now();
  static float Frame();
  static float UnscaledNow();
  static float UnscaledFrame();
  static float SmoothFrame();
  // Runs on within a frame.
  static float RealNow();

  static float PhysicsStep();
  static void SetPhysicsStep(float seconds);
  static int FrameCount();

  // Milliseconds. Wraps and may be negative: compare differences in unsigned.
  static std::int32_t Ticks();
  static Ticks100 UtcNow();
  static Ticks100 LocalNow();
  // Local time minus UTC at a moment.
  static Ticks100 ZoneOffset(Ticks100 utc);

  // The clock that a test sets. Once it is on, nothing moves by itself.
  class Test {
   public:
    static void Use();
    static bool InUse();
    // The game time, scaled and not.
    static void SetNow(double seconds);
    static void SetUtcNow(Ticks100 utc);
    static void SetZone(Ticks100 offset);
    static void SetTicks(std::int32_t milliseconds);
    // Moves all clocks by this much and runs a frame of this length with so many physics steps.
    static void RunFrame(float seconds = 0.02f, int physicsSteps = 1);
  };
};

}  // namespace engine
