/*
 * Turns a server description into a battle unit in two steps. The kind named by the description is
 * first built in its remote form, and that form is then exchanged for a controllable one if this
 * client runs the owner's units. Rockets and grenades are refused when data they depend on is
 * absent, while turrets and helicopters are still built without a weapon. A refusal is logged and
 * travels up to the caller of Create as a null pointer.
 */
#include "battle/units/BattleUnitsFactory.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/bots/IBattleBotController.h"
#include "battle/units/grenades/BaseGrenadesBattleUnitController.h"
#include "battle/units/grenades/BurstingGrenades.h"
#include "battle/units/grenades/LingeringGrenades.h"
#include "battle/units/kinds/HelicopterBattleUnit.h"
#include "battle/units/kinds/RadioCarBattleUnit.h"
#include "battle/units/kinds/RocketBattleUnit.h"
#include "battle/units/kinds/TurretBattleUnit.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/StateRecords.h"

using engine::Log;

namespace {

using UnitRef = std::shared_ptr<BattleUnitBase>;
using Description = BattleUnitsFactory::Description;
using PlayerRef = BattleUnitsFactory::PlayerRef;

// Logs and yields the null unit in one expression, so a builder can return it directly. The format
// has to refer to the description as {0}.
UnitRef Refuse(const char* format, const Description& buData) {
  Log::Error(Format(format, buData));
  return nullptr;
}

// Values absent from the description count as 0 and don't stop the unit from being built.
DamageableBattleUnit::Durability DurabilityOf(const Description& buData) {
  return {buData.Health.value_or(0), buData.MaxHealth.value_or(0), buData.Armor.value_or(0),
          buData.MaxArmor.value_or(0)};
}

// The server may send either form of a flight, whatever the kind. Empty without any.
TrajectoryBattleUnit::Flight FlightOf(const Description& buData, bool spins) {
  TrajectoryBattleUnit::Flight flight;
  // Transforms win for a spinning unit, points for one that doesn't spin; the other form is used
  // only when the preferred one is absent. With both sent, a spinning grenade reads the transforms
  // and a rocket the points.
  if (buData.MoveTrajectoryTransforms && (spins || !buData.MoveTrajectoryPoints)) {
    for (const auto& point : *buData.MoveTrajectoryTransforms) {
      const engine::Vec3 rotation = Vexil::Utils::UnpackVector3(point.Rotation);
      // An empty rotation marks a flight without spin, so the rotation sent is dropped for units
      // that don't spin.
      flight.push_back({point.Position, spins ? std::optional(rotation) : std::nullopt, point.Timestamp});
    }
  } else if (buData.MoveTrajectoryPoints) {
    for (const auto& point : *buData.MoveTrajectoryPoints) {
      // Points carry no rotation, so even a spinning unit gets a flight without one if the server
      // sent only this form.
      flight.push_back({point.Position, std::nullopt, point.Timestamp});
    }
  }
  return flight;
}

// Shared by the kinds that have both durability and a weapon. Unit must be constructible from
// owner, id, durability, weapon and game data, in that order.
template <class Unit>
UnitRef CreateArmed(const PlayerRef& owner, const Description& buData, IBattleUnitsGameDataProvider& game,
                    const char* withoutWeapon) {
  const std::shared_ptr<BattleWeapon> weapon =
      BattleUnitsFactory::CreateBattleWeaponForBattleUnit(buData.WeaponData, game);
  // Only logged: the unit is still created and receives a null weapon, so its class has to cope
  // with that.
  if (!weapon) {
    Log::Error(Format(withoutWeapon, buData));
  }
  return std::make_shared<Unit>(owner, buData.UnitID, DurabilityOf(buData), weapon, game);
}

UnitRef CreateRocket(const PlayerRef& owner, const Description& buData, IBattleUnitsGameDataProvider& game) {
  const std::shared_ptr<BattleWeapon> weapon =
      BattleUnitsFactory::CreateBattleWeaponForBattleUnit(buData.WeaponData, game);
  // Stricter than CreateArmed: without a weapon there is no rocket at all.
  if (!weapon) {
    return Refuse("[BattleUnitsFactory.CreateRocket] RocketLauncher battle unit doesn't have weapon! buData={0}",
                  buData);
  }
  TrajectoryBattleUnit::Flight flight = FlightOf(buData, false);
  // Has to come before the return below, which moves the flight away and dereferences BlowNormal.
  if (flight.empty() || !buData.BlowNormal) {
    return Refuse("[BattleUnitsFactory.CreateRocket] Rocket has no trajectory or blow normal! buData={0}", buData);
  }
  return std::make_shared<RocketBattleUnit>(owner, buData.UnitID, std::move(flight), *buData.BlowNormal, weapon, game);
}

// Finds the grenade in the owner's own set, so the thrown unit refers to the same object that the
// player holds. Null when the description has no slot or the owner has no grenades controller.
std::shared_ptr<BattleGrenade> ThrownGrenade(const PlayerRef& owner, const Description& buData) {
  if (!buData.GrenadeSlotIndex || !owner->GrenadesCtrl()) {
    return nullptr;
  }
  // The server numbers the slots differently from the client, so the index is converted before the
  // lookup.
  return (*owner->GrenadesCtrl())[BaseGrenadesBattleUnitController::ConvertGrenadeIndexFromServerToClientSlot(
      *buData.GrenadeSlotIndex)];
}

UnitRef CreateGrenade(const PlayerRef& owner, const Description& buData, IBattleUnitsGameDataProvider& game,
                      bool isControlled) {
  const std::shared_ptr<BattleGrenade> grenade = ThrownGrenade(owner, buData);
  if (!grenade) {
    Log::Error(Format("[BattleUnitsFactory.CreateGrenade] grnd is null! GrenadeID={0}, GrenadeSlot={1}, UserID={2}",
                      buData.GrenadeID, buData.GrenadeSlotIndex, owner->UserID()));
    return nullptr;
  }
  // Whether the flight needs rotations depends on the grenade, which is why the grenade is looked
  // up before the flight is read.
  const bool spins = ExplosiveGrenadeBattleUnit::Spins(*grenade);
  // The 0 standing in for a missing time to blow never reaches a unit, because the check below
  // refuses that case. A time that was sent as 0 is accepted. The blow normal stays optional here,
  // unlike for a rocket.
  const GrenadeBattleUnit::Throw thrown{grenade, FlightOf(buData, spins), buData.BlowNormal,
                                        buData.TimeToBlow.value_or(0)};
  if (thrown.Flight.empty() || !buData.TimeToBlow) {
    return Refuse("[BattleUnitsFactory.CreateGrenade] Grenade has no trajectory or time to blow! buData={0}", buData);
  }
  // The grenade's own type picks the class; the description gives only the slot. A new type needs
  // a case here, or its throws are logged and dropped.
  switch (grenade->GType()) {
    case GrenadeType::Explosive:
      return std::make_shared<ExplosiveGrenadeBattleUnit>(owner, buData.UnitID, thrown, game);
    case GrenadeType::Flashbang:
      return std::make_shared<FlashbangGrenadeBattleUnit>(owner, buData.UnitID, thrown, game);
    case GrenadeType::Smoke:
      return std::make_shared<SmokeGrenadeBattleUnit>(owner, buData.UnitID, thrown, game);
    case GrenadeType::Fire:
      return std::make_shared<FireGrenadeBattleUnit>(owner, buData.UnitID, thrown, game);
    case GrenadeType::Toxic:
      return std::make_shared<ToxicGrenadeBattleUnit>(owner, buData.UnitID, thrown, game);
    default:
      Log::Error(Format("[BattleUnitsFactory.CreateGrenade{0}] Unsupported grenade type {1}.",
                        isControlled ? " CONTROL" : "", grenade->GType()));
      return nullptr;
  }
}

// Builds the form that follows the server, even for units this client will run. The isControlled
// flag changes only the text of one log message in CreateGrenade.
UnitRef CreateRemoteForm(const PlayerRef& owner, const Description& buData, IBattleUnitsGameDataProvider& game,
                         bool isControlled) {
  switch (buData.Type) {
    case BattleUnitType::Turret:
      return CreateArmed<TurretBattleUnit>(owner, buData, game,
                                           "[BattleUnitsFactory.CreateTurret] Turret doesn't have weapon! buData={0}");
    case BattleUnitType::Copter:
      return CreateArmed<HelicopterBattleUnit>(
          owner, buData, game, "[BattleUnitsFactory.CreateHelicopter] Helicopter doesn't have weapon! ev={0}");
    case BattleUnitType::Rocket:
      return CreateRocket(owner, buData, game);
    case BattleUnitType::Grenade:
      return CreateGrenade(owner, buData, game, isControlled);
    case BattleUnitType::RadioCar:
      // A missing speed or blow radius becomes 0 rather than a refusal.
      return std::make_shared<RadioCarBattleUnit>(owner, buData.UnitID, DurabilityOf(buData),
                                                  buData.MoveSpeed.value_or(0), buData.BlowRadius.value_or(0), game);
    default:
      Log::Error(Format("[BattleUnitsFactory.Create] Unknown battle unit type '{0}'!", buData.Type));
      return nullptr;
  }
}

}  // namespace

UnitRef BattleUnitsFactory::Create(const PlayerRef& owner, const Description& buData,
                                   IBattleUnitsGameDataProvider& gameDataProvider) const {
  // A virtual call, so BattleUnitsFactoryAI widens the choice without overriding Create.
  const bool isControlled = ShouldUnitBeControlled(owner);
  const UnitRef unit = CreateRemoteForm(owner, buData, gameDataProvider, isControlled);
  // The null test comes first because a refused unit can't be converted.
  return unit && isControlled ? unit->TurnIntoControllable(_creationData) : unit;
}

bool BattleUnitsFactory::ShouldUnitBeControlled(const PlayerRef& owner) const {
  return owner->IsLocalPlayer();
}

std::shared_ptr<BattleWeapon> BattleUnitsFactory::CreateBattleWeaponForBattleUnit(
    const std::optional<engine::Parameters>& wpnData, IBattleUnitsGameDataProvider& gameDataProvider) {
  // No table is an ordinary case and isn't logged here; callers that need a weapon report its
  // absence themselves.
  if (!wpnData) {
    return nullptr;
  }
  // An engine::Error thrown while the table is read or the weapon is built ends here as a null
  // weapon, so one bad description doesn't break the handling of the battle's other units.
  try {
    const auto slot = static_cast<std::uint8_t>(wpnData->Get<int>(TarskWeaponKeys::WeaponSlotID));
    const auto type = static_cast<WeaponType>(wpnData->Get<int>(TarskWeaponKeys::WeaponTypeID));
    // A type that reads as NONE is refused before any weapon is built.
    if (type == WeaponType::NONE) {
      Log::Error("[BattleUnitsFactory.CreateBattleWeaponForBattleUnit] Can't parse weapon type!");
      return nullptr;
    }
    return BattleWeapon::CreateBattleWeapon(
        slot, type, *wpnData,
        {gameDataProvider.BattlePlayersCtrl(), gameDataProvider.PlayersRelationshipsController(),
         gameDataProvider.BattlePlayersLayersManager()});
  } catch (const engine::Error& error) {
    Log::Error(Format("[BattleUnitsFactory.CreateBattleWeaponForBattleUnit] Can't read the weapon! {0}", error.what()));
    return nullptr;
  }
}

// The bot controller is asked only when the owner isn't the local player. It is held by reference
// and must outlive the factory.
bool BattleUnitsFactoryAI::ShouldUnitBeControlled(const PlayerRef& owner) const {
  return BattleUnitsFactory::ShouldUnitBeControlled(owner) || _botCtrl.IsMyBot(owner->ActorID());
}
