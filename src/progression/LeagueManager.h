#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/math/Colour.h"
#include "engine/realtime/Values.h"
#include "foundation/Singleton.h"
#include "progression/League.h"

class AjaxRequest;
class CurrentUserLeagueRating;
namespace GameLogic::JSON {
struct JSON_LeaguesSpan;
}

// The leagues with their tables, and the local player's place in them.
class LeagueManager : public Singleton<LeagueManager>, public engine::EventTarget {
 public:
  // RefreshLeaguesUsersInfo is done.
  engine::Event<> OnLoad;

  using Singleton::Init;
  void Init(const GameLogic::JSON::JSON_LeaguesSpan& spans);
  void Clean();

  // The tables are loaded once; from then on only the player moves in them. Who isn't rated yet asks each time.
  void RefreshLeaguesUsersInfo();
  // None before the tables are there, and for who isn't rated yet.
  const std::shared_ptr<CurrentUserLeagueRating>& CurrentUser() const { return _currentUser; }
  // What the game-logic server counted for the tables in a battle.
  void AddLocalData(const engine::Parameters& uStatRating);

  int GetLeagueCount() const { return static_cast<int>(_leagues.size()); }
  // None for 0, and with an error line when there is no such league.
  std::shared_ptr<League> GetLeagueByItsIndex(int leagueIndex) const;
  // The league that so many trophies reach, or none.
  std::shared_ptr<League> CalculateLeague(int trophies) const;
  // White for none.
  static engine::Colour GetLeagueColor(const std::shared_ptr<League>& league);

 private:
  // From this place on the server's tables end.
  static constexpr int MAX_USERS_COUNT_IN_LEAGUE = 100;

  void OnUsersInfoRefreshed(const std::string& result, AjaxRequest& request);
  void OnUsersInfoMissed(const std::string& reason, AjaxRequest& request);
  void ProcessLocalUserData();
  void UpdateLocalUserInfoInLeague();

  std::vector<std::shared_ptr<League>> _leagues;  // the lowest first
  std::shared_ptr<CurrentUserLeagueRating> _currentUser;
};
