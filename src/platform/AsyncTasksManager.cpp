/*
 * Queues jobs under a lock and runs them from a routine on the main thread. Queueing also asks for
 * the manager to be created when there is none, and the routine then takes what has gathered.
 */
#include "platform/AsyncTasksManager.h"

#include "engine/core/Frame.h"
#include "engine/text/Format.h"

REGISTER(AsyncTasksManager)

using engine::Log;

void AsyncTasksManager::ExecuteOnOrvelThread(Job callback) {
  {
    const std::scoped_lock lock(_sync);
    _jobs.push_back(std::move(callback));
  }
  if (!HasInstance()) {
    engine::PostToMainThread([] { Instance(); });
  }
}

std::optional<AsyncTasksManager::Job> AsyncTasksManager::TakeJob() {
  const std::scoped_lock lock(_sync);
  if (_jobs.empty()) {
    return std::nullopt;
  }
  // Taken out under the lock but run by Pump after its release, so a job may queue another without
  // a deadlock.
  Job job = std::move(_jobs.front());
  _jobs.pop_front();
  return job;
}

void AsyncTasksManager::OnEnabled() {
  Log::Info("[AndroidHuaweiAsyncTasksManager.OnEnable]");
  // Keeps a second enabling from leaving two pumps at work.
  StopRoutine(_pump);
  _pump = StartRoutine(Pump());
}

void AsyncTasksManager::OnDisabled() {
  Log::Info("[AndroidHuaweiAsyncTasksManager.OnDisable]");
}

engine::Routine AsyncTasksManager::Pump() {
  for (;;) {
    if (const std::optional<Job> job = TakeJob()) {
      // A job that fails doesn't take the others with it.
      engine::Guarded(*job);
      Log::Info("[AndroidHuaweiAsyncTasksManager.Update] Job has been invoked!");
      co_await engine::NextFrame();
    } else {
      co_await engine::Seconds(1);
    }
  }
}
