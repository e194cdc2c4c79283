#include "foundation/ExceptionAnalytic.h"

#include <deque>
#include <mutex>

#include "engine/core/Frame.h"
#include "foundation/ComponentSingleton.h"

namespace {

// Filled from any thread, so it can't be part of the component, which only the main thread makes.
struct Reports {
  std::mutex Mutex;
  std::deque<engine::Error> Waiting;
};
Reports& Queue() {
  static Reports* reports = new Reports;
  return *reports;
}

}  // namespace

// Throws the queued reports, each where the engine catches, logs and reports it.
class EA5_76 : public ComponentSingleton<EA5_76> {
 protected:
  void OnAfterFrame() override {
    std::unique_lock lock(Queue().Mutex);
    if (!Queue().Waiting.empty()) {
      const engine::Error error = std::move(Queue().Waiting.front());
      Queue().Waiting.pop_front();
      lock.unlock();
      throw error;
    }
  }

  COMPONENT(EA5_76, ComponentSingleton<EA5_76>)
  FIELDS()
};
REGISTER(EA5_76)

ExceptionAnalytic& ExceptionAnalytic::Instance() {
  static ExceptionAnalytic instance;
  return instance;
}

void ExceptionAnalytic::AddException(const engine::Error& error) {
  {
    const std::scoped_lock lock(Queue().Mutex);
    Queue().Waiting.push_back(error);
  }
  if (engine::IsMainThread()) {
    EA5_76::Instance();
  } else {
    engine::PostToMainThread([] { EA5_76::Instance(); });
  }
}

void ExceptionAnalytic::AddException(const std::string& message) {
  AddException(engine::Error(message));
}
