#include "progression/AchievementManager.h"

#include "data/json/BaseLists.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"

namespace {
std::int64_t ReadCode(const std::string& text) {
  const std::optional<std::int64_t> code = engine::Parse<std::int64_t>(text);
  if (!code) {
    throw engine::ParseError("The code of an achievement is no number");
  }
  return *code;
}
}  // namespace

Achievement::Achievement(const GameLogic::JSON::JSON_AchievementBase& json)
    : _id(json.id),
      _code(ReadCode(json.i)),
      _systemName(json.sname),
      _enabled(json.ena),
      _userLevel(json.ul),
      _maxValue(json.v),
      _rewardType(static_cast<RewardType>(json.rT)),
      _reward(json.r) {}

void AchievementManager::InitBaseList(const std::vector<GameLogic::JSON::JSON_AchievementBase>& json) {
  if (json.empty()) {
    throw engine::InvalidOperation("[AchievementManager] InitBaseList json is null or empty");
  }
  _achievements.clear();
  for (const GameLogic::JSON::JSON_AchievementBase& record : json) {
    if (_achievements.contains(record.id)) {
      throw engine::InvalidOperation(Format("[AchievementManager] Two achievements have the id {0}", record.id));
    }
    _achievements[record.id] = std::make_shared<Achievement>(record);
  }
}
