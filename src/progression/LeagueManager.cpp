/*
 * Builds six leagues from ranges of trophies, fills their tables from one web answer and then
 * keeps the local player's row in step. An answer that names the player creates _currentUser, and
 * later refreshes work on that object without a request. The same object is also the row in its
 * league's table, so a new place shows there without copying. Init has to run before a refresh,
 * because the answer goes into leagues that exist already. OnLoad is raised after a failed request
 * too.
 */
#include "progression/LeagueManager.h"

#include <algorithm>
#include <array>

#include "data/json/BaseLists.h"
#include "data/json/JSONHelper.h"
#include "data/json/Progression.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "progression/UserRating.h"

using GameLogic::JSON::JSON_Leagues;

void LeagueManager::Init(const GameLogic::JSON::JSON_LeaguesSpan& spans) {
  _leagues.clear();
  // The index grows while the spans count down: v6 becomes league 1 and v1 becomes league 6. The
  // lists of the answer, l6 to l1, are assigned in the same reversed order.
  for (const std::vector<int>* range : {&spans.v6, &spans.v5, &spans.v4, &spans.v3, &spans.v2, &spans.v1}) {
    _leagues.push_back(std::make_shared<League>(GetLeagueCount() + 1, *range));
  }
}

void LeagueManager::Clean() {
  _leagues.clear();
  _currentUser.reset();
}

// ---- tables

void LeagueManager::RefreshLeaguesUsersInfo() {
  if (_currentUser != nullptr) {
    ProcessLocalUserData();
    return OnLoad();
  }
  const AjaxRequestPtr request = Ajax::GetRequest(WebUrls::TOP_RATING_LEAGUE_URL());
  request->OnComplete.Add(this, &LeagueManager::OnUsersInfoRefreshed);
  request->OnFail.Add(this, &LeagueManager::OnUsersInfoMissed);
  Ajax::Request(request);
}

void LeagueManager::OnUsersInfoRefreshed(const std::string& result, AjaxRequest&) {
  const auto answer = JSONHelper::ReadAnswer<JSON_Leagues>(result);
  // An answer with neither a result nor a user leaves the tables as they were, but those who wait
  // for OnLoad still hear it.
  if (!answer.result && !answer.u) {
    return OnLoad();
  }
  const auto set = [this](int leagueIndex, const auto& players, int totalUsersCount) {
    // The lookup gives null for a missing league, and the call below would go through it. When
    // Clean has run before the answer comes, the count is 0 and all six tables are skipped.
    if (leagueIndex > GetLeagueCount()) {
      ExceptionAnalytic::Instance().AddException(
          "[LeagueManager.SetLeagueUsersInfo(...)] Cant find league with index={0}", leagueIndex);
      return;
    }
    GetLeagueByItsIndex(leagueIndex)->SetUsersInfo(players, totalUsersCount);
  };
  set(1, answer.l6, answer.c6);
  set(2, answer.l5, answer.c5);
  set(3, answer.l4, answer.c4);
  set(4, answer.l3, answer.c3);
  set(5, answer.l2, answer.c2);
  set(6, answer.l1, answer.c1);
  if (answer.u) {
    // Comes after the tables are filled, because SetUsersInfo clears the rows and would throw out
    // the player's own object again.
    _currentUser = std::make_shared<CurrentUserLeagueRating>(*answer.u);
    ProcessLocalUserData();
  }
  OnLoad();
}

// Somebody still waits; the next visit asks again.
void LeagueManager::OnUsersInfoMissed(const std::string&, AjaxRequest&) {
  OnLoad();
}

// ---- the local player

void LeagueManager::AddLocalData(const engine::Parameters& uStatRating) {
  if (_currentUser != nullptr) {
    _currentUser->AddFromDictionary(uStatRating);
  }
}

void LeagueManager::ProcessLocalUserData() {
  _currentUser->TakeLocalUser();
  UpdateLocalUserInfoInLeague();
  const std::shared_ptr<League> league = _currentUser->League();
  // Sorting has just numbered the player among the listed rows, so below a full table of 100 he
  // would be 101. A calculated place replaces that number. The sort then gets false, since true
  // would number him by his row again.
  if (league != nullptr && _currentUser->Place() > MAX_USERS_COUNT_IN_LEAGUE) {
    _currentUser->SetPlace(_currentUser->CalculatePlace());
    league->Sort(false);
  }
  _currentUser->CalculateRatingDelta();
  _currentUser->Save();
}

void LeagueManager::UpdateLocalUserInfoInLeague() {
  // When no range holds his trophies, the player keeps the row and the league that he had.
  const std::shared_ptr<League> current = CalculateLeague(_currentUser->Trophies());
  if (current == nullptr) {
    return;
  }
  for (const std::shared_ptr<League>& league : _leagues) {
    // A table that loses the player is numbered anew to close the gap; the tables without him keep
    // their places.
    if (league != current && league->RemoveUser(_currentUser->UserID())) {
      league->Sort(true);
    }
  }
  // This also swaps a row that came from the server for the live object.
  current->SetUser(_currentUser);
  current->Sort(true);
  _currentUser->SetLeague(current);
}

// ---- leagues

std::shared_ptr<League> LeagueManager::GetLeagueByItsIndex(int leagueIndex) const {
  if (leagueIndex >= 1 && leagueIndex <= GetLeagueCount()) {
    return _leagues[static_cast<std::size_t>(leagueIndex - 1)];
  }
  if (leagueIndex != 0) {
    engine::Log::Error(Format("Can`t find league with index {0}", leagueIndex));
  }
  return nullptr;
}

std::shared_ptr<League> LeagueManager::CalculateLeague(int trophies) const {
  // From the top: where ranges overlap, the higher league counts.
  const auto found = std::find_if(_leagues.rbegin(), _leagues.rend(), [trophies](const auto& league) {
    // The lower end belongs to the league and the upper end doesn't: with ranges of 0 to 100 and
    // 100 to 200, 100 trophies reach the second.
    return trophies >= league->MinTrophies() && (trophies < league->MaxTrophies() || league->MaxTrophies() == 0);
  });
  return found == _leagues.rend() ? nullptr : *found;
}

engine::Colour LeagueManager::GetLeagueColor(const std::shared_ptr<League>& league) {
  static constexpr std::array COLOURS = {
      engine::Colour::FromBytes(0xFF, 0xFF, 0xFF), engine::Colour::FromBytes(0xD4, 0x8A, 0x57),
      engine::Colour::FromBytes(0xA6, 0xD6, 0xE8), engine::Colour::FromBytes(0xFF, 0xBE, 0x4C),
      engine::Colour::FromBytes(0x9E, 0xAE, 0xFF), engine::Colour::FromBytes(0xFF, 0x77, 0x1D)};
  if (league == nullptr) {
    return engine::Colour::White();
  }
  // The colours start with league 1 at position 0, so a league added beyond the sixth stays white
  // until it gets an entry here.
  if (league->Index() < 1 || league->Index() > static_cast<int>(COLOURS.size())) {
    engine::Log::Info(Format("Have no color for league with index {0}", league->Index()));
    return engine::Colour::White();
  }
  return COLOURS[static_cast<std::size_t>(league->Index() - 1)];
}
