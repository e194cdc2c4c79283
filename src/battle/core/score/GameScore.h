#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/core/score/FragKill.h"
#include "battle/core/score/PersonalScoreManager.h"
#include "battle/core/score/ScoreTeam.h"
#include "engine/core/Event.h"
#include "network/realtime/battle/ScoreRecords.h"

// Where the local user stood when the battle began.
struct PlayerBattleStartData {
  int Level = 0;
  int CurrentExp = 0;
  int MinExp = 0;
  int MaxExp = 0;

  std::string ToText() const;
};

// The score of a battle: its teams and players, the kill feed, and the final results. Players are known by their user
// ids; what is told about an unknown one changes nothing. The result screens still read it when its battle is gone.
class GameScore : public engine::EventTarget {
 public:
  using Entry = std::shared_ptr<ScorePlayer>;
  using Frag = std::shared_ptr<FragKill>;

  static constexpr int MAX_KILLTABLE_ITEMS_COUNT = 4;

  // These three name the user id first.
  engine::Event<int, const Entry&> OnAddPlayerEvent;
  // True when he only changes his team; no OnAddPlayerEvent follows.
  engine::Event<int, const Entry&, bool> OnRemovePlayerEvent;
  engine::Event<int, const Entry&> OnPlayerLeftTheBattleEvent;
  // After his team was ranked anew.
  engine::Event<const Entry&> OnPlayerGameScoreUpdatedEvent;
  engine::Event<const Entry&> OnPlayerDeathStateUpdatedEvent;
  engine::Event<BattleTeam, int> OnUpdateTeamScoreEvent;
  engine::Event<> OnPlayersScoresHasBeenResetedEvent;
  engine::Event<> OnTeamsScoresHasBeenResetedEvent;

  // Also for everybody whom the bomb kills.
  engine::Event<const Frag&> OnLocalPlayerDeathFragAddedEvent;
  engine::Event<const Frag&> OnLocalPlayerKillFragAddedEvent;
  // A kill with an assistant comes as two: the plain one, then the Assist.
  engine::Event<const std::vector<Frag>&> OnAddFragEvent;
  engine::Event<const Frag&> OnDeleteFragEvent;

  // Throws InvalidOperation for a mode that has no score.
  GameScore(GameModeType gameMode, int localUserID, BattleTeam localPlayerTeam);

  // ---- teams. Where all fight against all, any team means the one; else it must be Swat or Terror, or it throws.
  // Swat, then Terror; or the one.
  const std::vector<std::shared_ptr<ScoreTeam>>& Teams() const { return _teams; }
  bool HasTeam(BattleTeam team) const;
  ScoreTeam& GetTeam(BattleTeam team) const;
  int GetTeamPoints(BattleTeam team) const { return GetTeam(team).Point(); }
  void SetTeamPoints(BattleTeam team, int points);
  // Only in the bomb mode, and without an event.
  bool SwapTeamPoints();
  // None for a draw. Throws where there are no two teams.
  BattleTeam GetTeamModeWinnerTeam() const;
  // From 1; -1 when he isn't in this team.
  std::int16_t GetLocalPlayerPlaceInTeam(BattleTeam team) const;
  void ResetTeamsScores();

  // ---- players
  Entry GetPlayer(int userID) const;
  bool ContainsPlayer(int userID) const { return GetPlayer(userID) != nullptr; }
  // 0 for an unknown user.
  BattleTeam GetPlayerTeam(int userID) const;
  // None when that team has him already.
  Entry AddPlayer(const PlayerIdentity& player);
  // Adds him, or moves him to the team that he has now.
  void OnPlayerSpawned(const PlayerIdentity& player);
  Entry UpdatePlayerTeam(int userID, BattleTeam team);
  void OnPlayerKilled(int userID);
  void UpdatePlayerPing(int userID, std::int16_t ping);
  void UpdatePlayerGameScore(int userID, const ScoreTallies& tallies);
  void RemovePlayer(int userID, bool teamHasBeenChanged);
  void OnPlayerHasLeftTheBattle(int userID);
  void ResetPlayersScores();

  // ---- the kill feed
  void AddFrag(const Frag& frag);
  // The oldest first. Those whose time is over leave now.
  const std::vector<Frag>& Frags();
  void ClearFrags();
  const PersonalScoreManager& PersonalScores() const { return _personalScores; }

  // ---- the beginning and the end
  const PlayerBattleStartData& LocalPlayerStartData() const { return _localPlayerStartData; }
  void SetLocalPlayerStartData(const PlayerBattleStartData& data) { _localPlayerStartData = data; }
  // In place of what the same user had.
  void AddPlayerBattleResultsData(const PlayerBattleResultsData& data);
  bool HaveBattleResultsData(int userID) const;
  // None, and logged, when there are none.
  const PlayerBattleResultsData* GetBattleResultsData(int userID) const;
  // The teams keep those who have results, ranked by them. Without any results nothing changes.
  void ApplyServerBattleResultsData();

 private:
  bool HasOneTeam() const { return _teams.size() == 1; }
  // None when he is in no team.
  Entry TakeOut(int userID);
  void UpdateLastDeathFrag(const Frag& frag) const;
  void RemoveLowPriorityFrags(std::size_t count);

  GameModeType _gameMode;
  int _localUserID;
  std::vector<std::shared_ptr<ScoreTeam>> _teams;
  std::vector<PlayerBattleResultsData> _playersBattleResultsData;
  PlayerBattleStartData _localPlayerStartData;
  PersonalScoreManager _personalScores;
  std::vector<Frag> _frags;
};
