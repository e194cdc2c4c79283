/*
 * Turns a weapon's record from the server into typed numbers and keeps count of its cartridges.
 * Both record constructors go through Read, which fills the basic values, then the ammunition, and
 * applies the modifiers last, on top of what was read. A dropped weapon skips all that and keeps
 * the field defaults. Afterwards the ammunition methods change only the loaded and reserve counts.
 */
#include "battle/weapons/BaseWeapon.h"

#include <algorithm>

#include "battle/weapons/BattleAdditionalValues.h"
#include "battle/weapons/drops/DroppedWeaponData.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace {

using Key = TarskWeaponKeys;
using Vexil::Network::Nexar::Battle::RecordReader;

constexpr int SHORTEST_SHOT_MSEC = 50;

// Lets both record forms share one Read.
engine::Table AsTable(const engine::Parameters& data) {
  engine::Table table;
  for (const auto& [key, value] : data) {
    table[key] = value;
  }
  return table;
}

}  // namespace

// Durations of 1 stand in where the kit leaves them out; the other record constructor leaves them
// at 0.
BaseWeapon::BaseWeapon(std::uint8_t slotIndex, const engine::Table& kitData)
    : _slotIndex(slotIndex), _showingDurationMSec(1), _hidingDurationMSec(1) {
  // The type of the short range decides for all three: unless it is a float, they are read as
  // whole numbers.
  Read(kitData, !kitData.At(Key::WeaponShortRange).Is<float>());
}

BaseWeapon::BaseWeapon(std::uint8_t slotIndex, const engine::Parameters& data) : _slotIndex(slotIndex) {
  Read(AsTable(data), false);
}

// The ammunition counts and their maxima stay 0, and the ranges and times stay at the defaults of
// the fields.
BaseWeapon::BaseWeapon(const DroppedWeaponData& drop, std::string systemName)
    : _weaponID(drop.WpnID), _type(drop.WpnType), _systemName(std::move(systemName)), _slotIndex(drop.WpnSlotIndex) {}

void BaseWeapon::Read(const engine::Table& data, bool rangesAreWhole) {
  const RecordReader from(this, data);
  from.Required(Key::WeaponID, _weaponID);
  from.Required<int>(Key::WeaponTypeID, _type);
  from.Optional(Key::WeaponSystemName, _systemName);
  // The velocity comes as a whole number of hundredths: 1250 becomes 12.5.
  _velocity = static_cast<float>(from.Get<int>(Key::WeaponVelocity)) / 100;
  from.Required(Key::WeaponMaxLoadedAmmo, _maxLoadedAmmo);
  from.Required(Key::WeaponMaxAmmoReserve, _maxAmmoReserve);
  // Both maxima must have been read by now, as the split is worked out from them.
  RestoreAmmo();

  // The short range key speaks for all three. Without it the defaults stay: 0, 100 and 0.
  if (data.Has(Key::WeaponShortRange)) {
    const auto range = [&](Key key) {
      return rangesAreWhole ? static_cast<float>(from.Get<int>(key)) : from.Get<float>(key);
    };
    _shortRange = range(Key::WeaponShortRange);
    _mediumRange = range(Key::WeaponMediumRange);
    _longRange = range(Key::WeaponLongRange);
  }
  if (data.Has(Key::WeaponSpreadMinStandOptics)) {
    _spread = ::WeaponSpread(data);
  }

  // A shot never lasts less than the floor: 30 becomes 50, while 120 stays.
  _shotDurMSec = std::max(from.Get<int>(Key::WeaponRapidity), SHORTEST_SHOT_MSEC);
  from.Required(Key::WeaponBoltAction, _isNeededToBoltAfterShot);
  from.Required(Key::WeaponReloadTime, _reloadDurMSec);
  from.Optional(Key::ShowingDurationMSec, _showingDurationMSec);
  from.Optional(Key::HidingDurationMSec, _hidingDurationMSec);
  from.Optional(Key::ReloadingType, _reloadingType);
  // This comes last because the modifiers change values read above, such as the spread; applied
  // earlier, they would be overwritten.
  ApplyAdditionalValues(
      BattleAdditionalValues::FromHashtable(from.Find<std::vector<engine::Table>>(Key::WeaponAdditionalValues)));
}

// Order can matter. The launch time starts at 0, so 200 points followed by 10 percent give 220,
// while the percent first adds nothing and leaves 200. Silence and optics are replaced, so the
// last modifier wins. A second call adds to the first one's effect.
void BaseWeapon::ApplyAdditionalValues(const BattleAdditionalValues& values) {
  for (const BattleAdditionalValue& bonus : values.Values()) {
    // The value is in percent: 15 gives 1.15 and -20 gives 0.8.
    const float factor = 1 + bonus.Value / 100;
    switch (bonus.ValueType) {
      using enum AdditionalValues::ValueType;
      case CharacterSpeed:
        // Speed bonuses add up instead of multiplying: two of 10 give 1.2, not 1.21.
        _speedValue += bonus.Value / 100;
        break;
      case WeaponSpreadAll:
        _spread.ApplyMultiplier(factor);
        break;
      case WeaponSpreadRun:
        _spread.ApplyMinMovingMultiplier(factor);
        break;
      case WeaponSpreadMax:
        _spread.ApplyMaxMultiplier(factor);
        break;
      case WeaponSpreadMin:
        _spread.ApplyMinMultiplier(factor);
        break;
      case WeaponAutoShotDelay:
        _launchTime += bonus.EstimateType == AdditionalValues::EstimateType::Percent ? _launchTime * bonus.Value / 100
                                                                                     : bonus.Value;
        break;
      case WeaponOptic:
        _optics = bonus.Value;
        break;
      case EffectAntiradar:
        _silence = bonus.Value;
        // Kept squared, to be compared with squared distances: 30 is stored as 900.
        _radarSqrDistance = bonus.Value * bonus.Value;
        break;
      default:
        break;
    }
  }
}

bool BaseWeapon::IsKillStreak() const {
  // The last one is told by its system name, whatever its type. The answer also bars a weapon from
  // autoshot and from being dropped.
  return _type == WeaponType::FLAMER || _type == WeaponType::ROCKET_LAUNCHER || _type == WeaponType::HAND_GUN_SHIELD ||
         _systemName == "GG_M134";
}

void BaseWeapon::SetAmmoReserve(int count) {
  _ammoReserve = count;
  OnUpdateAmmoEvent();
}

// The total includes the magazine: 30 loaded at most and 120 in all give 30 and 90. If the total
// is only 20, all 20 are loaded and none are left in reserve.
void BaseWeapon::RestoreAmmo() {
  _loadedAmmo = std::min(_maxLoadedAmmo, _maxAmmoReserve);
  _ammoReserve = _maxAmmoReserve - _loadedAmmo;
}

void BaseWeapon::ResetAmmo() {
  _loadedAmmo = 0;
  _ammoReserve = 0;
}

// On a slow link more shots leave than the magazine holds.
void BaseWeapon::OnShot() {
  _loadedAmmo = std::max(_loadedAmmo - 1, 0);
}

float BaseWeapon::ActualWeaponRange() const {
  // The largest is taken without assuming that the ranges rise from short to long.
  return std::max({_shortRange, _mediumRange, _longRange});
}

std::string BaseWeapon::GetSystemName(WeaponType type) {
  switch (type) {
    case WeaponType::HAND_GUN:
      return "HG_Glock18";
    case WeaponType::MACHINE_GUN:
      return "MG_AK47";
    case WeaponType::SHOT_GUN:
      return "SG_Remington870";
    case WeaponType::SNIPER_RIFLE:
      return "SR_AWP";
    // Any type not listed, NONE and cold arms among them, gets this model.
    default:
      return "MG_Famas_F1";
  }
}

std::string BaseWeapon::ToText() const {
  // The class is polymorphic, so typeid gives the actual derived class, not BaseWeapon.
  return Format("Name:{0} ID:{1} Type:{2} Class:{3}", _systemName, _weaponID, _type,
                Vexil::Network::Nexar::Battle::NameOfRecord(typeid(*this)));
}
