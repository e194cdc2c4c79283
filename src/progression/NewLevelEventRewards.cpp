/*
 * Turns the list of level rewards into a map by level and looks levels up in it. What Get returns
 * points into that map, so it must not be kept across another Init, which clears it.
 */
#include "progression/NewLevelEventRewards.h"

#include "data/json/BaseLists.h"
#include "engine/text/Format.h"

namespace GameEvents {

void NewLevelEventRewards::Init(const std::vector<GameLogic::JSON::JSON_NewLvlReward>& json) {
  _rewards.clear();
  for (const GameLogic::JSON::JSON_NewLvlReward& level : json) {
    // The entry is reset before it is filled, so of two records for one level the later one
    // counts, and their items aren't added up. A level that is listed without rewardsData still
    // gets an entry, with no items.
    RewardData& data = _rewards[level.l];
    data = {level.l, {}};
    if (level.rewardsData) {
      for (const auto& item : level.rewardsData->items) {
        data.Rewards.push_back({static_cast<RewardItemType>(item.it), item.id, item.v});
      }
    }
  }
}

const NewLevelEventRewards::RewardData* NewLevelEventRewards::Get(int level) const {
  const auto found = _rewards.find(level);
  return found == _rewards.end() ? nullptr : &found->second;
}

std::string NewLevelEventRewards::RewardItem::ToText() const {
  return Format("[RewardItem] RewardType={0}, Value={1}, RealItemID={2}", RewardType, Value, RealItemID);
}

std::string NewLevelEventRewards::RewardData::ToText() const {
  std::string text = Format("[RewardData] Level={0},\n", Level);
  for (const RewardItem& item : Rewards) {
    text += item.ToText() + "\n";
  }
  return text;
}

}  // namespace GameEvents
