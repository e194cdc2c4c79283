/*
 * Keeps the outcome of a battle in static storage, so that it can still be read after the battle's
 * own objects are gone. The leave reason and the results are set by separate calls, and neither
 * touches the other. Readers of the mode or the scores should ask HasValidData first, as both are
 * null until UpdateData supplies them.
 */
#pragma once

#include <memory>
#include <vector>

#include "battle/core/BattleFwd.h"
#include "data/config/RewardType.h"
#include "network/realtime/battle/BattleTeam.h"

NAMED_ENUM(BattleLeaveReasonType, None, EndOfBattle, LeaveByUser, Error, LeaveRoomWithoutDisconnecting,
           RoomSearchingOrCreatingTimeout, WaitingForAnotherPlayersStucking)

// Why the last battle was left, and what the menu shows of the last one that was played to its end.
class LastFinishedBattleDataContainer {
 public:
  using BattleLeaveReasonType = ::BattleLeaveReasonType;
  using Rewards = std::vector<GameLogic::Reward::RewardType>;

  static BattleLeaveReasonType LastBattleLeaveReason() { return _leaveReason; }
  static void SetLastBattleLeaveReason(BattleLeaveReasonType reason) { _leaveReason = reason; }

  // Replaces the whole result in one go, so that the parts belong to the same battle. The previous
  // mode, scores and settings lose this holder and are freed if nobody else has them.
  static void UpdateData(std::shared_ptr<BaseGameMode> gameMode, std::shared_ptr<GameScore> gameScores,
                         Rewards allReceivedRewards, BattleTeam localPlayerTeam,
                         std::shared_ptr<RoomSettingsResponse> roomSettings) {
    _gameMode = std::move(gameMode);
    _gameScores = std::move(gameScores);
    _rewards = std::move(allReceivedRewards);
    _localPlayerTeam = localPlayerTeam;
    _roomSettings = std::move(roomSettings);
  }
  // Covers the mode and the scores only. The room settings may still be null when this is true,
  // and the rewards may be empty.
  static bool HasValidData() { return _gameMode != nullptr && _gameScores != nullptr; }

  // Its battle is gone: the mode only tells what it has kept.
  static const std::shared_ptr<BaseGameMode>& GameMode() { return _gameMode; }
  // The reference is to the static slot itself, so the next UpdateData changes what it shows. Copy
  // the pointer to hold on to these scores.
  static const std::shared_ptr<GameScore>& GameScores() { return _gameScores; }
  static const Rewards& AllReceivedByLocalUserBattleRewards() { return _rewards; }
  static BattleTeam LocalPlayerTeam() { return _localPlayerTeam; }
  static const std::shared_ptr<RoomSettingsResponse>& RoomSettings() { return _roomSettings; }

 private:
  inline static BattleLeaveReasonType _leaveReason = BattleLeaveReasonType::None;
  inline static std::shared_ptr<BaseGameMode> _gameMode;
  inline static std::shared_ptr<GameScore> _gameScores;
  inline static Rewards _rewards;
  inline static BattleTeam _localPlayerTeam = BattleTeam::None;
  inline static std::shared_ptr<RoomSettingsResponse> _roomSettings;
};
