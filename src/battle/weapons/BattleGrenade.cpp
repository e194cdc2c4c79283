/*
 * Holds the grenades of one slot: their numbers from the server, how many are left, and the view
 * in the hand. The calculator carries the state of a throw; Update drives it and reports the
 * launch, ThrowAsBattleUnit asks it for the data of the throw, and OnThrown then books the loss
 * and empties the hand. ResetGrenade ends a throw without touching the counts.
 */
#include "battle/weapons/BattleGrenade.h"

#include <algorithm>

#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/PoolWrapper.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace {

constexpr int SHORTEST_COOLDOWN_MSEC = 50;

}  // namespace

BattleGrenade::BattleGrenade(std::uint8_t slotIndex, const engine::Table& data, IBattlePlayersLayersManager* layers)
    : _slotIndex(slotIndex), _calculator(*this, layers) {
  using Key = GrenadesParametrKeys;
  const Vexil::Network::Nexar::Battle::RecordReader from(this, data);
  if (data.Has(Key::GrenadeID)) {
    // The grenade's own key is preferred, with the weapon key as the fallback. If both are
    // missing, that is logged and construction goes on with the default id.
    _grenadeID = from.Number<std::int16_t>(Key::GrenadeID);
  } else if (data.Has(TarskWeaponKeys::WeaponID)) {
    _grenadeID = from.Number<std::int16_t>(TarskWeaponKeys::WeaponID);
  } else {
    engine::Log::Error(
        Format("[GrenadeWeapon.ctor] Can't parse grenade id. There are no GrenadesParametrKeys.GrenadeID({0}) or "
               "TarskWeaponKeys.WeaponID({1}) keys!",
               static_cast<int>(Key::GrenadeID), static_cast<int>(TarskWeaponKeys::WeaponID)));
  }
  // The radius may come as a float or as a whole number, so its type is checked first.
  _radius = data.At(Key::Radius).Is<float>() ? from.Get<float>(Key::Radius) : from.Number<std::int16_t>(Key::Radius);
  _maxLoadedAmmoForSpawn = from.Number<std::uint8_t>(Key::MaxGrenadesCountForSpawn);
  _totalCount = from.Number<std::int16_t>(Key::TotalGrenadesCount);
  _blowDelayMSec = from.Number<std::int16_t>(Key::BlowDelayMSec);
  // The velocity comes in hundredths: 1500 becomes 15.
  _flightVelocity = from.Number<std::int16_t>(Key::FlightVelocity) * 0.01f;
  // Count and interval stay unset when they aren't sent, and DurationMSec then gives none.
  if (data.Has(Key::BlowCounts)) {
    _blowCounts = from.Number<std::int16_t>(Key::BlowCounts);
  }
  if (data.Has(Key::BlowsIntervalMSec)) {
    _blowsIntervalMSec = from.Number<int>(Key::BlowsIntervalMSec);
  }
  from.Optional(Key::GrenadeType, _type);
  // Shorter cooldowns are raised to the floor: 20 becomes 50.
  _cooldownMsec = std::max(from.Number<int>(Key::Cooldown), SHORTEST_COOLDOWN_MSEC);
  _movementType = static_cast<MovementTypes>(from.Number<std::uint8_t>(Key::MovementType));
  // Needs both counts from above, just as the lookup after it needs the id, the type and the
  // movement type.
  ReloadGrenade();
  LookUpInCatalogue();
}

void BattleGrenade::LookUpInCatalogue() {
  _systemName = ShopManagerUtils::GetGrenadeSystemName(_grenadeID);
  // A type sent by the server stands; only without one is it worked out from the catalogue name.
  // That has to happen before the name is replaced below, which in turn needs the type.
  if (_type == GrenadeType::None) {
    _type = Grenade::DetermineGrenadeTypeByItsSystemName(_systemName);
  }
  _systemName = Grenade::GetKnownSystemName(_systemName, _type, _movementType == MovementTypes::PositionAndRotation);
}

std::string BattleGrenade::ModelName() const {
  return Weapon::GetModelNameBySystemName(_systemName);
}

std::optional<int> BattleGrenade::DurationMSec() const {
  if (!_blowCounts || !_blowsIntervalMSec) {
    return std::nullopt;
  }
  // For example, 5 blows at 1000 apart give 5000. Multiplying as doubles keeps a large product
  // from overflowing an int.
  return engine::ToInt(static_cast<double>(*_blowCounts) * *_blowsIntervalMSec);
}

void BattleGrenade::ReloadGrenade() {
  // With 2 allowed per spawn, a total of 5 loads 2 and a total of 1 loads 1. The total itself
  // isn't reduced here, only when a grenade is thrown.
  _loadedCount = std::min<std::int16_t>(_maxLoadedAmmoForSpawn, _totalCount);
}

void BattleGrenade::Update(const std::function<void(BattleGrenade&)>& onLaunched) {
  // The calculator is updated first, so the throw moves on even when there is no callback.
  if (_calculator.Update() && onLaunched) {
    onLaunched(*this);
  }
}

std::shared_ptr<BattleGrenadeUnitThrowingDataBase> BattleGrenade::ThrowAsBattleUnit(
    const PlayerMotionState& motionState, const engine::Camera& camera, Battle::IBattlePlayer& player) {
  return _calculator.ThrowAsBattleUnit(motionState, camera, player);
}

void BattleGrenade::OnThrown() {
  // The loaded grenade is also part of the total, so both fall: 2 of 5 become 1 of 4.
  --_loadedCount;
  --_totalCount;
  _calculator.SetCurrentState(State::Thrown);
  EmptyHand();
}

void BattleGrenade::ResetGrenade() {
  _calculator.SetCurrentState(State::Ready);
  EmptyHand();
}

// His hands are free now, so the weapon doesn't wait for the end of the throw.
void BattleGrenade::EmptyHand() {
  if (_view && _view->Owner().ActiveSelf()) {
    _view->Owner().SetActive(false);
    // The callback is taken out before it is called, so it runs once, and a new one that it may
    // set isn't wiped. With the view already inactive, it isn't called at all.
    if (const auto onWeaponHide = std::exchange(_view->OnWeaponHide, nullptr)) {
      onWeaponHide();
    }
  }
}

bool BattleGrenade::IsInAction() const {
  const State state = CurrentState();
  // Ready and Thrown don't count, so a grenade that has left the hand is no longer in action.
  return state == State::WaitingForLaunching || state == State::Launching || state == State::Throwing;
}

void BattleGrenade::AddToPool() {
  if (!_view) {
    engine::Log::Error("Adding to pool Weapons with no WeaponView. DeathDummy?");
    return;
  }
  _view->AddToPool();
  // The object is pooled under its model name, while the effects below are fetched by system name.
  PoolWrapper::Instance().AddObjectToPool(GroupKey::ThirdLookGrenade, _view->Owner(), ModelName());
}

engine::Ref<engine::Object> BattleGrenade::GetWizzInstance() const {
  return PoolWrapper::Instance().GetObjectInstance(GroupKey::WeaponEffects, _systemName);
}

std::string BattleGrenade::ToText() const {
  return Format(
      "[GrenadeWeapon] GrenadeID={0}, SlotIndex={1}, LoadedGrenadesCount={2}, TotalGrenadesCount={3}, "
      "MaxLoadedAmmoForSpawn={4}, CurrentState={5}, BlowDelayMSec={6}, MovementType={7}",
      _grenadeID, _slotIndex, _loadedCount, _totalCount, _maxLoadedAmmoForSpawn, CurrentState(), _blowDelayMSec,
      _movementType);
}
