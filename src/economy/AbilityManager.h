#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "economy/Ability.h"
#include "engine/core/Event.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_BaseDataAbility;
}

// The abilities on offer and those that the player has. The game itself fills it and asks it nothing: no screen shows
// or sells abilities, and the battle server works out what they add.
class AbilityManager : public Singleton<AbilityManager>, public engine::EventTarget {
 public:
  using AbilityRef = std::shared_ptr<GameLogic::Ability::Ability>;

  // With the entry of the list that is shown now.
  inline static engine::Event<const AbilityRef&> OnBuyAbility;

  // Throws InvalidOperation for an empty list.
  void InitBaseList(const std::vector<GameLogic::JSON::JSON_AbilityBase>& json);
  using Singleton::Init;
  // The player's levels.
  void Init(const std::vector<GameLogic::JSON::JSON_BaseDataAbility>& abilities);

  // The player's level of each ability, else its first one.
  const std::vector<AbilityRef>& ShowedList() const { return _showedList; }
  const std::vector<AbilityRef>& LocalUserAbilities() const { return _localUserAbilities; }
  // Not confirmed.
  void Buy(const AbilityRef& ability);
  // What the player's abilities make of a value.
  int GetNewValue(GameLogic::Ability::ValueType type, int value);
  void UnloadResource();

 private:
  void InitShowedList();

  std::vector<AbilityRef> _baseList;
  // Level by ability.
  std::map<std::uint32_t, std::int16_t> _ownedLevels;
  std::vector<AbilityRef> _showedList;
  std::vector<AbilityRef> _localUserAbilities;
  std::map<GameLogic::Ability::ValueType, std::vector<GameLogic::Ability::AbilityValue>> _valuesByType;
};
