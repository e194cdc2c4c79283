#include "battle/weapons/BattleGrenade.h"

#include <algorithm>

#include "battle/weapons/BattleAdditionalValues.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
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
    _grenadeID = from.Number<std::int16_t>(Key::GrenadeID);
  } else if (data.Has(TarskWeaponKeys::WeaponID)) {
    _grenadeID = from.Number<std::int16_t>(TarskWeaponKeys::WeaponID);
  } else {
    engine::Log::Error(
        Format("[GrenadeWeapon.ctor] Can't parse grenade id. There are no GrenadesParametrKeys.GrenadeID({0}) or "
               "TarskWeaponKeys.WeaponID({1}) keys!",
               static_cast<int>(Key::GrenadeID), static_cast<int>(TarskWeaponKeys::WeaponID)));
  }
  _radius = data.At(Key::Radius).Is<float>() ? from.Get<float>(Key::Radius) : from.Number<std::int16_t>(Key::Radius);
  _maxLoadedAmmoForSpawn = from.Number<std::uint8_t>(Key::MaxGrenadesCountForSpawn);
  _totalCount = from.Number<std::int16_t>(Key::TotalGrenadesCount);
  _blowDelayMSec = from.Number<std::int16_t>(Key::BlowDelayMSec);
  _flightVelocity = from.Number<std::int16_t>(Key::FlightVelocity) * 0.01f;
  if (data.Has(Key::BlowCounts)) {
    _blowCounts = from.Number<std::int16_t>(Key::BlowCounts);
  }
  if (data.Has(Key::BlowsIntervalMSec)) {
    _blowsIntervalMSec = from.Number<int>(Key::BlowsIntervalMSec);
  }
  from.Optional(Key::GrenadeType, _type);
  _cooldownMsec = std::max(from.Number<int>(Key::Cooldown), SHORTEST_COOLDOWN_MSEC);
  _movementType = static_cast<MovementTypes>(from.Number<std::uint8_t>(Key::MovementType));
  ReloadGrenade();
  LookUpInCatalogue();
}

void BattleGrenade::LookUpInCatalogue() {
  _systemName = ShopManagerUtils::GetGrenadeSystemName(_grenadeID);
  if (_type == GrenadeType::None) {
    _type = Grenade::DetermineGrenadeTypeByItsSystemName(_systemName);
  }
}

std::string BattleGrenade::ModelName() const {
  return Weapon::GetModelNameBySystemName(_systemName);
}

std::optional<int> BattleGrenade::DurationMSec() const {
  if (!_blowCounts || !_blowsIntervalMSec) {
    return std::nullopt;
  }
  return engine::ToInt(static_cast<double>(*_blowCounts) * *_blowsIntervalMSec);
}

void BattleGrenade::ReloadGrenade() {
  _loadedCount = std::min<std::int16_t>(_maxLoadedAmmoForSpawn, _totalCount);
}
