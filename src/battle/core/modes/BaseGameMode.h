#pragma once

#include <memory>
#include <optional>

#include "battle/core/GameStateType.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "data/config/GameModeType.h"
#include "engine/realtime/Values.h"

// The client's view of the rules that the battle server runs, and the state that the battle is in. The result screens
// still read it when its battle is gone.
class BaseGameMode : public engine::EventTarget, public Battle::IPlayersRelationshipsController {
 public:
  BaseGameMode(const engine::Ref<BattleManager>& battleMngr, const engine::Ref<BattleNetworkManager>& battleNetMngr)
      : _battleMngr(battleMngr), _battleNetMngr(battleNetMngr) {}

  // None, NONE and 0 until the first state has come.
  GameStateType GameState() const { return _gameState; }
  ::GameModeType GameModeType() const { return _gameModeType; }
  // When the state began, in milliseconds of the battle server.
  std::int64_t StartTime() const { return _startTime; }
  bool IsPlayState() const { return _gameState == GameStateType::Play; }
  bool IsPauseState() const { return _gameState == GameStateType::Pause; }
  bool IsAllAgainstAllMode() const { return GameModeTypeUtils::IsAllAgainstAllMode(_gameModeType); }

  // ---- what the battle tells it
  // The mode's table of the first state. Throws when the mode or the state is missing.
  virtual void InitializationData(const engine::Table& gameStateData);
  virtual void ProcessChangeGameState(GameStateType gameState, std::int64_t startTime);
  virtual void UpdateGameModeData(const engine::Table& /*data*/) {}
  // The battle has its score, which is made after InitializationData.
  virtual void OnScoreCreated() {}
  // The server has handed a weapon to a player.
  virtual void ProcessWeaponPickingEvent(const BattlePlayerRef& /*player*/, const BattleWeapon& /*weapon*/) {}
  // Each frame of Play.
  virtual void Update() {}
  virtual void Clean() {}

  // A player asks for something that only this mode has. A bot names its actor number.
  virtual void SendPlayerUpdateMode(const BattlePlayerRef& /*player*/, const std::optional<engine::Table>& /*data*/,
                                    std::uint8_t /*modeEvent*/, int /*actorID*/ = -1) {}

  // ---- the rules
  // The slot that a player holds after a spawn.
  virtual std::uint8_t GetDefaultWeaponIndex() const { return 0; }
  virtual bool CanChangeWeapon(const BattlePlayerRef& /*player*/,
                               const std::shared_ptr<BattleWeapon>& /*wpnToChange*/) const {
    return true;
  }
  virtual bool CanSendSpawnRequest() const { return true; }
  virtual bool CanUseKillstreaks() const { return true; }
  virtual bool CanUseGrenades(const BattleGrenade& /*grenade*/) const { return true; }
  virtual bool CanUseBoosters() const { return true; }

  bool IsEnemyForLocalPlayer(const CombatUnitRef& unit) const override;
  bool IsPlayerEnemyForLocalPlayer(const BattlePlayerRef& player) const override;

 protected:
  static constexpr std::uint8_t KNIFE_SLOT = 2;

  // Whole seconds until this time of the battle server, as timers show them: 1 at the time itself, then 0 and less.
  static int SecondsUntil(int serverTime);

  engine::Ref<BattleManager> _battleMngr;
  engine::Ref<BattleNetworkManager> _battleNetMngr;

 private:
  std::int64_t _startTime = 0;
  GameStateType _gameState = GameStateType::None;
  ::GameModeType _gameModeType = ::GameModeType::NONE;
};
