#pragma once

#include <string>
#include <vector>

#include "battle/weapons/BattleAdditionalValues.h"
#include "data/catalogue/Weapon.h"
#include "engine/core/Life.h"

class WeaponPartViewController;

// One part that is mounted on a weapon in a battle.
class BattleWeaponPart {
 public:
  // A value of another type throws.
  explicit BattleWeaponPart(const engine::Table& data);
  BattleWeaponPart(WeaponPart::Type type, std::string systemName)
      : _systemName(std::move(systemName)), _partType(type) {}

  // In the catalogue; names the model.
  const std::string& SystemName() const { return _systemName; }
  WeaponPart::Type PartType() const { return _partType; }
  const ::BattleAdditionalValues& BattleAdditionalValues() const { return _values; }

  // Kept by the slots of the weapon's view.
  const engine::Ref<WeaponPartViewController>& WeaponPartView() const { return _weaponPartView; }
  void SetWeaponPartView(const engine::Ref<WeaponPartViewController>& view) { _weaponPartView = view; }

 private:
  std::string _systemName;
  WeaponPart::Type _partType = WeaponPart::Type::NONE;
  ::BattleAdditionalValues _values;
  engine::Ref<WeaponPartViewController> _weaponPartView;
};

// The parts of one weapon in the server's order, at most one of each type.
class BattleWeaponParts {
 public:
  // Empty for none. Of two parts of one type the first stays.
  static BattleWeaponParts FromHashtable(const std::vector<engine::Table>* data);

  // None when there is no such part.
  const BattleWeaponPart* Find(WeaponPart::Type type) const;
  bool ContainsWeaponOptics() const { return Find(WeaponPart::Type::OPTIC) != nullptr; }

  int Count() const { return static_cast<int>(_parts.size()); }
  auto begin() { return _parts.begin(); }
  auto end() { return _parts.end(); }
  auto begin() const { return _parts.begin(); }
  auto end() const { return _parts.end(); }

 private:
  std::vector<BattleWeaponPart> _parts;
};
