/*
 * Changes a player's motion flags by type, and packs crouching, walking and being in the air into
 * one byte that ReadState can test.
 */
#include "battle/avatar/players/PlayerMotionState.h"

#include <utility>

namespace {

// InAirLocal has no type of its own, so SetState can't reach it.
constexpr std::pair<MotionStateType, bool PlayerMotionState::*> FLAGS[] = {
    {MotionStateType::CROUCH, &PlayerMotionState::Crouch},     {MotionStateType::WALK, &PlayerMotionState::Walk},
    {MotionStateType::AIR, &PlayerMotionState::InAir},         {MotionStateType::MOVE, &PlayerMotionState::Move},
    {MotionStateType::AIM, &PlayerMotionState::Aim},           {MotionStateType::STUNNED, &PlayerMotionState::Stunned},
    {MotionStateType::SHOOTING, &PlayerMotionState::Shooting}, {MotionStateType::DEAD, &PlayerMotionState::Dead}};

int BitIf(bool set, MotionStateType type) {
  return set ? static_cast<int>(type) : 0;
}

}  // namespace

bool PlayerMotionState::SetState(MotionStateType state, bool value) {
  for (const auto& [type, flag] : FLAGS) {
    if (type == state) {
      return std::exchange(this->*flag, value) != value;
    }
  }
  return false;
}

std::uint8_t PlayerMotionState::ToByte() const {
  // Crouching in the air gives 1 | 4 = 5.
  return static_cast<std::uint8_t>(BitIf(Crouch, MotionStateType::CROUCH) | BitIf(Walk, MotionStateType::WALK) |
                                   BitIf(InAir, MotionStateType::AIR));
}

bool PlayerMotionState::ReadState(MotionStateType stateType, std::uint8_t state) {
  const auto bits = static_cast<std::uint8_t>(stateType);
  // Every bit of the type must be set: 5 contains AIR (4) but not WALK (2). NONE has no bits and
  // so reads as true.
  return (state & bits) == bits;
}
