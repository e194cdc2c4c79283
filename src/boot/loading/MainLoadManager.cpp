/*
 * Drives the loading queue: Load fills it, StartLoadManager takes the front step and listens to
 * it, and OnLoadComplete books the progress and starts the next, until the queue is empty and the
 * listeners are told. A failed step restarts the game. Beside the queue a waiter counts down once
 * for the whole run and restarts the game if the queue is still active at the end. _isQueueActive
 * says that a run is under way, _abort that it shall give way to a new one after the current step.
 */
#include "boot/loading/MainLoadManager.h"

#include "boot/CustomSceneManager.h"
#include "boot/loading/CheckInternetLoadManagerHelper.h"
#include "boot/loading/LoadManagers.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/LogTexts.h"
#include "network/web/Ajax.h"
#include "platform/analytics/Analytic.h"

namespace Vexil::FirstLoading::LoadManager {

REGISTER(MainLoadManager)

using engine::Log;
using engine::Time;

std::string MainLoadManager::State() const {
  return Stamped(Format("_isQueueActive={0}, _abort={1}", _isQueueActive, _abort));
}

// ---- the queue

void MainLoadManager::Load() {
  Log::Info("[MainLoadManager.Load] " + State());
  if (!_isQueueActive) {
    InitAndStartLoadManagers();
    return;
  }
  _abort = true;
  // Waiting makes sense only while the running step can still end. CheckInternet can't once its
  // helper is gone, as nothing is left to report a connection, so that case goes on to the forced
  // restart of the queue.
  if (_lastStartedLoadManager != LoadManagerType::CheckInternet || CheckInternetLoadManagerHelper::HasInstance()) {
    Log::Error(Stamped(
        Format("[MainLoadManager.Load] We will wait until {0} has been done!", NameOf(_lastStartedLoadManager))));
    return;
  }
  // The check went with its scene.
  Log::Error(Stamped("[MainLoadManager.Load] CheckInternet is stuck! Force reload will be perfomed!"));
  Stop();
  InitAndStartLoadManagers();
}

void MainLoadManager::Stop() {
  // The waiter is among these routines, so its countdown doesn't carry over into a later run.
  StopAllRoutines();
  _loadManagers.clear();
  ReleaseCurrent();
  _abort = false;
  _isQueueActive = false;
}

// It may still be at work in the caller, but nobody listens any more.
MainLoadManager::Step MainLoadManager::ReleaseCurrent() {
  // The local pointer keeps the step alive. Its own call may still be on the stack, and emptying
  // the member could otherwise destroy it in the middle of its event.
  const Step step = std::exchange(_currentLMGR, nullptr);
  if (step != nullptr) {
    step->OnComplete.Clear();
    step->OnFail.Clear();
  }
  return step;
}

void MainLoadManager::InitAndStartLoadManagers() {
  // Raised before the first step starts: one that is done at once would find the flag down in
  // OnLoadComplete, and the queue would end there.
  _isQueueActive = true;
  InitLoadManagers();
  Log::Info("[MainLoadManager.InitAndStartLoadManagers] LOAD MANAGERS ARE INITED AND STARTED! " + State());
  StartWaiter();
  StartLoadManager();
}

void MainLoadManager::InitLoadManagers() {
  _loadManagers = MakeLoadManagers();
  const float count = static_cast<float>(_loadManagers.size());
  _progress = 0;
  // With 17 steps each is worth about 5.88 percent, and the waiter gets 17 * 15 = 255 seconds for
  // the whole run.
  _progressPerLoadManager = 100 / count;
  _waiterDelaySec = count * WAITER_WARNING_MSG_PERIOD_SEC;
  _startedAt = _progressedAt = Time::RealNow();
  _stepTimes.clear();
}

void MainLoadManager::StartLoadManager() {
  if (_loadManagers.empty()) {
    LoadManagersComplete();
    return;
  }
  // A step that is done at once goes on from in here, when the queue no longer holds it.
  const Step step = _loadManagers.front();
  _loadManagers.pop_front();
  _currentLMGR = step;
  step->OnComplete.Add(this, &MainLoadManager::OnLoadComplete);
  step->OnFail.Add(this, &MainLoadManager::OnLoadError);
  Log::Info(Format("[MainLoadManager.StartLoadManager] STARTED {0}! _loadManagers.Count={1}, ", step->ToText(),
                   _loadManagers.size()) +
            State());
  // Noted before Load, which may run later steps before it returns. Set afterwards, it would put
  // an earlier step's type over theirs.
  _lastStartedLoadManager = step->Type();
  step->Load();
}

void MainLoadManager::OnLoadComplete() {
  const Step step = ReleaseCurrent();
  _progress += _progressPerLoadManager;
  Log::Info(Format("[MainLoadManager.OnLoadComplete] COMPLETED {0}! _progress={1}, ", step->ToText(), _progress) +
            State());
  const float now = Time::RealNow();
  // Each step is timed from the end of the one before. A run begun at 2.0 whose steps end at 2.5
  // and 4.0 lists 0.50 and 1.50.
  _stepTimes += Format("{0}{1} {2:0.00}", _stepTimes.empty() ? "" : ", ", NameOf(step->Type()), now - _progressedAt);
  _progressedAt = now;

  using Vexil::Analytic::Analytic;
  Analytic::AddFirstEntranceEvent(Analytic::FirstEntranceStep::FirstLoading,
                                  "Vexil.FirstLoading.LoadManager." + step->ToText());
  engine::Guarded([this] { OnProgressChanged(_progress); });
  // Read after the listeners were told, since one of them may have called Load or Stop. After a
  // Stop both flags are down and nothing starts.
  if (_abort) {
    Log::Info(Stamped("[MainLoadManager.OnQueueHasBeenBroken]"));
    Stop();
    InitAndStartLoadManagers();
  } else if (_isQueueActive) {
    StartLoadManager();
  }
}

void MainLoadManager::LoadManagersComplete() {
  Log::Info(Stamped("[MainLoadManager.LoadManagersComplete]"));
  StopWaiter();
  // Lowered before the listeners are told, so a Load from one of them begins a new run instead of
  // waiting for a step.
  _isQueueActive = false;
  const float now = Time::RealNow();
  Log::Info(Format("[MainLoadManager] The menu's data came in {0:0.00} s, {1:0.00} s after the start: {2}",
                   now - _startedAt, now, _stepTimes));
  OnLoadManagersCompleted();
}

void MainLoadManager::OnLoadError(const std::string& why, LoadManagerType managerType) {
  Log::Error(Format("[MainLoadManager.OnLoadError] obj={0}, managerType={1}, ", why, managerType) + State());
  // With the flag down, a waiter that still reaches its end won't ask for a second restart.
  _isQueueActive = false;
  CustomSceneManager::Instance().RestartGame(false, Format("Failed to load {0}:{1}", why, managerType));
}

Trouble MainLoadManager::CurrentTrouble() const {
  if (_currentLMGR == nullptr) {
    return Trouble::None;
  }
  // Tested from the worst to the mildest, so the worst that applies is the one returned.
  if (_currentLMGR->Attempt() > 0) {
    return Trouble::BadAnswers;
  }
  if (Ajax::IsTryingAgain()) {
    return Trouble::NoServer;
  }
  return Time::RealNow() - _progressedAt > PATIENCE ? Trouble::SlowServer : Trouble::None;
}

// ---- the waiter

void MainLoadManager::StartWaiter() {
  StopWaiter();
  Log::Info("[MainLoadManager.StartWaiter] " + State());
  _waiterRoutine = StartRoutine(WaiterRoutine());
}

void MainLoadManager::StopWaiter() {
  Log::Info("[MainLoadManager.StopWaiter] " + State());
  StopRoutine(_waiterRoutine);
}

engine::Routine MainLoadManager::WaiterRoutine() {
  float left = _waiterDelaySec;
  float untilWarning = WAITER_WARNING_MSG_PERIOD_SEC;
  while (left > 0) {
    left -= Time::Frame();
    untilWarning -= Time::Frame();
    // With 255 s at the start, the first warning comes after a little more than 15 s, with just
    // under 240 left. The second test keeps the last frame from announcing a negative time.
    if (untilWarning < 0 && left >= 0) {
      Log::Error(Format("[MainLoadManager.WaiterRoutine] Waiter will be executed in {0} sec! ", left) + State());
      untilWarning = WAITER_WARNING_MSG_PERIOD_SEC;
    }
    co_await engine::NextFrame();
  }
  if (_isQueueActive) {
    Log::Error("[MainLoadManager.WaiterRoutine] STUCK! Restart the game! " + State());
    CustomSceneManager::Instance().RestartGame(false, "MainLoadManager waiter restarted the game!");
  }
}

}  // namespace Vexil::FirstLoading::LoadManager
