#pragma once

#include <cstdint>
#include <string>

#include "network/realtime/battle/BattleTeam.h"

struct PlayerBattleResultsData;

// Who a player is, as the score and the kill feed name him.
struct PlayerIdentity {
  std::uint8_t ActorID = 0;
  int UserID = 0;
  std::string Name;
  std::string ClanTag;
  BattleTeam Team = BattleTeam::None;
  int Level = 0;
  int CardID = 0;

  // "[tag] name", or the name alone.
  std::string ShownName() const { return ClanTag.empty() ? Name : "[" + ClanTag + "] " + Name; }
};

// What the battle server counts for a player.
struct ScoreTallies {
  int Kills = 0;
  int Deaths = 0;
  int Points = 0;
  int Dominations = 0;
  int Exp = 0;
  std::int16_t Assists = 0;
  int Trophies = 0;
};

// A player's line in the score of a battle.
class ScorePlayer {
 public:
  explicit ScorePlayer(PlayerIdentity who) : _who(std::move(who)) {}

  std::uint8_t ActorID() const { return _who.ActorID; }
  int UserID() const { return _who.UserID; }
  // With his clan's tag.
  std::string UserName() const { return _who.ShownName(); }
  int Level() const { return _who.Level; }
  int CardID() const { return _who.CardID; }
  BattleTeam Team() const { return _who.Team; }
  void SetTeam(BattleTeam team) { _who.Team = team; }

  const ScoreTallies& Tallies() const { return _tallies; }
  int Kills() const { return _tallies.Kills; }
  int Deaths() const { return _tallies.Deaths; }
  int Points() const { return _tallies.Points; }
  int Dominations() const { return _tallies.Dominations; }
  int Exp() const { return _tallies.Exp; }
  std::int16_t Assists() const { return _tallies.Assists; }
  int Trophies() const { return _tallies.Trophies; }
  // Kills for each death; no death counts as one.
  float KD() const;
  // The points before their last change.
  int PrevPointValue() const { return _prevPointValue; }
  void UpdateStats(const ScoreTallies& tallies);
  // False, and nothing changes, for the results of another user.
  bool UpdateWithBattleResultsServerData(const PlayerBattleResultsData& results);

  // His place in his team, from 1; -1 before he was ranked.
  int Position() const { return _position; }
  void SetPosition(int position) { _position = position; }
  // Also before his first spawn.
  bool IsDead() const { return _isDead; }
  void SetIsDead(bool isDead) { _isDead = isDead; }
  void ResetDeadState() { _isDead = false; }
  // The local player dominates him.
  bool Victim() const { return _victim; }
  void SetVictim(bool victim) { _victim = victim; }
  // He dominates the local player.
  bool Nemesis() const { return _nemesis; }
  void SetNemesis(bool nemesis) { _nemesis = nemesis; }
  // Milliseconds.
  int Ping() const { return _ping; }
  void SetPing(int ping) { _ping = ping; }

  // For a new round. His assists and trophies stay.
  void Reset();
  std::string ToText() const;

 private:
  PlayerIdentity _who;
  ScoreTallies _tallies;
  int _prevPointValue = 0;
  int _position = -1;
  int _ping = 0;
  bool _isDead = true;
  bool _victim = false;
  bool _nemesis = false;
};
