#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "battle/weapons/BattleGrenadeCalculator.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Life.h"
#include "engine/realtime/Values.h"

class BaseGrenadeViewController;
namespace engine {
class Object;
}

// The grenades of one kind that a player carries in a battle. Times are milliseconds.
class BattleGrenade : public std::enable_shared_from_this<BattleGrenade> {
 public:
  NAMED_ENUM_IN_CLASS_OF(MovementTypes, std::uint8_t, OnlyPosition = 0, PositionAndRotation = 1)
  using State = BattleGrenadeCalculator::State;

  // A number that the table lacks is 0. Only a grenade that is thrown on this client needs the layers.
  BattleGrenade(std::uint8_t slotIndex, const engine::Table& data, IBattlePlayersLayersManager* layers);
  BattleGrenade(const BattleGrenade&) = delete;

  // In the catalogue.
  std::int16_t GrenadeID() const { return _grenadeID; }
  // Empty when the catalogue doesn't know it.
  const std::string& SystemName() const { return _systemName; }
  std::string ModelName() const;
  GrenadeType GType() const { return _type; }
  MovementTypes MovementType() const { return _movementType; }
  // The server counts from 0, the client's slots from 1.
  std::uint8_t SlotIndex() const { return _slotIndex; }
  GrenadeSlotNumber Slot() const { return static_cast<GrenadeSlotNumber>(_slotIndex + 1); }

  float Radius() const { return _radius; }
  int CooldownMsec() const { return _cooldownMsec; }
  std::int16_t BlowDelayMSec() const { return _blowDelayMSec; }
  // Metres in one step of the flight.
  float FlightVelocity() const { return _flightVelocity; }
  // Of a grenade that blows again and again.
  std::optional<std::int16_t> BlowCounts() const { return _blowCounts; }
  std::optional<int> BlowsIntervalMSec() const { return _blowsIntervalMSec; }
  std::optional<int> DurationMSec() const;

  // ---- counts
  // In this life.
  std::int16_t LoadedGrenadesCount() const { return _loadedCount; }
  void SetLoadedGrenadesCount(std::int16_t count) { _loadedCount = count; }
  std::int16_t TotalGrenadesCount() const { return _totalCount; }
  void SetTotalGrenadesCount(std::int16_t count) { _totalCount = count; }
  std::uint8_t MaxLoadedAmmoForSpawn() const { return _maxLoadedAmmoForSpawn; }
  void ReloadGrenade();

  // ---- one throw, in its order
  State CurrentState() const { return _calculator.CurrentState(); }
  bool CanLaunch() const { return _calculator.CanLaunch(); }
  // The request is on its way.
  void PrepareToLaunch() { _calculator.SetCurrentState(State::WaitingForLaunching); }
  // The server agreed.
  void Launch() { _calculator.Launch(); }
  // Each frame; the handler hears when the hand lets go.
  void Update(const std::function<void(BattleGrenade&)>& onLaunched);
  // None without a view.
  std::shared_ptr<BattleGrenadeUnitThrowingDataBase> ThrowAsBattleUnit(const PlayerMotionState& motionState,
                                                                       const engine::Camera& camera,
                                                                       Battle::IBattlePlayer& player);
  void OnThrown();
  void OnBlown() { _calculator.SetCurrentState(State::Blown); }
  void ResetGrenade();
  bool IsInAction() const;
  // 1 when the next may go.
  float GetCooldownProgress() const { return _calculator.GetCooldownProgress(); }

  // ---- the model in the hand
  const engine::Ref<BaseGrenadeViewController>& GrenadeView() const { return _view; }
  void SetWeaponView(const engine::Ref<BaseGrenadeViewController>& view) { _view = view; }
  // Gives a third-look model back.
  void AddToPool();
  engine::Ref<engine::Object> GetWizzInstance() const;

  std::string ToText() const;

 private:
  void LookUpInCatalogue();
  void EmptyHand();

  std::int16_t _grenadeID = 0;
  std::string _systemName;
  GrenadeType _type = GrenadeType::None;
  MovementTypes _movementType = MovementTypes::OnlyPosition;
  std::uint8_t _slotIndex;

  float _radius = 0;
  int _cooldownMsec = 0;
  std::int16_t _blowDelayMSec = 0;
  float _flightVelocity = 0;
  std::optional<std::int16_t> _blowCounts;
  std::optional<int> _blowsIntervalMSec;

  std::int16_t _loadedCount = 0;
  std::int16_t _totalCount = 0;
  std::uint8_t _maxLoadedAmmoForSpawn = 0;

  engine::Ref<BaseGrenadeViewController> _view;
  BattleGrenadeCalculator _calculator;
};
