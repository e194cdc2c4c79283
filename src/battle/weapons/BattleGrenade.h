#pragma once

#include <cstdint>

// The grenades of one kind that a player carries in a battle.
class BattleGrenade {
 public:
  explicit BattleGrenade(std::int16_t grenadeID) : _grenadeID(grenadeID) {}

  // In the catalogue.
  std::int16_t GrenadeID() const { return _grenadeID; }

 private:
  std::int16_t _grenadeID;
};
