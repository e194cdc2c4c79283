#pragma once

#include <cstdint>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "data/config/GameModeType.h"
#include "network/realtime/battle/ShotTarget.h"

namespace GameLogic::JSON {
struct JSON_QuestBase;
}

namespace Quests {

NAMED_ENUM_OF(QuestType, std::uint8_t, None = 0, Kill = 1, GameMode = 2, Buy = 3, Use = 5, GameAction = 6)
NAMED_ENUM(QuestRewardType, NONE = 0, VCUR = 1, RCUR = 2, CHEST_TYPE = 3, PCUR = 4)
// Bits. A straight quest asks for wins or defeats in a row.
NAMED_ENUM_OF(QuestExecutionRulesMask, std::uint8_t, None = 0, WithinOneRound = 1, Straight = 2)
NAMED_ENUM_OF(QuestGameType, std::uint8_t, None = 0, Win = 1, Lose = 2)
NAMED_ENUM_OF(QuestGameActionType, std::uint8_t, None = 0, PickDroppedWeapon = 1, AchieveBattleMedalReward = 2,
              CatchFlag = 3, ControllPoint = 4)
NAMED_ENUM_OF(QuestUseBuyActionAdditionalType, std::uint8_t, None = 0, IsUpgrade = 1)

// Something that a player did, or that a quest asks for. Each type has its own members; in a quest, 0 stands for any.
struct QuestAction {
  Quests::QuestType QuestType = Quests::QuestType::None;
  int GameModeMask = 0;  // bits of GameModeType; purchases have none

  // ---- Kill
  ::WeaponType WeaponType = ::WeaponType::NONE;
  std::int16_t WeaponID = 0;  // or that of the grenade
  std::int16_t MapID = 0;
  PlayerHitZone EnemyBodyPart = PlayerHitZone::BASE;

  // ---- GameMode: the end of a battle
  QuestGameType GameType = QuestGameType::None;
  std::int16_t MaxPlaceInTeam = 0;  // from 1; a quest accepts better ones too

  // ---- Buy and Use
  JexItemType ItemType = JexItemType::NONE;
  std::int16_t ItemID = 0;
  QuestUseBuyActionAdditionalType UseBuyActionAdditional = QuestUseBuyActionAdditionalType::None;

  // ---- GameAction
  QuestGameActionType GameActionType = QuestGameActionType::None;
  std::int16_t GameActionAdditionalValue = 0;  // the RewardType of a medal
};

// What the server may give a player to do.
class Quest {
 public:
  // Throws ParseError for a code that is no number or has no type.
  explicit Quest(const GameLogic::JSON::JSON_QuestBase& json);

  std::int16_t ID() const { return _id; }
  // The digits say what counts.
  std::int64_t CodeID() const { return _codeID; }
  const QuestAction& Action() const { return _action; }
  bool HasRule(QuestExecutionRulesMask rule) const { return (_executionRulesMask & static_cast<int>(rule)) != 0; }
  // How often it must be done.
  std::int16_t TargetValue() const { return _targetValue; }
  QuestRewardType RewardType() const { return _rewardType; }
  // An amount or a chest type.
  int RewardValue() const { return _rewardValue; }
  // Terms.
  std::string Title() const;
  std::string Description() const;

  // Whether it counts.
  bool Accepts(const QuestAction& done) const;
  std::string ToText() const;

 protected:
  void SetReward(QuestRewardType type, int value) {
    _rewardType = type;
    _rewardValue = value;
  }

 private:
  std::int16_t _id;
  std::int64_t _codeID;
  QuestAction _action;
  int _executionRulesMask = 0;
  std::int16_t _targetValue;
  QuestRewardType _rewardType;
  int _rewardValue;
};

}  // namespace Quests
