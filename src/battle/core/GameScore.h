#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "battle/core/BattleTeam.h"
#include "battle/core/FragKill.h"
#include "data/config/GameModeType.h"
#include "engine/core/Event.h"

// A player's tallies in a battle.
class ScorePlayer {
 public:
  ScorePlayer(int userID, BattleTeam team) : _userID(userID), _team(team) {}

  int UserID() const { return _userID; }
  BattleTeam Team() const { return _team; }
  int Points() const { return _points; }
  void SetPoints(int points);
  // Before the last change.
  int PrevPointValue() const { return _prevPointValue; }

 private:
  int _userID;
  BattleTeam _team;
  int _points = 0;
  int _prevPointValue = 0;
};

// The score of a battle.
class GameScore {
 public:
  engine::Event<const std::vector<std::shared_ptr<FragKill>>&> OnAddFragEvent;
  engine::Event<const ScorePlayer&> OnPlayerGameScoreUpdatedEvent;

  explicit GameScore(GameModeType gameMode) : _gameMode(gameMode) {}

  // None for a user that the battle already has.
  std::shared_ptr<ScorePlayer> AddPlayer(int userID, BattleTeam team);
  // None when the battle doesn't have him.
  std::shared_ptr<ScorePlayer> GetPlayer(int userID) const;
  // Ignored for somebody whom the battle doesn't have.
  void UpdatePlayerGameScore(int userID, int points);
  void AddFrag(const std::shared_ptr<FragKill>& frag) { OnAddFragEvent({frag}); }

  // From 1; -1 when he isn't in this team. Who fights against all has all as his team.
  std::int16_t GetLocalPlayerPlaceInTeam(BattleTeam team) const;
  void SetTeamPoints(BattleTeam team, int points) { _teamPoints[team] = points; }
  // None for a draw.
  BattleTeam GetTeamModeWinnerTeam() const;

 private:
  GameModeType _gameMode;
  std::vector<std::shared_ptr<ScorePlayer>> _players;  // who was there first comes first
  std::map<BattleTeam, int> _teamPoints;
};
