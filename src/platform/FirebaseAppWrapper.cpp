/*
 * Starts Firebase by checking its dependencies and tells everyone who asked whether it is ready.
 * Init answers at once when the outcome is known and otherwise queues the handler and starts the
 * StartUp routine, unless one is running. StartUp polls a shared Check in each frame until it is
 * answered, interrupted or out of time, then calls the queued handlers.
 */
#include "platform/FirebaseAppWrapper.h"

#include <atomic>
#include <optional>

#include "data/config/Configuration.h"
#include "engine/core/Time.h"
#include "engine/services/Push.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"

REGISTER(FirebaseAppWrapper)

using engine::Log;
using engine::Push;

namespace {

// The service answers on a thread of its own, perhaps when nobody waits any more.
struct Check {
  // Written before IsDone and read after it, so whoever sees IsDone set also sees the status that
  // came with it.
  std::atomic<Push::Status> Status{};
  std::atomic<bool> IsDone = false;
  // Needs no atomic: BeginCheck sets it on the caller's thread before the Check is returned.
  bool IsInterrupted = false;
};

void Call(const std::function<void(bool)>& handler, bool isReady) {
  if (handler) {
    handler(isReady);
  }
}

std::shared_ptr<Check> BeginCheck(std::stop_token cancelled) {
  const auto check = std::make_shared<Check>();
  // Shares ownership of the Check, so an answer after the time limit still writes to a living
  // object.
  const auto answer = [check](Push::Status status) {
    check->Status = status;
    check->IsDone = true;
  };
  try {
    Push::Instance().CheckDependencies(answer, std::move(cancelled));
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(error);
    check->IsInterrupted = true;
  }
  return check;
}

}  // namespace

void FirebaseAppWrapper::Init(std::function<void(bool)> onDoneHandler) {
  Log::Info("[FirebaseAppWrapper.Init]");
  if (!Configuration::EnableFirebase()) {
    Log::Error("[FirebaseAppWrapper.Init] Firebase is disabled by server!");
    Call(onDoneHandler, false);
  } else if (_isReady) {
    Log::Info("[FirebaseAppWrapper.Init] Already inited!");
    Call(onDoneHandler, true);
  } else {
    _waiting.push_back(std::move(onDoneHandler));
    if (_startUp) {
      Log::Info("[FirebaseAppWrapper.Init] The start-up is already active!");
    } else {
      _startUp = StartRoutine(StartUp());
    }
  }
}

engine::Routine FirebaseAppWrapper::StartUp() {
  std::stop_source cancel;
  const std::shared_ptr<Check> check = BeginCheck(cancel.get_token());
  float left = WAIT_SEC_FOR_INITIALIZATION;
  while (!check->IsDone && !check->IsInterrupted && left > 0) {
    co_await engine::NextFrame();
    left -= engine::Time::Frame();
  }
  cancel.request_stop();
  // Read once, so that a late answer can't make the result and the log lines below disagree.
  const bool isDone = check->IsDone;
  _isReady = isDone && check->Status == Push::Status::Available;
  if (isDone && !_isReady) {
    Log::Error(Format("[FirebaseAppWrapper] Could not resolve all Firebase dependencies: {0}",
                      static_cast<int>(check->Status.load())));
  }
  Log::Info(Format("[FirebaseAppWrapper] The start-up has ended. Answered={0}, interrupted={1}, seconds left={2}",
                   isDone, check->IsInterrupted, left));
  // The handlers may start it again.
  _startUp = {};
  // The list is emptied before the first handler runs, so a handler that calls Init again joins a
  // new list and not the one being walked.
  for (const auto& handler : std::exchange(_waiting, {})) {
    Call(handler, _isReady);
  }
}
