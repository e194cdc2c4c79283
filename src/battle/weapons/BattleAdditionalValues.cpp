/*
 * Reads an item's modifiers from the server's tables into a list, keeping their order, since
 * whoever applies them may depend on it.
 */
#include "battle/weapons/BattleAdditionalValues.h"

#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

BattleAdditionalValue BattleAdditionalValue::FromHashtable(const engine::Table& data) {
  using Key = TarskAdditionalValueKeys;
  BattleAdditionalValue result;
  // The presence of the key alone means percent; its value isn't read. Without it the estimate
  // stays in points.
  if (data.Has(Key::EstimateType)) {
    result.EstimateType = AdditionalValues::EstimateType::Percent;
  }
  const Vexil::Network::Nexar::Battle::RecordReader from(&result, data);
  from.Optional(Key::ValueType, result.ValueType);
  from.Optional(Key::WeaponType, result.WeaponType);
  from.Optional(Key::WeaponID, result.WeaponId);
  from.Optional(Key::Value, result.Value);
  from.Optional<std::uint8_t>(Key::ImpactType, result.ImpactType);
  return result;
}

BattleAdditionalValues BattleAdditionalValues::FromHashtable(const std::vector<engine::Table>* data) {
  BattleAdditionalValues result;
  // A null pointer stands for an item without modifiers and gives an empty list.
  if (data != nullptr) {
    for (const engine::Table& value : *data) {
      result.Add(BattleAdditionalValue::FromHashtable(value));
    }
  }
  return result;
}

// The list is taken by value, so a list can be added to itself: the insertion reads from the copy.
void BattleAdditionalValues::Add(BattleAdditionalValues other) {
  _values.insert(_values.end(), other._values.begin(), other._values.end());
}
