/*
 * Holds three lists in a singleton: bought pack ids, achievements and ability levels. One Init
 * takes them from JSON and passes them to the other, which stores them, and later steps read them
 * by reference. Until then the lists are empty.
 */
#pragma once

#include <vector>

#include "data/json/BaseLists.h"
#include "foundation/Singleton.h"

// Carries what one step of the first loading read to the later steps that need it.
class BaseData : public Singleton<BaseData> {
  using Achievements = std::vector<GameLogic::JSON::JSON_BaseDataAchievement>;
  using AbilityLevels = std::vector<GameLogic::JSON::JSON_BaseDataAbility>;

 public:
  using Singleton::Init;
  // Overloads declared here would hide the base's Init, hence the using line above.
  void Init(const GameLogic::JSON::JSON_BaseData& json);
  // Replaces the three lists as a whole and merges nothing.
  void Init(std::vector<int> boughtBankPacksIDs, Achievements userAchievements, AbilityLevels abilities) {
    _boughtBankPacksIDs = std::move(boughtBankPacksIDs);
    _userAchievements = std::move(userAchievements);
    _abilities = std::move(abilities);
  }

  const std::vector<int>& BoughtBankPacksIDs() const { return _boughtBankPacksIDs; }
  const Achievements& UserAchievements() const { return _userAchievements; }
  const AbilityLevels& Abilities() const { return _abilities; }

 private:
  std::vector<int> _boughtBankPacksIDs;
  Achievements _userAchievements;
  AbilityLevels _abilities;
};
