#pragma once

#include <functional>

namespace engine {

// The order of one frame. The engine's modules hook in at their places; the game uses the callbacks of components.
class Frame {
 public:
  enum class Stage {
    Queue,        // finished loads, answers, service callbacks
    Simulate,     // in a physics step, after all OnPhysicsStep
    Input,        // sampled
    Touch,        // goes to the widgets
    Navigate,     // before all OnFrame: what the game writes later wins
    Animate,      // after the routines
    Constraints,  // after all OnAfterFrame
    Effects,      // particles, trails and sounds, when everything is in its place
    Layout,
    Render,
    DebugGui,
    SceneChange,  // after what was destroyed is gone
  };
  static void AddHook(Stage stage, std::function<void()> hook);

  // One frame by the real clock.
  static void Run();

  // Runs on the main thread at the start of the next frame. From any thread.
  static void Post(std::function<void()> function);

 private:
  friend class Time;
  // The time that passed, and how long the frame counts as.
  static void RunSteps(double passed, float seconds, int physicsSteps);
};

// A hook that a module's .cpp installs when the program starts.
struct FrameHook {
  FrameHook(Frame::Stage stage, std::function<void()> hook) { Frame::AddHook(stage, std::move(hook)); }
};

inline void PostToMainThread(std::function<void()> function) {
  Frame::Post(std::move(function));
}
bool IsMainThread();

}  // namespace engine
