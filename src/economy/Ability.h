#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/catalogue/Icon.h"
#include "data/catalogue/JexItem.h"
#include "data/catalogue/ShopCost.h"

namespace GameLogic::JSON {
struct JSON_AbilityBase;
}

namespace GameLogic::Ability {

NAMED_ENUM_OF(ValueType, std::uint8_t, None = 0, CharacterDefense = 1, CharacterHealth = 2, CharacterSpeed = 3,
              CharacterDescentDamage = 4, WeaponRapidity = 5, WeaponCrit = 6, WeaponAmmo = 7, WeaponMinimalDamage = 8,
              WeaponMaximalDamage = 9, WeaponAccuracy = 10, WeaponHeadCrit = 11, WeaponAngle = 12, WeaponReload = 13,
              CharacterKamikaze = 14, CharacterMedication = 15, ZombieDamage = 16, ZombieHealth = 17,
              ZombieDescentDamage = 18, ZMDamage = 19, ZMDescentDamage = 20)

struct AbilityValue {
  AdditionalValues::EstimateType EstimateType = AdditionalValues::EstimateType::None;
  Ability::ValueType ValueType = Ability::ValueType::None;
  int Value = 0;
};

// What a level of an ability adds.
struct AbilityValues {
  std::vector<AbilityValue> ValuesList;

  // The server's JSON text. What was read before an error counts.
  explicit AbilityValues(std::string_view json);
  // None for an unknown key.
  static ValueType GetByName(std::string_view key);
};

// One level of a permanent advantage that players buy level by level.
class Ability {
 public:
  explicit Ability(const JSON::JSON_AbilityBase& json);

  std::uint32_t AbilityID() const { return _id; }
  std::int16_t Level() const { return _level; }
  const AbilityValues& Values() const { return _values; }
  int Order() const { return _order; }
  // Of the player.
  int NeedLvl() const { return _needLvl; }
  bool Enabled() const { return _enabled; }
  const std::optional<ShopCost>& Cost() const { return _cost; }
  // Terms.
  std::string Name() const;
  std::string Description() const;
  engine::Ref<engine::Texture> Ico() const { return _ico.Get(); }
  void UnloadIcon() { _ico.Unload(); }

  bool IsBuyed() const { return _isBuyed; }
  void SetBuyed() { _isBuyed = true; }
  // None for the last one.
  std::shared_ptr<Ability> NextLevel() const { return _nextLevel.lock(); }
  void SetNextLevel(const std::shared_ptr<Ability>& next) { _nextLevel = next; }

 private:
  std::uint32_t _id;
  std::int16_t _level;
  AbilityValues _values;
  int _order;
  int _needLvl;
  bool _enabled;
  std::optional<ShopCost> _cost;
  Icon _ico;
  bool _isBuyed = false;
  std::weak_ptr<Ability> _nextLevel;
};

}  // namespace GameLogic::Ability
