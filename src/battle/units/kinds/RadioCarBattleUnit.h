/*
 * Splits the radio car into a view that moves the body and runs the effects, a remote unit that
 * shows what it is told, and a controllable unit that drives and decides when to blow. The
 * controllable unit is built as a copy of the remote one, so speed, radius and durability carry
 * over. Its Start replaces the base's and sets up the agent instead of the interpolator.
 */
#pragma once

#include "battle/units/kinds/DamageableBattleUnit.h"
#include "engine/navigation/Navigation.h"

namespace engine {
class Agent;
class AudioSource;
class RigidBody;
class Tween;
}  // namespace engine

// Its wheels, dust and motor run while it moves.
class RadioCarBattleUnitView : public DamageableBattleUnitViewBase {
 public:
  // Both by the next physics step.
  void MovePosition(const engine::Vec3& position);
  void MoveRotation(const engine::Quat& rotation);
  void CarWheelsState(bool state);

 protected:
  void OnAfterFrame() override;

 private:
  void ShowDriving(bool isDriving);

  engine::Ref<engine::RigidBody> _rigidBody;
  engine::Ref<engine::AudioSource> _audioSource;
  engine::Ref<engine::Object> _particleEffect;
  std::vector<engine::Ref<engine::Tween>> _carWheels;
  // How long the car must stand still before the effects stop, so that short gaps don't make them
  // flicker.
  float _effectDisableTimeOut = 0.2f;

  // Grows only while the position is unchanged; a movement sets it back to 0.
  float _sleepTime = 0;
  engine::Vec3 _lastPosition;

  COMPONENT(RadioCarBattleUnitView, DamageableBattleUnitViewBase)
  FIELDS(_rigidBody, _audioSource, _particleEffect, _carWheels, _effectDisableTimeOut)
};

// A bomb on wheels.
class RadioCarBattleUnit : public DamageableBattleUnit, public IBlowableBattleUnit {
 public:
  RadioCarBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability, float moveSpeed,
                     float blowRadius, IBattleUnitsGameDataProvider& gameDataProvider);

  void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                              const std::optional<engine::Vec3>& rotation) override;
  void ProcessBlowingData(const engine::Vec3& blowPos, std::optional<int> nextTimeToBlow) override;
  void DestroyUnit(DestroyReason reason) override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;
  std::string ToText() const override;

 protected:
  const engine::ClassInfo& ViewClass() const override { return RadioCarBattleUnitView::StaticClass(); }

  float _moveSpeed;
  // Multiplied by a factor before targets are searched, so the search reaches further than this.
  float _blowRadius;
};

// Drives to the nearest enemy that it can reach, and blows up at his feet.
class RadioCarBattleUnitControllable : public RadioCarBattleUnit, public IBattleUnitControllable {
 public:
  RadioCarBattleUnitControllable(const RadioCarBattleUnit& remote, BattleUnitsCreationData creationData);

  void UpdateUnit() override;
  void RemoveUnit() override;
  std::vector<BattleUnitShotTarget> GetBlowTargets(float radius, const engine::Vec3& blowPos) const;

 protected:
  void Start(const engine::Vec3& position, const engine::Vec3& rotation) override;

 private:
  // Says whether it has arrived.
  bool Chase();

  BattleUnitsCreationData _reports;
  // Null before Start and after RemoveUnit; UpdateUnit does nothing then.
  engine::Ref<engine::Agent> _carNavAgent;
  engine::NavigationPath _currentPath;
  // Never goes back to false once set, so one car reports one blow at most.
  bool _hasSentBlow = false;
};
