#pragma once

#include <deque>
#include <functional>

#include "engine/core/Routine.h"

// Waits for loads that run side by side, and says when the last one is done.
class SkinRequestInstructor {
 public:
  explicit SkinRequestInstructor(std::function<void()> instructionsDone = nullptr)
      : _instructionsDone(std::move(instructionsDone)) {}

  void Enqueue(engine::RoutineHandle load) { _requestsQueue.push_back(std::move(load)); }
  // Called once, at the end of the watch.
  void SetInstructionsDone(std::function<void()> instructionsDone) { _instructionsDone = std::move(instructionsDone); }
  bool IsDone() const { return _isDone; }

  engine::Routine Watch();
  // Waits no longer for the loads; they go on.
  void StopWatch() { _requestsQueue.clear(); }

 private:
  std::function<void()> _instructionsDone;
  std::deque<engine::RoutineHandle> _requestsQueue;
  bool _isDone = true;
};
