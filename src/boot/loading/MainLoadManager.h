#pragma once

#include <deque>
#include <memory>
#include <string>

#include "boot/loading/BaseLoadManager.h"
#include "foundation/ComponentSingleton.h"

namespace Vexil::FirstLoading::LoadManager {

// What keeps the player waiting, the worst last.
enum class Trouble { None, SlowServer, NoServer, BadAnswers };

// Runs the steps of the first loading, one after the other. When they get stuck, the game starts anew.
class MainLoadManager : public ComponentSingleton<MainLoadManager> {
 public:
  // Seconds: the waiter's patience for each step, which the quick ones leave to the others.
  static constexpr float WAITER_WARNING_MSG_PERIOD_SEC = 15;
  // Seconds without progress until the server counts as slow.
  static constexpr float PATIENCE = 5;

  // Percent, after each step.
  engine::Event<float> OnProgressChanged;
  engine::Event<> OnLoadManagersCompleted;

  // While it runs already, it begins anew after the running step.
  void Load();
  // Forgets the steps. Nothing that they began comes to an end any more; for a restart of the game.
  void Stop();
  Trouble CurrentTrouble() const;

 private:
  using Step = std::shared_ptr<BaseLoadManager>;

  Step ReleaseCurrent();
  void InitAndStartLoadManagers();
  void InitLoadManagers();
  void StartLoadManager();
  void OnLoadComplete();
  void OnLoadError(const std::string& why, LoadManagerType managerType);
  void LoadManagersComplete();

  void StartWaiter();
  void StopWaiter();
  engine::Routine WaiterRoutine();

  // For the end of log lines.
  std::string State() const;

  std::deque<Step> _loadManagers;
  Step _currentLMGR;  // none between two runs
  LoadManagerType _lastStartedLoadManager = LoadManagerType::None;
  float _progress = 0;
  float _progressPerLoadManager = 0;
  bool _isQueueActive = false;
  bool _abort = false;  // a new run was asked for while this one was under way

  float _waiterDelaySec = 0;
  engine::RoutineHandle _waiterRoutine;

  // Real time, and how the steps spent it.
  float _startedAt = 0;
  float _progressedAt = 0;
  std::string _stepTimes;

  COMPONENT(MainLoadManager, engine::Component)
  FIELDS()
};

}  // namespace Vexil::FirstLoading::LoadManager
