#pragma once

#include <vector>

#include "data/catalogue/JexItem.h"
#include "data/catalogue/WeaponType.h"
#include "engine/realtime/Values.h"

// One modifier of a weapon, a part or a grenade.
struct BattleAdditionalValue {
  // A value of another type throws.
  static BattleAdditionalValue FromHashtable(const engine::Table& data);

  AdditionalValues::EstimateType EstimateType = AdditionalValues::EstimateType::Point;
  AdditionalValues::ValueType ValueType = AdditionalValues::ValueType::None;
  ::WeaponType WeaponType = ::WeaponType::NONE;
  int WeaponId = 0;
  ::ImpactType ImpactType = ::ImpactType::None;
  float Value = 0;
};

// The modifiers of one item, in the server's order.
class BattleAdditionalValues {
 public:
  // Empty for none.
  static BattleAdditionalValues FromHashtable(const std::vector<engine::Table>* data);

  const std::vector<BattleAdditionalValue>& Values() const { return _values; }
  void Add(const BattleAdditionalValue& value) { _values.push_back(value); }
  void Add(BattleAdditionalValues other);
  void Clean() { _values.clear(); }

 private:
  std::vector<BattleAdditionalValue> _values;
};
