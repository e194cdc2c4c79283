#pragma once

#include <memory>
#include <vector>

#include "battle/core/score/ScorePlayer.h"
#include "data/config/GameModeType.h"

// A team's points and its players, the best first. Where all fight against all, one team holds them all.
class ScoreTeam {
 public:
  using Entry = std::shared_ptr<ScorePlayer>;

  ScoreTeam(BattleTeam team, GameModeType gameMode) : _team(team), _gameMode(gameMode) {}

  // Terror for Swat, and Swat for anything else.
  static BattleTeam GetOpositeTeamColor(int teamNum);

  BattleTeam Team() const { return _team; }
  GameModeType GameMode() const { return _gameMode; }
  int Point() const { return _point; }
  void SetPoint(int point) { _point = point; }

  // By their points; among equals, who was ahead stays ahead.
  const std::vector<Entry>& Players() const { return _players; }
  // Also those who have gone, in the order in which they came.
  const std::vector<Entry>& AllPlayers() const { return _allPlayers; }
  // None when the user never was in this team.
  const Entry& LocalPlayerScore() const { return _localPlayerScore; }
  // From 1, or -1.
  std::int16_t GetLocalPlayerPlaceInTeam() const;
  Entry GetPlayer(int userID) const;
  bool Exists(int userID) const { return GetPlayer(userID) != nullptr; }
  // None in an empty team.
  Entry GetBestPlayer() const { return _players.empty() ? nullptr : _players.front(); }
  std::vector<Entry> GetBestPlayers(int count) const;

  // A user who is there already keeps his line, and gets these tallies.
  void AddPlayer(const Entry& entry);
  bool RemovePlayer(int userID);
  void SortPlayersList();
  // Only those with a result stay.
  void ApplyServerBattleResultsData(const std::vector<PlayerBattleResultsData>& results);
  void ResetPlayersScores();

 private:
  BattleTeam _team;
  GameModeType _gameMode;
  int _point = 0;
  std::vector<Entry> _players;
  std::vector<Entry> _allPlayers;
  Entry _localPlayerScore;
};
