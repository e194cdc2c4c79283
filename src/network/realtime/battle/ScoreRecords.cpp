/*
 * Turns the score tables of a battle into records. The running tallies stay raw tables, while the
 * final results are decoded entry by entry, keyed by user or by team. A malformed or repeated
 * player entry stops the decoding with an exception, but a team without points is logged and left
 * out.
 */
#include "network/realtime/battle/ScoreRecords.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

using engine::Table;
using GameLogic::Reward::RewardType;
using Vexil::Network::Nexar::Battle::RecordReader;

// The user id comes from the caller, since it is the key of the outer table and isn't read from
// this one.
PlayerBattleResultsData::PlayerBattleResultsData(int userID, const Table& table) : UserID(userID) {
  using Key = TarskGameKeys;
  const RecordReader from(this, table);
  from.Required(Key::ScoreKill, Kill);
  from.Required(Key::ScoreDeath, Death);
  from.Required(Key::ScorePoint, Point);
  from.Required(Key::ScoreAssist, KillAssist);
  from.Required(Key::ScoreExp, Expirience);
  from.Required(Key::Trop, Trophies);
  from.Required(Key::ScoreDominations, Domination);
  if (const auto* codes = from.Find<engine::Bytes>(Key::ScoreReward)) {
    // Created before the loop, so that an empty byte array gives an empty list and a missing key
    // gives no list.
    Rewards.emplace();
    for (const std::uint8_t code : *codes) {
      Rewards->push_back(static_cast<RewardType>(code));
    }
  }
}

std::string PlayerBattleResultsData::ToText() const {
  // The leading line break puts the first reward on a line of its own, below "Rewards=".
  std::string rewards = "\n";
  // value_or makes a temporary vector, which the loop keeps alive until it ends. No list and an
  // empty list print alike.
  for (const RewardType reward : Rewards.value_or(std::vector<RewardType>())) {
    rewards += NameOf(reward) + "\n";
  }
  return Format(
      "[PlayerBattleResultsData]\nPoint={0},\nDeath={1},\nKill={2},\nKillAssist={3},\nExpirience={4},\n"
      "Trophies={5},\nDomination={6}\nRewards={7}",
      Point, Death, Kill, KillAssist, Expirience, Trophies, Domination, rewards);
}

namespace Vexil::Network::Nexar::Battle::DataContract {

ScoreDataDataContract::ScoreDataDataContract(const Table& table) {
  const RecordReader from(this, table);
  from.Optional(TarskParameterKeys::PlayerScores, PlayerScores);
  from.Optional(TarskParameterKeys::TeamScores, TeamScores);
}

std::string ScoreDataDataContract::ToText() const {
  return Format("[ScoreDataDataContract] PlayerScores={0}, TeamScores={1}", CountOf(PlayerScores), CountOf(TeamScores));
}

namespace {

// An entry of the table.
const Table& TableOf(const std::type_info& record, const engine::TableKey& key, const engine::Value& value) {
  // Tested before Get so that the error can name the record, the key and the type found.
  if (!value.Is<Table>()) {
    throw engine::BadCast(
        Format("[{0}] The entry {1} is {2}, not Table", NameOfRecord(record), key.ToText(), value.TypeName()));
  }
  return value.Get<Table>();
}

}  // namespace

PlayersScoresDataContract::PlayersScoresDataContract(const std::optional<Table>& table) {
  if (!table) {
    return;
  }
  for (const auto& [key, scores] : *table) {
    const int userID = key.Convert<int>();
    // Has to come before the assignment below, which would otherwise replace the first result
    // silently.
    if (Scores.contains(userID)) {
      throw engine::InvalidOperation(Format("[PlayersScoresDataContract] Two results of user {0}", userID));
    }
    // Filled in the order of the table, which the ordered map needs to keep the places.
    Scores[userID] = {userID, TableOf(typeid(*this), key, scores)};
  }
}

TeamScoresDataContract::TeamScoresDataContract(const std::optional<Table>& table) {
  if (!table) {
    return;
  }
  constexpr auto POINTS = TarskGameKeys::ScorePoint;
  for (const auto& [team, scores] : *table) {
    // Has no initial value, and is read only after Optional has reported that it filled it.
    int points;
    if (RecordReader(this, TableOf(typeid(*this), team, scores)).Optional(POINTS, points)) {
      // emplace keeps the first entry if two keys convert to the same team.
      Scores.emplace(team.Convert<std::uint8_t>(), points);
    } else {
      engine::Log::Error(Format("[TeamScoresDataContract.ctor] Can't find key {0}({1}) for team {2}", "ScorePoint",
                                static_cast<int>(POINTS), team.ToText()));
    }
  }
}

}  // namespace Vexil::Network::Nexar::Battle::DataContract
