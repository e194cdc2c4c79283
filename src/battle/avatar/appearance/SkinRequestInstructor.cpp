/*
 * Drops finished loads from the queue until none is left, then marks itself done and calls the
 * callback.
 */
#include "battle/avatar/appearance/SkinRequestInstructor.h"

#include <utility>

engine::Routine SkinRequestInstructor::Watch() {
  _isDone = false;
  co_await engine::Until([this] {
    std::erase_if(_requestsQueue, [](const engine::RoutineHandle& load) { return !load.IsRunning(); });
    return _requestsQueue.empty();
  });
  _isDone = true;
  // Taken out before the call, so the callback can set a new one for the next watch.
  if (const std::function<void()> done = std::exchange(_instructionsDone, nullptr)) {
    done();
  }
}
