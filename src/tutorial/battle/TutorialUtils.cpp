/*
 * Turns the tutorial's weapons, grenades, wears and killstreak weapon into keyed records, and a
 * position with a rotation into a NetworkTransform. Weapons go through one shared template, so the
 * Table and the Parameters forms hold the same entries. The killstreak record nests such a weapon
 * record inside its own. Nothing is kept between calls.
 */
#include "tutorial/battle/TutorialUtils.h"

#include "data/catalogue/Supplies.h"
#include "network/realtime/battle/Keys.h"

namespace Tutorial {

using engine::Parameters;
using engine::Table;
using WeaponKey = TarskWeaponKeys;

namespace {

// Written as the short, the medium and the long range alike, so a grenade's record makes no
// difference between them.
constexpr int GRENADE_RANGE = 10;
constexpr int GRENADE_BLOW_DELAY_MSEC = 1800;
constexpr int GRENADE_FLIGHT_VELOCITY = 230;  // hundredths

// Record is Table or Parameters; both are built from the same braced list, so an entry added here
// reaches both. The type, slot and system name come from virtual calls through the reference, so a
// TutorialKillstreakWeapon answers with its own overrides.
template <class Record>
Record WeaponRecord(const Battle::TutorialWeapon& weapon) {
  return {{WeaponKey::WeaponID, weapon.WpnID},
          {WeaponKey::WeaponTypeID, static_cast<int>(weapon.WeaponType())},
          {WeaponKey::WeaponSlotID, weapon.Slot()},
          {WeaponKey::WeaponRapidity, weapon.Rapidity},
          {WeaponKey::WeaponReloadTime, weapon.ReloadingDur},
          {WeaponKey::WeaponBoltAction, false},
          {WeaponKey::WeaponLife, 0},
          {WeaponKey::WeaponVelocity, weapon.Velocity},
          {WeaponKey::WeaponShortRange, weapon.ShortRange},
          {WeaponKey::WeaponMediumRange, weapon.MediumRange},
          {WeaponKey::WeaponLongRange, weapon.LongRange},
          {WeaponKey::ShowingDurationMSec, weapon.ShowingDur},
          {WeaponKey::HidingDurationMSec, weapon.HidingDur},
          {WeaponKey::WeaponCrit, 0},
          {WeaponKey::WeaponMaxLoadedAmmo, weapon.MaxLoadedAmmo},
          {WeaponKey::WeaponMaxAmmoReserve, weapon.MaxReservedAmmo},
          {WeaponKey::WeaponSystemName, weapon.SystemName()},
          {WeaponKey::WeaponAdditionalValues, std::vector<Table>()}};
}

}  // namespace

NetworkTransform TutorialUtils::NetworkTransfromFrom(const engine::Vec3& position, const engine::Vec3& rotation) {
  using enum TarskTransformKeys;
  return NetworkTransform::FromHashtable({{X, position.x},
                                          {Y, position.y},
                                          {Z, position.z},
                                          {RotationX, rotation.x},
                                          {RotationY, rotation.y},
                                          {RotationZ, rotation.z}})
      .value();
}

Table TutorialUtils::CreateWeaponDataHashtable(const Battle::TutorialWeapon& weapon) {
  return WeaponRecord<Table>(weapon);
}

Parameters TutorialUtils::CreateWeaponDataDictionary(const Battle::TutorialWeapon& weapon) {
  return WeaponRecord<Parameters>(weapon);
}

// The identity comes from two places: slot and system name from the catalogue's item, the numbers
// from the tutorial's own values. The catalogue's slot is lowered by one, so 1 is written as 0; a
// slot of 0 would wrap to 255 in the byte. Rapidity is written as the cooldown, MaxLoadedAmmo as
// the count for a spawn and MaxReservedAmmo as the total.
Table TutorialUtils::CreateGrenadeDataHashtable(const Battle::TutorialGrenade& grenade) {
  using Key = GrenadesParametrKeys;
  const Grenade& item = grenade.ShopGrenade();
  return {{WeaponKey::WeaponID, grenade.GrenadeID},
          {WeaponKey::WeaponTypeID, static_cast<int>(WeaponType::GRENADE)},
          {WeaponKey::WeaponSlotID, static_cast<std::uint8_t>(static_cast<int>(item.Slot()) - 1)},
          {Key::Cooldown, grenade.Rapidity},
          {WeaponKey::WeaponBoltAction, false},
          {WeaponKey::WeaponMediumRange, GRENADE_RANGE},
          {WeaponKey::WeaponShortRange, GRENADE_RANGE},
          {WeaponKey::WeaponLongRange, GRENADE_RANGE},
          {Key::BlowDelayMSec, GRENADE_BLOW_DELAY_MSEC},
          {Key::FlightVelocity, GRENADE_FLIGHT_VELOCITY},
          {Key::Radius, grenade.Radius},
          {Key::Crit, 0},
          {Key::MaxGrenadesCountForSpawn, grenade.MaxLoadedAmmo},
          {Key::TotalGrenadesCount, grenade.MaxReservedAmmo},
          {WeaponKey::WeaponSystemName, item.SystemName()},
          {Key::AdditionalValues, Table()},
          {Key::MovementType, static_cast<std::uint8_t>(grenade.MovementType)}};
}

Table TutorialUtils::CreateWearDataHashtable(const Battle::TutorialWear& wear) {
  return {{TarskWearKeys::WearTypeID, static_cast<int>(wear.WearType)},
          {TarskWearKeys::WearSystemName, wear.SystemName}};
}

// The result has a single entry, whose key is the slot index and whose value is the killstreak's
// own record. The casts fix the type each value is stored with, so changing one changes the
// record. Cost is narrowed to 16 bits and has to stay within 32767.
Parameters TutorialUtils::CreateWeaponKillstreaksData(const Battle::TutorialKillstreakWeapon& weapon) {
  using Key = KillstrikeDataKey;
  const Parameters killstreak{{Key::Type, static_cast<std::uint8_t>(weapon.KsType())},
                              {Key::CoolDown, weapon.Cooldown()},
                              {Key::Cost, static_cast<std::int16_t>(weapon.Cost())},
                              {Key::Limit, std::int16_t{1}},
                              {Key::InterruptOnOwnersDeath, false},
                              {Key::WeaponData, CreateWeaponDataDictionary(weapon)}};
  return {{weapon.SlotIndex(), killstreak}};
}

}  // namespace Tutorial
