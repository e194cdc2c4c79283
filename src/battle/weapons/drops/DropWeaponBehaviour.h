/*
 * Ties a model on the ground to its drop, so that finding the model gives the data.
 */
#pragma once

#include "battle/weapons/drops/DroppedWeaponData.h"
#include "engine/core/Component.h"

// Says of a weapon's model which drop it shows.
class DropWeaponBehaviour : public engine::Component {
 public:
  // A pooled model gets this again for its next drop; both fields are then replaced.
  void Init(const DroppedWeaponData& dropData, const std::string& systemName);

  const DroppedWeaponData& DropData() const { return _dropData; }
  const std::string& SystemName() const { return _systemName; }
  std::string ModelName() const;

 private:
  DroppedWeaponData _dropData;
  std::string _systemName;

  COMPONENT(DropWeaponBehaviour, engine::Component)
  FIELDS()
};
