/*
 * Declares the part of a grenade that keeps its state and cooldown and computes its flight; the
 * grenade owns it and passes its calls on, while the numbers are read back from the grenade.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "battle/weapons/BattleGrenadeUnitThrowingData.h"
#include "engine/reflect/Enum.h"

class BattleGrenade;
class IBattlePlayersLayersManager;
class PlayerMotionState;
namespace Battle {
class IBattlePlayer;
}
namespace engine {
class Camera;
}

// The states of a grenade from the request to the blow, and the flight that it will take.
class BattleGrenadeCalculator {
 public:
  NAMED_ENUM_IN_CLASS(State, None = 0, WaitingForLaunching = 1, Launching = 2, Throwing = 3, Thrown = 4, Blown = 5,
                      Ready = 6)
  static constexpr int GRENADE_LAUNCHING_DURATION_MSEC = 600;

  // Only the reference is kept, so the grenade must outlive this object, as it does when it holds
  // it as a member.
  BattleGrenadeCalculator(const BattleGrenade& grenade, IBattlePlayersLayersManager* layers)
      : _grenade(grenade), _layers(layers) {}

  State CurrentState() const { return _state; }
  // Checks no order. Launching is entered through Launch, which also sets the time of the throw;
  // set here, it would leave an old time in place.
  void SetCurrentState(State state) { _state = state; }
  bool CanLaunch() const;
  void Launch();
  // True when the hand lets go.
  bool Update();
  float GetCooldownProgress() const;
  // Null when there is no point to throw from.
  std::shared_ptr<BattleGrenadeUnitThrowingDataBase> ThrowAsBattleUnit(const PlayerMotionState& motionState,
                                                                       const engine::Camera& camera,
                                                                       Battle::IBattlePlayer& player);

 private:
  std::int64_t CooldownLeft() const;
  std::optional<engine::Vec3> ThrowOrigin(Battle::IBattlePlayer& player) const;

  const BattleGrenade& _grenade;
  // May be null; the default physics mask is used then.
  IBattlePlayersLayersManager* _layers;
  State _state = State::Ready;
  // Empty until the first throw.
  std::optional<std::int64_t> _lastShotTimeMSec;
  // Has a meaning only while Launching.
  std::int64_t _timeToThrowMSec = 0;
};
