#pragma once

#include <string>

#include "data/catalogue/Weapon.h"
#include "engine/core/Component.h"

// Tells which part a model shows.
class BattleWeaponPartInfo : public engine::Component {
 public:
  const std::string& SystemName() const { return _systemName; }
  WeaponPart::Type Type() const { return _type; }
  WeaponPartMark Mark() const { return _mark; }
  // Hands its values to another object, and ends.
  void MoveInfo(const engine::Ref<engine::Object>& target);

 private:
  std::string _systemName;
  WeaponPart::Type _type = WeaponPart::Type::NONE;
  WeaponPartMark _mark = WeaponPartMark::NONE;

  COMPONENT(BattleWeaponPartInfo, engine::Component)
  FIELDS(FIELD_AS(_systemName, "SystemName"), FIELD_AS(_type, "Type"), FIELD_AS(_mark, "Mark"))
};
