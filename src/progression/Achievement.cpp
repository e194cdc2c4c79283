/*
 * Builds an achievement from the server's record and reads the medal out of its code; progress is
 * set later from outside.
 */
#include "progression/Achievement.h"

#include "data/json/BaseLists.h"
#include "engine/core/Error.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"

namespace {
// The type stands above ten digits, so a code such as 50012340002 doesn't fit into 32 bits.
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
      _ico("Gui/Icons/Achievement/" + json.sname),
      _enabled(json.ena),
      _userLevel(json.ul),
      _maxValue(json.v),
      _rewardType(static_cast<RewardType>(json.rT)),
      _reward(json.r) {}

GameLogic::Reward::RewardType Achievement::RewardMedalType() const {
  // The medal is in the fifth to eighth digits from the right. 50012340002 has type 5, Medal;
  // divided by 10'000 it is 5001234, whose last four digits give 1234. Other types give 0.
  return static_cast<GameLogic::Reward::RewardType>(Type() == AchievementType::Medal ? _code / 10'000 % 10'000 : 0);
}

std::string Achievement::ToText() const {
  return Format(
      "[Achievement] ID={0}, CodeID={1}, Type={2}, Enabled={3}\nUserLvl={4}, RType={5}, Reward={6}\nValue={7} of {8}, "
      "IsCompleted={9}, HasTakenReward={10}",
      _id, _code, Type(), _enabled, _userLevel, _rewardType, _reward, _value, _maxValue, _isCompleted, _hasTakenReward);
}
