#include "progression/AchievementManager.h"

#include "data/json/BaseLists.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "network/realtime/GMCodes.h"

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

void AchievementManager::Update(const engine::Table& progress) {
  using Vexil::Network::Nexar::GM::TarskAchievementKey;
  for (const auto& [id, value] : progress) {
    const auto found = _achievements.find(id.Get<int>());
    if (found != _achievements.end()) {
      const engine::Table& entry = value.Get<engine::Table>();
      int count = 0;
      bool isCompleted = false;
      entry.Read(TarskAchievementKey::Value, count);
      entry.Read(TarskAchievementKey::Complete, isCompleted);
      found->second->SetProgress(count, isCompleted);
    }
  }
}
