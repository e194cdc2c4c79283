#pragma once

#include <cstdint>

#include "engine/core/Event.h"

// What the server allows this player.
struct Permission {
  bool Admin = false;
  bool Password = false;
  bool Kick = false;
  bool Guest = false;
  bool Tester = false;
};

// The player who is logged in.
class LocalUser {
 public:
  static std::int16_t Level() { return _level; }
  static void SetLevel(std::int16_t level);
  inline static engine::Event<> OnLevelChangedEvent;

  static ::Permission& Permission() { return _permission; }

 private:
  inline static std::int16_t _level = 0;
  inline static ::Permission _permission;
};
