#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "data/config/GameModeType.h"
#include "data/config/RewardType.h"
#include "engine/realtime/Values.h"

namespace GameLogic::Reward {

// What one deed in a battle is worth.
struct RewardData {
  float Exp = 0;
  float Point = 0;
  float TeamPoint = 0;
  float Trophie = 0;
  float VCur = 0;
  float RCur = 0;
  float PVPCur = 0;
  float Killstreak = 0;
  float SCur = 0;

  // All zeros from an absent record. Throws BadCast for a value that is no float.
  static RewardData Read(const engine::Table* record);
  // Worth anything at all.
  bool Enable() const { return GetMaxValue() > 0; }
  float GetMaxValue() const;
  std::string ToText() const;
};

// The terms of a rewarded deed.
class RewardHelper {
 public:
  static std::string GetNameLocalizationTerm(RewardType type);
  static std::string GetDescLocalizationTerm(RewardType type);
};

}  // namespace GameLogic::Reward

namespace GameLogic::Config {

// What a battle server rewards, by game mode and by the player's league, and the sprites that show it.
class BattleRewardsConfig {
 public:
  using RewardData = Reward::RewardData;
  using RewardType = Reward::RewardType;

  // Reads the sprites from the assets.
  BattleRewardsConfig();
  // The server's tables. Throws BadCast for anything else.
  void Initialize(const engine::Table& data);

  // Chooses the rewards of a battle. Leagues without a table of their own have that of league 0.
  void SwitchLeague(GameModeType mode, int userLeague);
  // None, and logged, when the server doesn't reward it.
  const RewardData* GetReward(RewardType type) const;

  const std::string& AtlassName() const { return _atlas; }
  // Empty for none.
  std::string GetSpriteName(RewardType type) const;

 private:
  using Rewards = std::map<RewardType, RewardData>;

  std::string _atlas;
  std::map<RewardType, std::string> _sprites;
  std::map<GameModeType, std::map<int, Rewards>> _byLeague;
  std::optional<Rewards> _current;
};

}  // namespace GameLogic::Config
