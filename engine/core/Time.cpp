/*
 * Answers questions about time from one shared clock and the system's clocks or, once a test has
 * switched them on, from values that the test sets. Frame::Run measures the real time since its
 * last call, works out how many physics steps are due and leaves the rest to RunSteps; the test's
 * RunFrame ends in the same call with a given length.
 */
#include "engine/core/Time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Frame.h"

namespace engine {

Clock& Clock::Shared() {
  static Clock clock;
  return clock;
}

namespace {

using Steady = std::chrono::steady_clock;

constexpr Ticks100 SECOND = 10'000'000;
constexpr Ticks100 UNIX_EPOCH = 621'355'968'000'000'000;

// The local server reads it on threads of its own.
struct TestClock {
  std::atomic<bool> InUse = false;
  std::atomic<Ticks100> UtcNow = UNIX_EPOCH + 1'700'000'000 * SECOND;
  std::atomic<Ticks100> Zone = 0;
  std::atomic<std::int32_t> Ticks = 1000;
} test;

const Steady::time_point start = Steady::now();

double SinceStart() {
  return std::chrono::duration<double>(Steady::now() - start).count();
}

}  // namespace

float Time::Now() {
  return static_cast<float>(Clock::Shared().Now);
}
float Time::Frame() {
  return Clock::Shared().Frame;
}
float Time::UnscaledNow() {
  return static_cast<float>(Clock::Shared().UnscaledNow);
}
float Time::UnscaledFrame() {
  return Clock::Shared().UnscaledFrame;
}
float Time::SmoothFrame() {
  return Clock::Shared().SmoothFrame;
}
float Time::RealNow() {
  return test.InUse ? UnscaledNow() : static_cast<float>(SinceStart());
}
float Time::PhysicsStep() {
  return Clock::Shared().PhysicsStep;
}
void Time::SetPhysicsStep(float seconds) {
  // Frame::Run divides by the step, so it must not become zero.
  Clock::Shared().PhysicsStep = std::max(seconds, 0.001f);
}
int Time::FrameCount() {
  return Clock::Shared().FrameCount;
}

std::int32_t Time::Ticks() {
  if (test.InUse) {
    return test.Ticks;
  }
  // Only the low 32 bits are kept: 3,000,000,000 ms reads as -1,294,967,296.
  const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(Steady::now().time_since_epoch());
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(passed.count()));
}

Ticks100 Time::UtcNow() {
  if (test.InUse) {
    return test.UtcNow;
  }
  const auto passed = std::chrono::system_clock::now().time_since_epoch();
  return UNIX_EPOCH + std::chrono::duration_cast<std::chrono::nanoseconds>(passed).count() / 100;
}
Ticks100 Time::LocalNow() {
  const Ticks100 utc = UtcNow();
  return utc + ZoneOffset(utc);
}
Ticks100 Time::ZoneOffset(Ticks100 utc) {
  if (test.InUse) {
    return test.Zone;
  }
  // The offset is that of the asked moment, with its summer time. Two hours east give 7200 s, or
  // 72,000,000,000 units.
  const std::time_t seconds = (utc - UNIX_EPOCH) / SECOND;
  std::tm local{};
  localtime_r(&seconds, &local);
  return static_cast<Ticks100>(local.tm_gmtoff) * SECOND;
}

void Time::Test::Use() {
  test.InUse = true;
}
bool Time::Test::InUse() {
  return test.InUse;
}
void Time::Test::SetNow(double seconds) {
  Clock::Shared().Now = seconds;
  Clock::Shared().UnscaledNow = seconds;
}
void Time::Test::SetUtcNow(Ticks100 utc) {
  test.UtcNow = utc;
}
void Time::Test::SetZone(Ticks100 offset) {
  test.Zone = offset;
}
void Time::Test::SetTicks(std::int32_t milliseconds) {
  test.Ticks = milliseconds;
}

void Time::Test::RunFrame(float seconds, int physicsSteps) {
  Use();
  const auto units = static_cast<Ticks100>(static_cast<double>(seconds) * SECOND + 0.5);
  // The difference of whole milliseconds is added, so fractions aren't lost: frames of 16.6 ms,
  // starting from a whole one, add 16, 17 and 16.
  const Ticks100 before = test.UtcNow / 10'000;
  test.UtcNow += units;
  test.Ticks = static_cast<std::int32_t>(static_cast<std::uint32_t>(test.Ticks) +
                                         static_cast<std::uint32_t>(test.UtcNow / 10'000 - before));
  // Qualified, because inside Time the bare name means the method.
  engine::Frame::RunSteps(seconds, seconds, physicsSteps);
}

// ---- the real clock

void Frame::Run() {
  constexpr float LONGEST = 0.33f;
  constexpr int MOST_STEPS = 16;
  static double last = SinceStart();
  static double owed = 0;

  const double now = SinceStart();
  const double passed = now - last;
  last = now;
  const float frame = std::min(static_cast<float>(passed), LONGEST);
  const Clock& clock = Clock::Shared();
  // With steps of 0.02 s, a frame of 0.05 s runs two and leaves 0.01 s for the next. With steps of
  // 0.01 s, a frame of 0.33 s owes 33 but runs 16; the debt of 0.17 s is cut to one step, so that
  // a slow frame doesn't burden the following ones.
  owed += static_cast<double>(frame);
  const int steps = std::min(static_cast<int>(owed / clock.PhysicsStep), MOST_STEPS);
  owed = std::min(owed - steps * static_cast<double>(clock.PhysicsStep), static_cast<double>(clock.PhysicsStep));
  RunSteps(passed, frame, steps);
}

}  // namespace engine
