/*
 * Keeps a team's players ranked by points: adding, removing, resetting and applying the final
 * results each end in SortPlayersList. The entries are shared, so points changed through another
 * holder show here at once, but order and places follow at the next sort.
 */
#include "battle/core/score/ScoreTeam.h"

#include <algorithm>

#include "foundation/Lookup.h"
#include "network/realtime/battle/ScoreRecords.h"
#include "profile/LocalUser.h"

namespace {

ScoreTeam::Entry Find(const std::vector<ScoreTeam::Entry>& entries, int userID) {
  return FindBy(entries, userID, &ScorePlayer::UserID);
}

}  // namespace

BattleTeam ScoreTeam::GetOpositeTeamColor(int teamNum) {
  return static_cast<BattleTeam>(teamNum) == BattleTeam::Swat ? BattleTeam::Terror : BattleTeam::Swat;
}

std::int16_t ScoreTeam::GetLocalPlayerPlaceInTeam() const {
  return static_cast<std::int16_t>(_localPlayerScore != nullptr ? _localPlayerScore->Position() : -1);
}

ScoreTeam::Entry ScoreTeam::GetPlayer(int userID) const {
  return Find(_players, userID);
}

std::vector<ScoreTeam::Entry> ScoreTeam::GetBestPlayers(int count) const {
  // A count outside the range is cut to it: with 6 players, 10 gives all 6 and -1 gives none.
  return {_players.begin(), _players.begin() + std::clamp(count, 0, static_cast<int>(_players.size()))};
}

void ScoreTeam::AddPlayer(const Entry& entry) {
  // RemovePlayer leaves this list alone, so a user who comes back is found here and isn't listed
  // twice.
  if (Find(_allPlayers, entry->UserID()) == nullptr) {
    _allPlayers.push_back(entry);
  }
  Entry kept = GetPlayer(entry->UserID());
  if (kept != nullptr) {
    kept->UpdateStats(entry->Tallies());
  } else {
    kept = _players.emplace_back(entry);
  }
  if (kept->UserID() == LocalUser::UserID()) {
    _localPlayerScore = kept;
  }
  SortPlayersList();
}

bool ScoreTeam::RemovePlayer(int userID) {
  const bool wasThere = std::erase_if(_players, [userID](const Entry& entry) { return entry->UserID() == userID; }) > 0;
  SortPlayersList();
  return wasThere;
}

void ScoreTeam::SortPlayersList() {
  // Points of 30, 50, 30 become 50, 30, 30 with places 1, 2, 3; equals don't share a place.
  std::ranges::stable_sort(_players, std::greater(), &ScorePlayer::Points);
  int position = 0;
  for (const Entry& entry : _players) {
    entry->SetPosition(++position);
  }
}

void ScoreTeam::ApplyServerBattleResultsData(const std::vector<PlayerBattleResultsData>& results) {
  // Between equal points the server's order decides, by which it also pays.
  std::vector<Entry> finishers;
  for (const PlayerBattleResultsData& result : results) {
    // Results of users outside this team are passed over.
    if (const Entry entry = GetPlayer(result.UserID)) {
      entry->UpdateWithBattleResultsServerData(result);
      finishers.push_back(entry);
    }
  }
  _players = std::move(finishers);
  SortPlayersList();
}

void ScoreTeam::ResetPlayersScores() {
  // Reset puts the position to 0, so the sort must follow to give places again.
  for (const Entry& entry : _players) {
    entry->Reset();
  }
  SortPlayersList();
}
