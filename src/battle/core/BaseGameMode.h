/*
 * Holds the type of a battle's mode, fixed at construction, and answers from it whether everybody
 * fights everybody.
 */
#pragma once

#include "data/config/GameModeType.h"

// The rules of a battle.
class BaseGameMode {
 public:
  explicit BaseGameMode(::GameModeType type) : _type(type) {}
  virtual ~BaseGameMode() = default;

  ::GameModeType GameModeType() const { return _type; }
  bool IsAllAgainstAllMode() const { return GameModeTypeUtils::IsAllAgainstAllMode(_type); }

 private:
  ::GameModeType _type;
};
