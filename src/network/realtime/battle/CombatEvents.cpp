/*
 * Turns the parameter tables of combat events into typed event objects and, for most of them, into
 * a line of text for logs. A constructor wraps its table in a RecordReader and copies the values
 * out by key, with Required for those the event can't do without and Optional for those that may
 * be missing. Most events are flat, but boosters and animation states also come with their values
 * in an inner Data table. The objects share no state, and ToText only reads what the constructor
 * stored.
 */
#include "network/realtime/battle/CombatEvents.h"

#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Vexil::Network::Nexar::Battle::Event {

using engine::Parameters;
using engine::Table;
using ::Vexil::Network::Nexar::Battle::RecordReader;

// The keys come from three enums but are looked up in one table, so their numbers must not
// collide. Start, Launch, Targets and Crit may be missing, so code that handles a shot can't count
// on a target.
ShotEvent::ShotEvent(const Parameters& parameters) {
  using Key = TarskTransformKeys;
  const RecordReader from(this, parameters);
  from.Required(TarskEventKey::ActorNr, ActorNr);
  from.Required(Key::Position, Position);
  const int packed = from.Get<int>(Key::Rotation);
  // The three angles are packed into one int, a byte each, with x lowest. For 0x0A5A14 the low
  // byte gives x = 20, the next y = 90 and the third z = 10. The masks keep each part between 0
  // and 255 even when the int is negative, and the top byte is ignored.
  Rotation = engine::Vec3(packed & 0xFF, packed >> 8 & 0xFF, packed >> 16 & 0xFF);
  from.Optional(Key::Start, Start);
  from.Required(TarskParameterKeys::WeaponType, WeaponType);
  from.Optional(Key::Launch, Launch);
  from.Optional(TarskParameterKeys::Targets, Targets);
  from.Optional(Key::CriticalHit, Crit);
}
std::string ShotEvent::ToText() const {
  std::string text =
      Format("[ShotEvent] ActorNr:{0} Position:{1} Rotation:{2} Start:{3} WeaponType:{4} Launch:{5} Crit:{6}\n",
             ActorNr, Position, Rotation, Start, static_cast<int>(WeaponType), Launch, Crit);
  // A shot without targets gets no heading, while a list that is present but empty prints the
  // heading alone. The number before the arrow is the position in the list, from 0, and not an
  // actor.
  if (Targets) {
    text += "Targets:\n";
    for (std::size_t i = 0; i < Targets->size(); ++i) {
      text += Format("\t{0}=>{1}\n", i, (*Targets)[i]);
    }
  }
  return text;
}

SpecialShotEvent::SpecialShotEvent(const Parameters& parameters) {
  using Key = Keys::SpecialShot;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::WeaponType, WpnType);
}

// Only the target and the kind of impact are required. The amounts are optional, so an impact may
// come without any damage figures.
ImpactEvent::ImpactEvent(const Parameters& parameters) {
  using Key = TarskParameterKeys;
  const RecordReader from(this, parameters);
  from.Required(Key::TargetID, TargetId);
  // The explicit argument makes the reader ask for a byte instead of deducing the type from the
  // field.
  from.Required<std::uint8_t>(Key::ImpactType, ImpactType);
  // The next two keys speak of the killer, but their values are stored, and printed by ToText, as
  // the damage to health and energy.
  from.Optional(Key::KillerHealth, HealthDamage);
  from.Optional(Key::KillerEnergy, EnergyDamage);
  from.Optional(Key::ImpactValue, ImpactValue);
}
std::string ImpactEvent::ToText() const {
  return Format("[ImpactEvent]: TargetId:{0} ImpactType:{1} HealthDamage:{2} EnergyDamage:{3}, ImpactValue:{4}",
                TargetId, static_cast<int>(ImpactType), HealthDamage, EnergyDamage, ImpactValue);
}

// Two key enums address the same table, so a key added to either must not reuse a number of the
// other. The finishing time and the data of an interrupted reload are optional.
SwitchWeaponEvent::SwitchWeaponEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(NetworkWeaponKey::ActorID, ActorID);
  from.Required(NetworkWeaponKey::WeaponSlotIndex, WpnSlotIndexToSelect);
  from.Optional(Keys::SwitchWeaponEvent::WhenSwitchingWillFinish, WhenSwitchingWillFinish);
  from.Optional(Keys::SwitchWeaponEvent::InterruptedReloadingWpnData, InterruptedReloadingWpnData);
}
std::string SwitchWeaponEvent::ToText() const {
  return Format(
      "[SwitchWeaponEvent] ActorID={0}, WpnSlotIndexToSelect={1}, WhenSwitchingWillFinish={2}, "
      "InterruptedReloadingWpnData={3}",
      ActorID, WpnSlotIndexToSelect, WhenSwitchingWillFinish, InterruptedReloadingWpnData);
}

ReloadWeaponEvent::ReloadWeaponEvent(const Parameters& parameters) {
  using Key = Keys::ReloadWeapon;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::WeaponID, WeaponID);
}
std::string ReloadWeaponEvent::ToText() const {
  return Format("[ReloadWeaponEvent] ActorID:{0}, WeaponID:{1}.", ActorID, WeaponID);
}

DropWeaponEvent::DropWeaponEvent(const Parameters& parameters) {
  using Key = Keys::DropWeapon;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::DropData, DropData);
}
// Prints the number of entries in DropData and not the entries themselves.
std::string DropWeaponEvent::ToText() const {
  return Format("[DropWeaponEvent] ActorID={0}, DropData.Count={1}", ActorID, CountOf(DropData, ""));
}

// DropID tells which dropped weapon was taken, and WpnData describes it. ToText leaves WpnData
// out, so the log shows who took which drop but not what the weapon was.
PickDroppedWeaponEvent::PickDroppedWeaponEvent(const Parameters& parameters) {
  using Key = Keys::PickDroppedWeapon;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::DropID, DropID);
  from.Required(Key::PickedWeaponData, WpnData);
}
std::string PickDroppedWeaponEvent::ToText() const {
  return Format("[PickDroppedWeaponEvent] DropID={0}, ActorID={1}", DropID, ActorID);
}

// Unlike PickDroppedWeaponEvent this has no DropID, so it can't be matched to a drop. The ammo
// counts are optional, and a missing count must be told apart from a count of 0.
PickWeaponEvent::PickWeaponEvent(const Parameters& parameters) {
  using Key = Keys::PickWeapon;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorID);
  from.Required(Key::WpnData, WpnData);
  from.Optional(Key::WhenPickingWillFinish, WhenPickingWillFinish);
  from.Optional(Key::InterruptedReloadingWpnData, InterruptedReloadingWpnData);
  from.Optional(Key::LoadedAmmo, LoadedAmmo);
  from.Optional(Key::ReservedAmmo, ReservedAmmo);
}
std::string PickWeaponEvent::ToText() const {
  return Format(
      "[PickWeaponEvent] ActorID={0}, WpnData.Count={1}, LoadedAmmo={2}, ReservedAmmo={3}, WhenPickingWillFinish={4}, "
      "InterruptedReloadingWpnData={5}",
      ActorID, CountOf(WpnData, ""), LoadedAmmo, ReservedAmmo, WhenPickingWillFinish, InterruptedReloadingWpnData);
}

// Both lists are optional, so either may be missing without the other. ToText prints the count of
// each, also for PickedWeaponsData, whose label doesn't say so.
DroppedPickedWeaponsStateEvent::DroppedPickedWeaponsStateEvent(const Parameters& parameters) {
  using Key = Keys::DroppedPickedWeaponsState;
  const RecordReader from(this, parameters);
  from.Optional(Key::DroppedWeaponsData, DroppedWeaponsData);
  from.Optional(Key::PickedWeaponsData, PickedWeaponsData);
}
std::string DroppedPickedWeaponsStateEvent::ToText() const {
  return Format("DroppedWeaponsData.Count={0}, PickedWeaponsData={1}", CountOf(DroppedWeaponsData, ""),
                CountOf(PickedWeaponsData, ""));
}

// Reads two layouts: a flat one with the actor at the top level, and one with a Data table that
// may name the actor again.
ActivateBoosterEvent::ActivateBoosterEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  if (!parameters.Has(TarskEventKey::Data)) {
    from.Required(TarskEventKey::ActorNr, ActorNr);
    return;
  }
  // The outer actor is read first so that it serves as the fallback. With 3 outside and 7 under
  // ActorID in Data, the second read replaces 3 and ActorNr ends as 7. Swapping the two reads
  // would let the outer value win.
  from.Required<int>(TarskEventKey::ActorNr, ActorNr);
  if (const Table* data = from.Find<Table>(TarskEventKey::Data)) {
    RecordReader(this, *data).Optional<int>(TarskBoosterKeys::ActorID, ActorNr);
  }
}
std::string ActivateBoosterEvent::ToText() const {
  return Format("[ActivateBoosterEvent]: ActorNr:{0}", ActorNr);
}

// The killstreak is named by its slot index, as in ActivateKillstreakEvent, so the two can be
// matched by actor and slot.
LaunchKillstreakEvent::LaunchKillstreakEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(NetworkKillstrikeKey::ActorID, ActorID);
  from.Required(NetworkKillstrikeKey::Index, KillstreakSlotIndex);
}
std::string LaunchKillstreakEvent::ToText() const {
  return Format("[LaunchKillstreakEvent] ActorID={0}, KillstreakSlotIndex={1}", ActorID, KillstreakSlotIndex);
}

// The finishing time is optional, so not every activation tells when the killstreak ends.
ActivateKillstreakEvent::ActivateKillstreakEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(NetworkKillstrikeKey::ActorID, ActorID);
  from.Required(NetworkKillstrikeKey::Index, KillstreakSlotIndex);
  from.Optional(NetworkKillstrikeKey::TimeOfFinishingMSec, TimeOfFinishingMSec);
}
std::string ActivateKillstreakEvent::ToText() const {
  return Format("[ActivateKillstreakEvent] ActorID={0}, TimeOfFinishingMSec={1}, KillstreakSlotIndex={2}", ActorID,
                TimeOfFinishingMSec, KillstreakSlotIndex);
}

// Names the killstreak by its type and not by its slot, unlike the launch and activate events.
// Matching it to those takes a mapping from slot to type.
FinishKillstreakEvent::FinishKillstreakEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(NetworkKillstrikeKey::ActorID, ActorID);
  from.Required(NetworkKillstrikeKey::KillstreakType, KillstreakType);
}
std::string FinishKillstreakEvent::ToText() const {
  return Format("[FinishKillstreakEvent] ActorID={0}, KillstreakType={1}", ActorID, KillstreakType);
}

// Carries no actor, only the amount to add, so whoever handles it must know whose scores are
// meant.
IncreaseKillstreakScoresByTimeEvent::IncreaseKillstreakScoresByTimeEvent(const Parameters& parameters) {
  RecordReader(this, parameters).Required(Keys::IncreaseKillstreakScoresByTime::ScoresToAdd, ScoresToAdd);
}
std::string IncreaseKillstreakScoresByTimeEvent::ToText() const {
  return Format("[IncreaseKillstreakScoresByTimeEvent] ScoresToAdd={0}", ScoresToAdd);
}

// The value under ActorID is kept as ActorNr, and the grenade is named by its slot, not by a unit
// id.
LaunchGrenadeBattleUnitEvent::LaunchGrenadeBattleUnitEvent(const Parameters& parameters) {
  using Key = Keys::LaunchGrenadeBattleUnit;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorNr);
  from.Required(Key::GrenadeSlotIndex, GrenadeSlotIndex);
}
std::string LaunchGrenadeBattleUnitEvent::ToText() const {
  return Format("[LaunchGrenadeBattleUnitEvent] GrenadeSlotIndex={0}, ActorNr={1}", GrenadeSlotIndex, ActorNr);
}

// Position and rotation are optional on their own, so a move may bring one, both or neither. The
// timestamp is required in each case.
BattleUnitMoveEvent::BattleUnitMoveEvent(const Parameters& parameters) {
  using Key = BattleUnitParametrKeys;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorNr);
  from.Required(Key::UnitID, UnitID);
  from.Optional(Key::CurrentUnitPosition, Position);
  // The packed int has no initial value, so it may be used only inside this branch, once Optional
  // has reported that it filled it. Without the key Rotation is left as it was.
  if (int packed; from.Optional(Key::CurrentUnitRotation, packed)) {
    Rotation = Utils::UnpackVector3(packed);
  }
  from.Required(Key::MoveTimestamp, Timestamp);
}
std::string BattleUnitMoveEvent::ToText() const {
  return Format("[BattleUnitMoveEvent]: ActorNr:{0} UnitID:{1} Position:{2} Rotation:{3} Timestamp:{4}", ActorNr,
                UnitID, Position, Rotation, Timestamp);
}

// The origin, the hit point and its normal are all required, while the target is optional: a shot
// may hit a place without hitting a target.
BattleUnitShotEvent::BattleUnitShotEvent(const Parameters& parameters) {
  using Key = BattleUnitParametrKeys;
  const RecordReader from(this, parameters);
  from.Required(Key::UnitID, UnitID);
  from.Required(Key::ShotOrigin, ShotOrigin);
  from.Required(Key::ShotHitPoint, HitPoint);
  from.Required(Key::ShotHitNormal, HitNormal);
  from.Required(Key::ShotWeaponType, WeaponType);
  from.Optional(Key::ShotTarget, ShotTarget);
  from.Required(Key::ActorID, ActorNr);
}
std::string BattleUnitShotEvent::ToText() const {
  return Format(
      "[BattleUnitShotEvent] UnitID={0}, ShotOrigin={1}, HitPoint={2}, HitNormal={3}, WeaponType={4}, ShotTarget={5}, "
      "ActorNr={6}",
      UnitID, ShotOrigin, HitPoint, HitNormal, WeaponType, ShotTarget, ActorNr);
}

// A blow has one hit point but may list several targets or none. NextTimeToBlow is optional too,
// and ToText doesn't print it, so look at the field itself when timing matters.
BattleUnitBlowEvent::BattleUnitBlowEvent(const Parameters& parameters) {
  using Key = Keys::BattleUnitBlow;
  const RecordReader from(this, parameters);
  from.Required(Key::ActorID, ActorNr);
  from.Required(Key::UnitID, UnitID);
  from.Required(Key::HitPoint, HitPoint);
  from.Optional(Key::ShotTargets, ShotTargets);
  from.Optional(Key::NextTimeToBlow, NextTimeToBlow);
}
std::string BattleUnitBlowEvent::ToText() const {
  return Format("[BattleUnitBlowEvent] UnitID={0}, HitPoint={1}, ShotTarget.Length={2}, ActorNr={3}", UnitID, HitPoint,
                CountOf(ShotTargets, ""), ActorNr);
}

// The unit id and the reason come from different key enums but the same table. The reason is read
// as a byte and may be missing, so a handler must cope with a destroyed unit without one.
BattleUnitDestroyedEvent::BattleUnitDestroyedEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(BattleUnitParametrKeys::UnitID, UnitID);
  from.Optional<std::uint8_t>(Keys::BattleUnitDestroyed::DestroyReason, DestroyReason);
}
std::string BattleUnitDestroyedEvent::ToText() const {
  return Format("[BattleUnitDestroyedEvent] UnitID={0}, DestroyReason={1}", UnitID, DestroyReason);
}

// Brings nothing but the unit id. A removal has no reason, in contrast to
// BattleUnitDestroyedEvent.
BattleUnitRemovedEvent::BattleUnitRemovedEvent(const Parameters& parameters) {
  RecordReader(this, parameters).Required(BattleUnitParametrKeys::UnitID, UnitID);
}
std::string BattleUnitRemovedEvent::ToText() const {
  return Format("[BattleUnitRemovedEvent] UnitID={0}", UnitID);
}

// Reads two layouts whose keys differ. Without Data the state and time are at the top level under
// the AnimateState keys; with it they are in the inner table under TarskParameterKeys. A change to
// one layout doesn't carry over to the other.
AnimationStateEvent::AnimationStateEvent(const Parameters& parameters) {
  using Key = TarskParameterKeys;
  const RecordReader from(this, parameters);
  if (!parameters.Has(TarskEventKey::Data)) {
    from.Required(TarskEventKey::ActorNr, ActorNr);
    from.Required(Keys::AnimateState::State, State);
    from.Required(Keys::AnimateState::TimeStamp, TimeStamp);
    return;
  }
  const RecordReader fromData(this, from.Get<Table>(TarskEventKey::Data));
  // The inner actor wins, and the outer one is read only when the inner is missing. With 7 in Data
  // and 3 outside the result is 7, and 3 is never looked at. Here the outer actor is thus required
  // only as a fallback, whereas ActivateBoosterEvent requires it in both layouts.
  if (!fromData.Optional<int>(Key::ActorID, ActorNr)) {
    from.Required<int>(TarskEventKey::ActorNr, ActorNr);
  }
  // The time is asked for as a 64-bit integer in this layout, whatever the field's own type, while
  // the flat layout leaves the type to the reader.
  fromData.Required<std::int64_t>(Key::TimeStamp, TimeStamp);
  fromData.Required(Key::AnimationState, State);
}
std::string AnimationStateEvent::ToText() const {
  return Format("[AnimationStateEvent] ActorNr:{0} State:{1} TimeStamp:{2} ", ActorNr, State, TimeStamp);
}

// Type says how Data is to be understood, so both are required. Data is stored without being
// interpreted here.
DebugEvent::DebugEvent(const Parameters& parameters) {
  const RecordReader from(this, parameters);
  from.Required(TarskDebugOperationKeys::DebugOperationType, Type);
  from.Required(TarskDebugOperationKeys::DebugOperationData, Data);
}

}  // namespace Vexil::Network::Nexar::Battle::Event
