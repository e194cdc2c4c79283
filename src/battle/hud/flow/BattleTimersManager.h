#pragma once

#include <functional>

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"

namespace GameUI {

// Steps through the local player's waits for his spawn, and tells of each step. It keeps no clock of its own.
class BaseBattleTimersManager {
 public:
  BaseBattleTimersManager(const engine::Ref<engine::Component>& owner, std::shared_ptr<BaseGameMode> gameMode,
                          const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  BaseBattleTimersManager(const BaseBattleTimersManager&) = delete;
  virtual ~BaseBattleTimersManager() { Clean(); }

  void InitCallback(std::function<void()> onStateChanged) { _onStateChanged = std::move(onStateChanged); }
  // Each cuts a running wait short.
  virtual void OnFirstSpawn() {}
  virtual void OnLocalPlayerHasBeenKilled() = 0;
  // Stops the wait; the state stays, and nobody is told.
  void Clean();

  bool CanSpawn() const;
  // A second that has begun counts.
  int GetSecondsTillCanSpawn() const;
  int GetSecondsTillAutoSpawn() const;

 protected:
  void Start(engine::Routine routine);
  void ReportState() const;
  // Some seconds, and as long as he chats.
  static engine::Routine WaitForKillerInfoPopup();

 private:
  engine::Ref<engine::Component> _owner;
  std::shared_ptr<BaseGameMode> _gameMode;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  std::function<void()> _onStateChanged;
  engine::RoutineHandle _currentRoutine;
};

namespace Battle {

// Where everybody comes back after a delay of his own.
class BattleTimersManager : public BaseBattleTimersManager {
 public:
  enum class State {
    Done,  // spawn now
    FirstSpawn,
    WaitingForSpawnAbilityAfterFirstSpawn,
    WaitingForAutospawnAfterFirstSpawn,
    KillerInfoPopup,
    WaitingForSpawnAbilityAfterDeath,
    WaitingForAutospawnAfterDeath,
  };

  using BaseBattleTimersManager::BaseBattleTimersManager;
  State CurrentState() const { return _currentState; }
  void OnFirstSpawn() override { Start(FirstSpawn()); }
  void OnLocalPlayerHasBeenKilled() override { Start(Death()); }

 private:
  engine::Routine FirstSpawn();
  engine::Routine Death();
  engine::Routine WaitForSpawn(State untilHeMay, State untilHeMust);
  void SetCurrentState(State state);

  State _currentState = State::Done;
};

// Where the rounds say when he spawns: it only shows him his killer.
class RoundTimersManager : public BaseBattleTimersManager {
 public:
  enum class State { None, KillerInfoPopup, RespawnPopupAfterDeath, Done };

  using BaseBattleTimersManager::BaseBattleTimersManager;
  State CurrentState() const { return _currentState; }
  void OnLocalPlayerHasBeenKilled() override { Start(Death()); }

 private:
  engine::Routine Death();
  void SetCurrentState(State state);

  State _currentState = State::None;
};

}  // namespace Battle
}  // namespace GameUI
