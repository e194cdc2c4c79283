#include "progression/SeasonsManager.h"

#include <algorithm>

#include "data/json/BaseLists.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/TimeUtils.h"

namespace Seasons {

namespace {

engine::DateTime ParseDate(const std::string& text, int seasonID) {
  engine::DateTime date;
  if (TimeUtils::CustomTryParseDateTime(text, date)) {
    return date;
  }
  // The daily reward never ends, and its dates say nothing.
  if (seasonID != SeasonsManager::DAILY_REWARD_SEASON_ID) {
    engine::Log::Error(Format("ERROR! [Season] Can`t parse time! input={0}", text));
  }
  return {};
}

}  // namespace

SeasonData::SeasonData(const GameLogic::JSON::JSON_SeasonData& json)
    : _id(json.i),
      _groupID(json.gid),
      _startDate(ParseDate(json.sD, json.i)),
      _endDate(ParseDate(json.eD, json.i)),
      _isEnabled(json.ena) {
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
  if (json.il) {
    for (const GameLogic::JSON::JSON_SeasonItem& item : *json.il) {
      _rewardItems.push_back(
          {item.ind, item.indT, item.v, static_cast<RewardItem::RewardItemType>(item.vT), item.cV, item.vC});
    }
    std::ranges::stable_sort(_rewardItems, {}, &RewardItem::StepIndex);
  }
}

void SeasonsManager::Init(const std::vector<GameLogic::JSON::JSON_SeasonData>& json) {
  _seasons.clear();
  for (const GameLogic::JSON::JSON_SeasonData& season : json) {
    _seasons.push_back(std::make_shared<SeasonData>(season));
  }
}

std::shared_ptr<SeasonData> SeasonsManager::Get(int seasonID) const {
  const auto found = std::ranges::find(_seasons, seasonID, &SeasonData::ID);
  return found == _seasons.end() ? nullptr : *found;
}

}  // namespace Seasons
