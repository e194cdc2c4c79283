#pragma once

#include <memory>

#include "battle/core/BaseGameMode.h"
#include "battle/core/GameScore.h"
#include "battle/core/GameStateType.h"
#include "data/config/RewardType.h"
#include "engine/core/Event.h"

class BattleGrenade;
class FirstLookBattlePlayer;
class RoomSettingsResponse;

// The client's side of one battle.
class BattleManager : public engine::EventTarget {
 public:
  engine::Event<GameStateType> OnGameStateChangedEvent;
  // The server agreed that the player launches a grenade.
  engine::Event<const BattleGrenade&> OnLaunchGrenadeResponse;
  engine::Event<GameLogic::Reward::RewardType> OnLocalUserGotMedalReward;

  // Everybody is in his place. The score and the player are there from then on.
  bool IsInit() const { return _isInit; }
  const std::shared_ptr<RoomSettingsResponse>& RoomSettings() const { return _roomSettings; }
  const std::shared_ptr<BaseGameMode>& GameMode() const { return _gameMode; }
  const std::shared_ptr<::GameScore>& GameScore() const { return _gameScore; }
  const engine::Ref<FirstLookBattlePlayer>& LocalPlayer() const { return _localPlayer; }

 protected:
  BattleManager(std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode)
      : _roomSettings(std::move(roomSettings)), _gameMode(std::move(gameMode)) {}
  void OnBattleIsReadyToPlay(std::shared_ptr<::GameScore> gameScore, engine::Ref<FirstLookBattlePlayer> localPlayer) {
    _gameScore = std::move(gameScore);
    _localPlayer = localPlayer;
    _isInit = true;
  }

 private:
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  std::shared_ptr<BaseGameMode> _gameMode;
  std::shared_ptr<::GameScore> _gameScore;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  bool _isInit = false;
};
