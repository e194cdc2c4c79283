#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

NAMED_ENUM_OF(MotionStateType, std::uint8_t, NONE = 0, CROUCH = 1, WALK = 2, AIR = 4, MOVE = 8, AIM = 16, STUNNED = 32,
              SHOOTING = 64, DEAD = 128)

// What a player's body is doing.
struct PlayerMotionState {
  bool Crouch = false;
  bool InAir = false;
  bool InAirLocal = false;  // of the body that this device shows, which lags behind the one that moves
  bool Aim = false;
  bool Walk = false;
  bool Move = false;
  bool Stunned = false;
  bool Shooting = false;
  bool Dead = false;

  // Whether the flag changed. Anything but a single flag changes nothing.
  bool SetState(MotionStateType state, bool value);
  void SetInAirLocal(bool inAirLocal) { InAirLocal = inAirLocal; }
  void ResetState() { *this = {}; }

  // As it travels to the other players: only crouching, walking and being in the air.
  std::uint8_t ToByte() const;
  static bool ReadState(MotionStateType stateType, std::uint8_t state);
};
