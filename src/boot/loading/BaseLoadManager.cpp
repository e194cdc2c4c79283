/*
 * Runs a loading step and repeats it after errors until it has had too many. Error and CaughtError
 * both report to the analytics and end in CountError, which loads again, at once or after a pause,
 * or raises OnFail.
 */
#include "boot/loading/BaseLoadManager.h"

#include "boot/loading/MainLoadManager.h"
#include "foundation/ExceptionAnalytic.h"

namespace Vexil::FirstLoading::LoadManager {

void BaseLoadManager::Load() {
  Try([this] { OnLoad(); });
}

void BaseLoadManager::Error(const std::string& what) {
  ExceptionAnalytic::Instance().AddException("[{0}] Exception has been caught. errorType={1}, Attempt={2}, obj={3}",
                                             ToText(), _type, _attempt, what);
  CountError();
}

void BaseLoadManager::CaughtError(const std::exception& error) {
  const auto* known = dynamic_cast<const engine::Error*>(&error);
  ExceptionAnalytic::Instance().AddException(
      "[{0}] Exception has been caught. errorType={1}, Attempt={2}. Exception Message={3}, StackTrace={4}", ToText(),
      _type, _attempt, error.what(), known == nullptr ? std::string() : known->StackTrace());
  CountError();
}

// The second load comes at once. A server that goes on talking nonsense is given time.
void BaseLoadManager::CountError() {
  // With MAX_ERRORS at 6, the first error loads again at once, errors 2 to 5 wait 2 seconds each,
  // and the sixth raises OnFail.
  if (++_attempt >= MAX_ERRORS) {
    OnFail("Max Attempts", _type);
  } else if (_attempt == 1) {
    Load();
  } else {
    MainLoadManager::Instance().StartRoutine(LoadLater(weak_from_this()));
  }
}

engine::Routine BaseLoadManager::LoadLater(std::weak_ptr<BaseLoadManager> step) {
  co_await engine::Seconds(PAUSE_BETWEEN_LOADS);
  // The weak pointer lets the queue drop the step during the pause; one that is gone isn't loaded
  // again.
  if (const std::shared_ptr<BaseLoadManager> kept = step.lock()) {
    kept->Load();
  }
}

}  // namespace Vexil::FirstLoading::LoadManager
