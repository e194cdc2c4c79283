/*
 * Runs a frame as a fixed sequence: posted functions, starts, physics steps, input, component
 * callbacks, drawing, and last the removal of what ended. Modules hang functions into its stages
 * through AddHook, and any thread hands over work through Post, whose queue has a lock. RunSteps
 * advances the clock first, so that all later steps see the new time.
 */
#include "engine/core/Frame.h"

#include <array>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Lifecycle.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

constexpr std::size_t STAGES = static_cast<std::size_t>(Frame::Stage::SceneChange) + 1;

// Lists, since a hook may add another one while it runs.
std::array<std::list<std::function<void()>>, STAGES>& Hooks() {
  // Built on first use, because static FrameHook objects of other files may add hooks before the
  // statics of this file exist.
  static std::array<std::list<std::function<void()>>, STAGES> hooks;
  return hooks;
}
void RunHooks(Frame::Stage stage) {
  for (const std::function<void()>& hook : Hooks()[static_cast<std::size_t>(stage)]) {
    Guarded(hook);
  }
}

struct Queue {
  std::mutex Mutex;
  std::vector<std::function<void()>> Functions;
};
Queue& Posted() {
  static Queue* queue = new Queue;  // threads may still post while the program ends
  return *queue;
}

const std::thread::id mainThread = std::this_thread::get_id();

void RunPosted() {
  std::vector<std::function<void()>> functions;
  {
    // Only the swap happens under the lock, so a posted function may itself post without a
    // deadlock; what it posts runs in the next frame.
    const std::scoped_lock lock(Posted().Mutex);
    functions.swap(Posted().Functions);
  }
  for (const std::function<void()>& function : functions) {
    Guarded(function);
  }
}

}  // namespace

bool IsMainThread() {
  return std::this_thread::get_id() == mainThread;
}

void Frame::AddHook(Stage stage, std::function<void()> hook) {
  Hooks()[static_cast<std::size_t>(stage)].push_back(std::move(hook));
}

void Frame::Post(std::function<void()> function) {
  const std::scoped_lock lock(Posted().Mutex);
  Posted().Functions.push_back(std::move(function));
}

void Frame::RunSteps(double passed, float seconds, int physicsSteps) {
  Clock& clock = Clock::Shared();
  ++clock.FrameCount;
  clock.Now += passed;
  clock.UnscaledNow += passed;
  clock.UnscaledFrame = seconds;
  // The first frame sets the value, later ones move it a fifth of the way: from 0.010 a frame of
  // 0.020 leads to 0.012.
  clock.SmoothFrame = clock.SmoothFrame == 0 ? seconds : clock.SmoothFrame * 0.8f + seconds * 0.2f;
  clock.Frame = seconds;
  clock.EndRoutinesRan = false;

  RunPosted();
  RunHooks(Stage::Queue);

  Lifecycle::RunStarts();
  for (int i = 0; i < physicsSteps; ++i) {
    // Physics callbacks read the fixed step as the frame's length; the real one is put back after
    // the loop.
    clock.Frame = clock.PhysicsStep;
    ++clock.PhysicsCount;
    clock.PhysicsRoutinesRan = false;
    Lifecycle::RunStep(STEP_PHYSICS);
    RunHooks(Stage::Simulate);
    clock.PhysicsRoutinesRan = true;
    Routines::Run(WaitPoint::Step::Physics);
  }
  clock.Frame = seconds;

  RunHooks(Stage::Input);
  RunHooks(Stage::Touch);
  RunHooks(Stage::Navigate);
  // Runs again so that components enabled by physics or input get OnStarted before this frame's
  // OnFrame.
  Lifecycle::RunStarts();
  Lifecycle::RunStep(STEP_FRAME);

  Routines::Run(WaitPoint::Step::Frame);
  Lifecycle::RunTimedCalls();
  Lifecycle::RunTimedEnds();

  RunHooks(Stage::Animate);
  Lifecycle::RunStep(STEP_AFTER_FRAME);
  RunHooks(Stage::Constraints);
  RunHooks(Stage::Effects);

  RunHooks(Stage::Layout);
  RunHooks(Stage::Render);
  Lifecycle::RunStep(STEP_DEBUG_GUI);
  RunHooks(Stage::DebugGui);

  clock.EndRoutinesRan = true;
  Routines::Run(WaitPoint::Step::EndOfFrame);

  Lifecycle::RemoveEnded();
  RunHooks(Stage::SceneChange);
  App::FinishQuit();
  Lifecycle::FreeMemory();
}

}  // namespace engine
