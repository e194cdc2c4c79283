#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <optional>

#include "foundation/ComponentSingleton.h"

// Brings work from the device's threads to the main thread: one job in each frame, in the order of queueing.
class AsyncTasksManager : public ComponentSingleton<AsyncTasksManager> {
 public:
  using Job = std::function<void()>;

  // From any thread. While nothing else is queued, up to a second passes before the job runs.
  static void ExecuteOnOrvelThread(Job callback);
  // Through Instance(), to have it before the first job.
  void Init() {}

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static std::optional<Job> TakeJob();
  engine::Routine Pump();

  // Outlives the manager, so that no job is lost before there is one.
  inline static std::mutex _sync;
  inline static std::deque<Job> _jobs;
  engine::RoutineHandle _pump;

  COMPONENT(AsyncTasksManager, engine::Component)
  FIELDS()
};
