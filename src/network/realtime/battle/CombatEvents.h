/*
 * Holds one battle event per record, as typed fields instead of a table of keyed values. A
 * constructor takes the parameters of the event, and the fields are then read directly, with
 * ToText for a log line where a record has one. An optional field keeps "not sent" apart from a
 * real zero or an empty list, so test it before use. The other fields start from the defaults
 * written here. Tables that are kept as engine::Parameters still have to be read by key.
 */
#pragma once

#include <optional>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "network/realtime/battle/Codes.h"
#include "network/realtime/battle/ShotTarget.h"
#include "network/realtime/battle/StateRecords.h"

// What the battle server tells about fights and equipment. Each record is read from the parameters of its event. Times
// are milliseconds of the battle server.
namespace Vexil::Network::Nexar::Battle::Event {

// Comes to the shooter too.
struct ShotEvent {
  explicit ShotEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;
  engine::Vec3 Position;
  // On a linear scale 0 stands for -1, 127 for 0 and 254 for 1, so a part is turned back with v /
  // 127 - 1.
  engine::Vec3 Rotation;  // a direction whose parts run from 0 to 254 instead of -1 to 1
  // Empty differs from a start at the zero point of the map.
  std::optional<engine::Vec3> Start;
  ::WeaponType WeaponType = ::WeaponType::NONE;
  std::optional<std::uint8_t> Launch;  // one of the LaunchModes
  // No list and a list without entries are two different states.
  std::optional<std::vector<ShotTarget>> Targets;
  std::optional<bool> Crit;

  std::string ToText() const;
};

struct SpecialShotEvent {
  explicit SpecialShotEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  // The field isn't called WeaponType like the type, so the type needs no leading :: here. A field
  // of the same name would hide it.
  WeaponType WpnType = WeaponType::NONE;
};

// A fire, a poison and the like reaches somebody.
struct ImpactEvent {
  explicit ImpactEvent(const engine::Parameters& parameters);

  std::uint8_t TargetId = 0;
  ::ImpactType ImpactType = ::ImpactType::None;
  // Signed 16 bits, so at most 32767. Empty means that no number was given, which isn't the same
  // as 0 damage.
  std::optional<std::int16_t> HealthDamage;
  std::optional<std::int16_t> EnergyDamage;  // to the armour
  std::optional<std::uint8_t> ImpactValue;

  std::string ToText() const;
};

struct SwitchWeaponEvent {
  explicit SwitchWeaponEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  std::uint8_t WpnSlotIndexToSelect = 0;
  // A point in time, not a duration. The event has it under key 3, where the tables of
  // NetworkWeaponKey have the start of the switch, so the keys of the two can't be swapped.
  std::optional<int> WhenSwitchingWillFinish;
  // The ammo of a weapon whose reloading the switch cut short. The event has a single key for it,
  // while the answer to the operation may also spread it over three.
  std::optional<WeaponAmmoData> InterruptedReloadingWpnData;

  std::string ToText() const;
};

struct ReloadWeaponEvent {
  explicit ReloadWeaponEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  int WeaponID = 0;

  std::string ToText() const;
};

struct DropWeaponEvent {
  explicit DropWeaponEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  // Kept as a table, with the keys of Keys::DroppedWeapon. In the operation the same key 1 holds
  // the direction of the drop instead.
  std::optional<engine::Parameters> DropData;

  std::string ToText() const;
};

struct PickDroppedWeaponEvent {
  explicit PickDroppedWeaponEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  std::uint8_t DropID = 0;
  std::optional<engine::Parameters> WpnData;

  std::string ToText() const;
};

struct PickWeaponEvent {
  explicit PickWeaponEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  std::optional<engine::Parameters> WpnData;
  // A point in time, like WhenSwitchingWillFinish.
  std::optional<int> WhenPickingWillFinish;
  std::optional<WeaponAmmoData> InterruptedReloadingWpnData;
  std::optional<std::int16_t> LoadedAmmo;
  std::optional<std::int16_t> ReservedAmmo;

  std::string ToText() const;
};

// All weapons that lie on the map or were picked up, for a client that joins.
struct DroppedPickedWeaponsStateEvent {
  explicit DroppedPickedWeaponsStateEvent(const engine::Parameters& parameters);

  std::optional<engine::Parameters> DroppedWeaponsData;
  std::optional<engine::Parameters> PickedWeaponsData;

  std::string ToText() const;
};

struct ActivateBoosterEvent {
  explicit ActivateBoosterEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;

  std::string ToText() const;
};

struct LaunchKillstreakEvent {
  explicit LaunchKillstreakEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  std::uint8_t KillstreakSlotIndex = 0;

  std::string ToText() const;
};

struct ActivateKillstreakEvent {
  explicit ActivateKillstreakEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  std::uint8_t KillstreakSlotIndex = 0;
  // The moment when the killstreak ends, not how long it lasts.
  std::optional<int> TimeOfFinishingMSec;

  std::string ToText() const;
};

// Names the killstreak by its type, while launching and activating name it by its slot. Code that
// follows one killstreak through all three has to match type and slot itself.
struct FinishKillstreakEvent {
  explicit FinishKillstreakEvent(const engine::Parameters& parameters);

  std::uint8_t ActorID = 0;
  KillStreakType KillstreakType = KillStreakType::None;

  std::string ToText() const;
};

struct IncreaseKillstreakScoresByTimeEvent {
  explicit IncreaseKillstreakScoresByTimeEvent(const engine::Parameters& parameters);

  // An amount to add, not a new total. The record has no actor.
  std::int16_t ScoresToAdd = 0;

  std::string ToText() const;
};

struct LaunchGrenadeBattleUnitEvent {
  explicit LaunchGrenadeBattleUnitEvent(const engine::Parameters& parameters);

  // So 0 here is the client's slot 1, and 1 is its slot 2.
  std::uint8_t GrenadeSlotIndex = 0;  // the server counts from 0, the client's slots from 1
  std::uint8_t ActorNr = 0;

  std::string ToText() const;
};

// Inherits the fields and constructors of the data contract and adds nothing. The separate type
// lets the event be told from other uses of the same table.
struct BattleUnitAddedEvent : DataContract::BattleUnitDataContract {
  using BattleUnitDataContract::BattleUnitDataContract;
};

struct BattleUnitMoveEvent {
  explicit BattleUnitMoveEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;
  std::uint8_t UnitID = 0;
  // Position and rotation are optional separately, so a handler can't take one for granted because
  // the other is there.
  std::optional<engine::Vec3> Position;
  // Not the 0 to 254 scale of ShotEvent::Rotation.
  std::optional<engine::Vec3> Rotation;  // whole degrees
  int Timestamp = 0;

  std::string ToText() const;
};

struct BattleUnitShotEvent {
  explicit BattleUnitShotEvent(const engine::Parameters& parameters);

  std::uint8_t UnitID = 0;
  engine::Vec3 ShotOrigin;
  engine::Vec3 HitPoint;
  engine::Vec3 HitNormal;
  ::WeaponType WeaponType = ::WeaponType::NONE;
  // One target at most, while a blow has a list of them.
  std::optional<BattleUnitShotTarget> ShotTarget;
  std::uint8_t ActorNr = 0;

  std::string ToText() const;
};

// A battle unit exploded.
struct BattleUnitBlowEvent {
  explicit BattleUnitBlowEvent(const engine::Parameters& parameters);

  std::uint8_t UnitID = 0;
  engine::Vec3 HitPoint;  // the centre
  std::optional<std::vector<BattleUnitShotTarget>> ShotTargets;
  // Set when another explosion is announced, so a blow alone doesn't mean that the unit is gone.
  std::optional<int> NextTimeToBlow;
  std::uint8_t ActorNr = 0;

  std::string ToText() const;
};

struct BattleUnitDestroyedEvent {
  explicit BattleUnitDestroyedEvent(const engine::Parameters& parameters);

  std::uint8_t UnitID = 0;
  ::DestroyReason DestroyReason = ::DestroyReason::None;

  std::string ToText() const;
};

struct BattleUnitRemovedEvent {
  explicit BattleUnitRemovedEvent(const engine::Parameters& parameters);

  std::uint8_t UnitID = 0;

  std::string ToText() const;
};

struct AnimationStateEvent {
  explicit AnimationStateEvent(const engine::Parameters& parameters);

  std::uint8_t ActorNr = 0;
  std::uint8_t State = 0;
  int TimeStamp = 0;

  std::string ToText() const;
};

struct DebugEvent {
  explicit DebugEvent(const engine::Parameters& parameters);

  DebugOperationType Type = DebugOperationType::None;
  // What the keys mean depends on Type. For the scores added for all, they are those of
  // Keys::AddedKillstreakScoresForAll.
  std::optional<engine::Parameters> Data;
};

}  // namespace Vexil::Network::Nexar::Battle::Event
