/*
 * Runs one booster of a player: how many are left, whether it may be used, and its cooldown
 * measured on the battle server's clock. Launch spends one and starts the cooldown, after which
 * CustomUpdate has to be called regularly, because it alone advances the progress, ends the active
 * state and reports the finish.
 */
#include "battle/units/boosters/BattleBooster.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "data/catalogue/Supplies.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace {

constexpr float ANIMATION_SPEED = 1.2f;

int Now() {
  return BattleServerTimeManager::ServerTimestamp();
}

// A missing value or maximum counts as not below, so unknown health never makes a booster show.
bool IsBelow(std::optional<int> value, std::optional<int> maximum) {
  return value && maximum && *value < *maximum;
}

}  // namespace

BattleBooster::BattleBooster(const engine::Table& boosterData,
                             std::function<void(BattleBooster&)> onBoosterHasBeenFinished)
    : _onBoosterHasBeenFinished(std::move(onBoosterHasBeenFinished)) {
  using Key = TarskBoosterKeys;
  const Vexil::Network::Nexar::Battle::RecordReader from(this, boosterData);
  from.Required(Key::BoosterId, _id);
  from.Required(Key::BosterSlot, _index);
  from.Required(Key::BoosterCount, _totalCount);
  from.Required(Key::BoosterAmmo, _maxLoadedAmmoForSpawn);
  from.Required(Key::BoosterValue, _value);
  from.Required<std::uint8_t>(Key::BoosterType, _type);
  // Scaled by 1000 into milliseconds: a cooldown sent as 5 is kept as 5000.
  _cooldownTimeMSec = engine::ToInt(from.Get<int>(Key::BoosterCooldownTime) * 1000.0);
  from.Optional(Key::BoosterSystemName, _systemName);
  _modelName = Booster::GetKnownModelName(_systemName);
  // Needs both counts, so it comes after they are read.
  Reload();
}

bool BattleBooster::IsInAction() const {
  // The action window is shortened by the animation speed: 1200 would become 1000.
  return _lastStartTimeMSec &&
         BattleServerTimeManager::Since(*_lastStartTimeMSec) < BOOSTER_ACTION_TIME / double{ANIMATION_SPEED};
}

bool BattleBooster::CanShowBooster(const engine::Ref<Battle::IBattlePlayer>& player) const {
  const bool isHurt = IsBelow(player->Health(), player->MaxHealth());
  if (_type == BoosterType::ArmorMedkit) {
    return isHurt || IsBelow(player->Armor(), player->MaxArmor());
  }
  return _type == BoosterType::Medkit && isHurt;
}

bool BattleBooster::CanLaunch() const {
  // An elapsed cooldown isn't enough: the booster stays blocked until CustomUpdate has cleared
  // _isActive.
  return !_isActive && _loadedAmmo > 0 && _totalCount > 0 && BattleServerTimeManager::Since(_whenWillFinishedMSec) >= 0;
}

bool BattleBooster::Launch() {
  if (!CanLaunch()) {
    return false;
  }
  // Loaded boosters are part of the total, so both drop. With 5 in total and 2 loaded, a launch
  // leaves 4 and 1, and a reload then gives min(2, 4) = 2.
  --_loadedAmmo;
  --_totalCount;
  _lastStartTimeMSec = Now();
  // Added in 64 bits, so a large timestamp plus the cooldown can't overflow int.
  _whenWillFinishedMSec = std::int64_t{*_lastStartTimeMSec} + _cooldownTimeMSec;
  _isActive = true;
  return true;
}

void BattleBooster::CustomUpdate() {
  if (!_isActive) {
    return;
  }
  const std::int64_t left = -BattleServerTimeManager::Since(_whenWillFinishedMSec);
  if (left > 0) {
    // With 1000 of 4000 milliseconds left the progress is 0.75.
    _currentProgress = 1 - engine::Div<float>(left, _cooldownTimeMSec);
    return;
  }
  _currentProgress = 1;
  // Cleared before the callback, so the callback already sees the booster as inactive.
  _isActive = false;
  if (_onBoosterHasBeenFinished) {
    _onBoosterHasBeenFinished(*this);
  }
}

void BattleBooster::Reload() {
  _loadedAmmo = std::min(_maxLoadedAmmoForSpawn, _totalCount);
}

void BattleBooster::Restart() {
  // Drops the cooldown but leaves _isActive alone; clearing that remains with CustomUpdate.
  _whenWillFinishedMSec = 0;
  Reload();
}

std::string BattleBooster::ToText() const {
  return Format(
      "[BattleBooster] ID={0}, Type={1}, Index={2}, Value={3}, MaxLoadedAmmoForSpawn={4}, CooldownTimeMSec={5}, "
      "SystemName={6},ModelName={7}, IsActive={8}, LoadedAmmo={9}, TotalCount={10}, _lastStartTimeMSec={11}, "
      "_CurrentTimeMSec={12}, BoosterView={13}",
      _id, _type, _index, _value, _maxLoadedAmmoForSpawn, _cooldownTimeMSec, _systemName, _modelName, _isActive,
      _loadedAmmo, _totalCount, _lastStartTimeMSec.value_or(0), Now(), _boosterView);
}
