#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/reflect/Enum.h"

namespace GameLogic::JSON {
struct JSON_NewLvlReward;
}

namespace GameEvents {

// What the player gets for each level.
class NewLevelEventRewards {
 public:
  NAMED_ENUM_IN_CLASS(RewardItemType, VCUR = 1, RCUR = 2, PCUR = 3, BOOSTER = 4, GRENADE = 5, CHEST = 6, HEALTH = 7)
  struct RewardItem {
    RewardItemType RewardType;
    int RealItemID;  // in the catalogue, or a type of chest
    int Value;       // how many
    std::string ToText() const;
  };
  struct RewardData {
    int Level;
    std::vector<RewardItem> Rewards;
    std::string ToText() const;
  };

  // Replaces all.
  void Init(const std::vector<GameLogic::JSON::JSON_NewLvlReward>& json);
  // None for a level without rewards.
  const RewardData* Get(int level) const;

 private:
  std::map<int, RewardData> _rewards;
};

}  // namespace GameEvents
