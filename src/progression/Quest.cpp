/*
 * Decodes the number of a quest into the action that it asks for, and compares this with what a
 * player did. The constructor cuts the code into blocks of digits from the right; the type in
 * front of them decides what the middle blocks mean. Accepts then looks just at the members that
 * belong to this type, so both switches have to change together when a type is added. The progress
 * of a quest is counted apart from this, in ActiveQuest.
 */
#include "progression/Quest.h"

#include <algorithm>

#include "data/catalogue/Weapon.h"
#include "data/json/BaseLists.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/core/Error.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "progression/ActiveQuest.h"

namespace Quests {

namespace {

// Cuts blocks of digits off the end of a code.
class CodeReader {
 public:
  explicit CodeReader(std::int64_t code) : _rest(code) {}

  // Takes the last digits and shortens the rest by them: with 1234567, Take(2) gives 67 and leaves
  // 12345. The order of the calls therefore decides which block each one gets.
  template <class T>
  T Take(int digits) {
    std::int64_t size = 1;
    while (digits-- > 0) {
      size *= 10;
    }
    const std::int64_t block = _rest % size;
    _rest /= size;
    return static_cast<T>(block);
  }
  std::int64_t Rest() const { return _rest; }

 private:
  std::int64_t _rest;
};

std::int64_t ReadCode(const GameLogic::JSON::JSON_QuestBase& json) {
  // A 1 with 14 zeros, because the blocks behind the type have 14 digits together: 2 + 2 + 2 + 2 +
  // 4 + 2. It has to change with the blocks that the constructor takes.
  constexpr std::int64_t TYPE = 100'000'000'000'000;
  const std::optional<std::int64_t> code = engine::Parse<std::int64_t>(json.c);
  // QuestType is one byte, so a type above 255 would be cut to another value. A code of 14 digits
  // or fewer passes with type 0, which is None and accepts nothing.
  if (!code || *code < 0 || *code / TYPE > UINT8_MAX) {
    throw engine::ParseError(Format("The code of quest {0} says nothing", json.i));
  }
  return *code;
}

// Also a weapon that was upgraded from the one that is asked for.
bool IsWeaponOrItsUpgrade(int asked, int used) {
  if (asked == used) {
    return true;
  }
  ShopManager& shop = ShopManager::Instance();
  const std::shared_ptr<Weapon> weapon = ShopManager::Find(shop.Weapons(), used);
  if (weapon == nullptr) {
    return false;
  }
  const auto& chains = shop.UpgradesManager().WeaponUpgrades();
  // The chain is that of the used weapon; it is enough that one of its levels names the asked
  // weapon as its source.
  const auto chain = chains.find(weapon->UpgradeID());
  return chain != chains.end() &&
         std::ranges::any_of(chain->second, [asked](const auto& level) { return level->SourceShopItemID() == asked; });
}

}  // namespace

Quest::Quest(const GameLogic::JSON::JSON_QuestBase& json)
    : _id(json.i),
      _codeID(ReadCode(json)),
      _targetValue(json.v),
      _rewardType(static_cast<QuestRewardType>(json.rT)),
      _rewardValue(json.rV) {
  // For example, 102001503040100 is read from the right as rules 0, modes 1, fifth 4, fourth 3,
  // third 15 and second 2, which leaves type 1. That is a Kill with weapon type 2, weapon 15, map
  // 3 and body part 4.
  CodeReader code(_codeID);
  _executionRulesMask = code.Take<int>(2);
  _action.GameModeMask = code.Take<int>(2);
  const int fifth = code.Take<int>(2);
  const int fourth = code.Take<int>(2);
  const auto third = code.Take<std::int16_t>(4);
  const int second = code.Take<int>(2);
  _action.QuestType = static_cast<Quests::QuestType>(code.Rest());
  // Blocks that a type doesn't use are dropped, and the members of other types keep their
  // defaults.
  switch (_action.QuestType) {
    case QuestType::Kill:
      _action.WeaponType = static_cast<::WeaponType>(second);
      _action.WeaponID = third;
      _action.MapID = static_cast<std::int16_t>(fourth);
      _action.EnemyBodyPart = static_cast<PlayerHitZone>(fifth);
      break;
    case QuestType::GameMode:
      _action.GameType = static_cast<QuestGameType>(third);
      _action.MaxPlaceInTeam = static_cast<std::int16_t>(fourth);
      break;
    case QuestType::Buy:
    case QuestType::Use:
      _action.ItemType = static_cast<JexItemType>(second);
      _action.ItemID = third;
      _action.UseBuyActionAdditional = static_cast<QuestUseBuyActionAdditionalType>(fourth);
      break;
    case QuestType::GameAction:
      _action.GameActionType = static_cast<QuestGameActionType>(second);
      // Other game actions keep 0 here. Accepts compares this value exactly, and their events
      // carry 0 too.
      if (_action.GameActionType == QuestGameActionType::AchieveBattleMedalReward) {
        _action.GameActionAdditionalValue = static_cast<std::int16_t>(fourth);
      }
      break;
    case QuestType::None:
      break;
  }
}

std::string Quest::Title() const {
  return Format("DailyContract/DC{0}_title", _id);
}
std::string Quest::Description() const {
  return Format("DailyContract/DC{0}", _id);
}

bool Quest::Accepts(const QuestAction& done) const {
  // Just a 0 on the asked side stands for any: asked 0 takes a given 7, but asked 7 doesn't take a
  // given 0.
  const auto fits = [](auto asked, auto given) { return static_cast<int>(asked) == 0 || asked == given; };
  // One common bit is enough: a mask of 6 accepts a battle with 2 or 4, but not one with 1.
  const bool isMode = _action.GameModeMask == 0 || (_action.GameModeMask & done.GameModeMask) != 0;
  if (done.QuestType != _action.QuestType) {
    return false;
  }
  switch (_action.QuestType) {
    case QuestType::Kill:
      // The weapon has its own check, since an upgraded one has another ID. It comes last, so the
      // shop is searched just for kills that fit otherwise.
      return isMode && fits(_action.WeaponType, done.WeaponType) && fits(_action.MapID, done.MapID) &&
             fits(_action.EnemyBodyPart, done.EnemyBodyPart) &&
             (_action.WeaponID == 0 || IsWeaponOrItsUpgrade(_action.WeaponID, done.WeaponID));
    case QuestType::GameMode:
      // A lower place is better: a quest for place 3 takes 1, 2 and 3.
      return isMode && fits(_action.GameType, done.GameType) &&
             (_action.MaxPlaceInTeam == 0 || done.MaxPlaceInTeam <= _action.MaxPlaceInTeam);
    // The mode is left out, because a purchase has a mask of 0 and would fail against a quest that
    // names modes.
    case QuestType::Buy:
      return fits(_action.ItemType, done.ItemType) && fits(_action.ItemID, done.ItemID) &&
             fits(_action.UseBuyActionAdditional, done.UseBuyActionAdditional);
    case QuestType::Use:
      return isMode && fits(_action.ItemType, done.ItemType) && fits(_action.ItemID, done.ItemID);
    case QuestType::GameAction:
      // Both are compared exactly, so 0 doesn't stand for any here.
      return isMode && _action.GameActionType == done.GameActionType &&
             _action.GameActionAdditionalValue == done.GameActionAdditionalValue;
    case QuestType::None:
      return false;
  }
  return false;
}

std::string Quest::ToText() const {
  return Format(
             "[Quest] ID={0}, CodeID={1}, MaxValue={2},\nRewardType={3}, RewardValue={4},\nQuestType={5},\n"
             "WeaponType={6}, WeaponID={7}, MapID={8},\nExecutionRulesMask={9}, EnemyBodyPart={10},\n",
             _id, _codeID, _targetValue, _rewardType, _rewardValue, _action.QuestType, _action.WeaponType,
             _action.WeaponID, _action.MapID, static_cast<QuestExecutionRulesMask>(_executionRulesMask),
             _action.EnemyBodyPart) +
         Format(
             "GameMode={0}, GameType={1},\nItemType={2}, UseBuyActionAdditional={3},\nItemID={4}, MaxPlaceInTeam={5},\n"
             "GameActionType={6}, GameActionAdditionalValue={7}",
             _action.GameModeMask, _action.GameType, _action.ItemType, _action.UseBuyActionAdditional, _action.ItemID,
             _action.MaxPlaceInTeam, _action.GameActionType, _action.GameActionAdditionalValue);
}

void ActiveQuest::AddValue(int value) {
  // The sum is limited before the cast, which would otherwise wrap: 32760 + 10 stays at 32767, and
  // 3 - 5 stops at 0.
  _currentValue = static_cast<std::int16_t>(std::clamp<int>(_currentValue + value, 0, INT16_MAX));
}

}  // namespace Quests
