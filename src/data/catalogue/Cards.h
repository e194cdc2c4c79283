#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/catalogue/JexItem.h"
#include "foundation/Singleton.h"

class Achievement;
namespace GameLogic::JSON {
struct JSON_Card;
struct JSON_Flag;
struct JSON_Medal;
}  // namespace GameLogic::JSON

// What decorates a player's profile: a background picture, a flag, and medals.

class Card : public JexItem {
 public:
  explicit Card(const GameLogic::JSON::JSON_Card& json);
  JexItemType ItemType() const override { return JexItemType::CARD; }
  bool IsUsedByLocalUser() const override;
  void EquipToLocalUser() override;
  std::string ToText() const override;
};

class CardList : public Singleton<CardList> {
 public:
  void Init(const std::vector<GameLogic::JSON::JSON_Card>& json);
  const std::vector<std::shared_ptr<Card>>& Cards() const { return _cards; }
  const std::shared_ptr<Card>& DefaultCard() const { return _defaultCard; }
  // None when there is none.
  std::shared_ptr<Card> GetCard(int cardID) const;
  void UnloadResource();

 private:
  std::vector<std::shared_ptr<Card>> _cards;
  std::shared_ptr<Card> _defaultCard;
};

class Flag {
 public:
  explicit Flag(const GameLogic::JSON::JSON_Flag& json);
  int ID() const { return _id; }
  bool Enabled() const { return _enabled; }
  int Order() const { return _order; }
  // Of a language.
  const std::string& Code() const { return _code; }
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }
  void UnloadIcon() { _ico.Unload(); }
  std::string ToText() const;

 private:
  int _id;
  bool _enabled;
  int _order;
  std::string _code;
  Icon _ico;
};

class FlagList : public Singleton<FlagList> {
 public:
  void Init(const std::vector<GameLogic::JSON::JSON_Flag>& json);
  const std::vector<std::shared_ptr<Flag>>& AllFlags() const { return _flags; }
  // The first flag of each language that the game speaks.
  const std::vector<std::shared_ptr<Flag>>& LanguageFlags();
  void UnloadResource();

 private:
  std::vector<std::shared_ptr<Flag>> _flags;
  std::vector<std::shared_ptr<Flag>> _languageFlags;
};

class Medal : public JexItem {
 public:
  explicit Medal(const GameLogic::JSON::JSON_Medal& json);
  JexItemType ItemType() const override { return JexItemType::MEDAL; }
  // The one that is rewarded with this medal.
  const std::shared_ptr<Achievement>& ConnectedAchievement() const { return _achievement; }
  // False, and no change, when the achievement is rewarded otherwise.
  bool TryUpdateConnectedAchievementReference(const std::shared_ptr<Achievement>& achievement);
  bool IsUsedByLocalUser() const override;
  std::string ToText() const override;

 private:
  std::shared_ptr<Achievement> _achievement;
};

// Each place of the profile shows a default medal while the player has chosen none.
class MedalsList : public Singleton<MedalsList> {
 public:
  static constexpr int DEFAULT_FIRST_SLOT_MEDAL_ID = -1;
  static constexpr int DEFAULT_SECOND_SLOT_MEDAL_ID = 0;

  // After the achievements.
  void Init(const std::vector<GameLogic::JSON::JSON_Medal>& json);
  const std::vector<std::shared_ptr<Medal>>& Medals() const { return _medals; }
  // For the id of a default medal, that of the slot.
  std::shared_ptr<Medal> GetMedal(int medalID, MedalSlotNumber slot) const;
  std::shared_ptr<Medal> GetDefaultMedal(MedalSlotNumber slot) const;
  static bool IsDefault(int medalID);
  static bool IsDefault(const std::shared_ptr<Medal>& medal) { return DefaultSlotOf(medal) != MedalSlotNumber::None; }
  // None for a medal that isn't the default of any.
  static MedalSlotNumber DefaultSlotOf(const std::shared_ptr<Medal>& medal);
  void UnloadResource();

 private:
  std::vector<std::shared_ptr<Medal>> _medals;
};
