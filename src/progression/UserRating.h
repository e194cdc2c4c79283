#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/realtime/Values.h"

class League;
namespace GameLogic::JSON {
struct JSON_UserRating;
}

// A player in the table of a league.
class UserRating {
 public:
  // The local player's own name, level, trophies and clan are better known here than to the server's table.
  explicit UserRating(const GameLogic::JSON::JSON_UserRating& json);
  virtual ~UserRating() = default;

  // From 1; 0 without a league.
  int Place() const { return _place; }
  void SetPlace(int place) { _place = place; }
  std::string PlaceStr() const { return std::to_string(_place); }

  int UserID() const { return _userID; }
  const std::string& Name() const { return _name; }
  const std::string& FilteredName() const { return _name; }
  // "[TAG] Name"; the name alone without a clan.
  std::string FilteredUserNameWithClanTag() const;
  int Level() const { return _level; }
  int Trophies() const { return _trophies; }
  // Kills to deaths.
  float KD() const { return _kd; }
  // 0 without one.
  int ClanID() const { return _clanID; }
  const std::string& ClanTag() const { return _clanTag; }

 protected:
  // What may have changed between two looks at the table.
  void TakeLocalUser();

  int _level;
  int _trophies;
  float _kd;

 private:
  int _place = 0;
  int _userID;
  std::string _name;
  int _clanID;
  std::string _clanTag;
};

// The local player, who also goes on between two answers of the server.
class CurrentUserLeagueRating : public UserRating {
 public:
  using UserRating::UserRating;

  // None below all leagues.
  std::shared_ptr<::League> League() const { return _league.lock(); }
  void SetLeague(const std::shared_ptr<::League>& league) { _league = league; }

  // ---- counted by the game-logic server since the last answer
  std::uint32_t Exp() const { return _exp; }
  int Kill() const { return _kills; }
  int PlayedTime() const { return _playedTime; }
  void AddFromDictionary(const engine::Parameters& counts);

  using UserRating::TakeLocalUser;
  // The place among all players of the league, most of whom no table lists.
  int CalculatePlace() const;

  // How many places the player climbed since the last visit on this device; none in another league than then.
  const std::optional<int>& Delta() const { return _delta; }
  void CalculateRatingDelta();
  // For the next visit.
  void Save() const;

 private:
  std::weak_ptr<::League> _league;
  std::uint32_t _exp = 0;
  int _kills = 0;
  int _deaths = 0;
  int _playedTime = 0;
  std::optional<int> _delta;
};
