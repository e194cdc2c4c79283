#pragma once

#include <map>
#include <optional>
#include <vector>

#include "data/config/RewardType.h"
#include "engine/core/OrderedMap.h"
#include "engine/realtime/Values.h"

// The final results of one player.
struct PlayerBattleResultsData {
  PlayerBattleResultsData() = default;
  PlayerBattleResultsData(int userID, const engine::Table& table);

  int UserID = 0;
  std::int16_t Kill = 0;
  std::int16_t Death = 0;
  float Point = 0;
  std::int16_t KillAssist = 0;
  float Expirience = 0;
  float Trophies = 0;
  int Domination = 0;
  std::optional<std::vector<GameLogic::Reward::RewardType>> Rewards;

  std::string ToText() const;
};

namespace Vexil::Network::Nexar::Battle::DataContract {

// The running tallies: a table for each actor number (int), and one for each team (byte).
struct ScoreDataDataContract {
  ScoreDataDataContract() = default;
  explicit ScoreDataDataContract(const engine::Table& table);

  std::optional<engine::Table> PlayerScores;
  std::optional<engine::Table> TeamScores;

  std::string ToText() const;
};

// The results at the end of a battle, by user id, in the order of the places. No table leaves it empty.
struct PlayersScoresDataContract {
  explicit PlayersScoresDataContract(const std::optional<engine::Table>& table);

  engine::OrderedMap<int, PlayerBattleResultsData> Scores;
};

// The points at the end of a battle, by team. No table leaves it empty.
struct TeamScoresDataContract {
  explicit TeamScoresDataContract(const std::optional<engine::Table>& table);

  std::map<std::uint8_t, int> Scores;
};

}  // namespace Vexil::Network::Nexar::Battle::DataContract
