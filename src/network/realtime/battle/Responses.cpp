/*
 * Turns the answers to battle operations into records. A constructor reads values by key through a
 * RecordReader, and most constructors also call Succeeds, which sets IsSuccessful and logs a
 * refusal. The order of the lines matters: what is read before that call is filled for refused
 * answers too, while what follows an early return is filled for accepted ones alone. An absent
 * required key throws out of the constructor, and an absent optional key leaves the field at its
 * default. The ToText functions give log lines, some of which show a count or leave a field out.
 */
#include "network/realtime/battle/Responses.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

namespace Vexil::Network::Nexar::Battle::Operations {

using engine::OperationResponse;
using engine::Parameters;
using engine::Table;

namespace {

// An answer without parameters reads as an empty table: optional fields stay as they are and a
// required one throws KeyMissing. NONE is static because a reference to it is returned and
// RecordReader keeps that reference, so a local table would be gone by the first read.
const Parameters& ParametersOf(const OperationResponse& response) {
  static const Parameters NONE;
  return response.Parameters ? *response.Parameters : NONE;
}

// Fills IsSuccessful, and logs a refusal.
template <class Record>
bool Succeeds(Record* record, const OperationResponse& response) {
  // Any code but 0 is a refusal.
  record->IsSuccessful = response.ReturnCode == 0;
  if (!record->IsSuccessful) {
    engine::Log::Error(Format("{0} invalid response returnCode:{1} msg:{2}", NameOfRecord(typeid(Record)),
                              response.ReturnCode, response.DebugMessage));
  }
  // Callers that have more to read return early on false. Those that call this last ignore the
  // result.
  return record->IsSuccessful;
}

// The value alone, masked where a table would mask it.
std::string TextUnder(std::uint8_t key, const engine::Value& value) {
  // A table of one entry is printed so that the masking, which goes by the key, applies to this
  // value as well.
  const std::string text = Parameters{{key, value}}.ToText();
  // Cuts the value out between the first space and the closing character. In a text shaped like
  // "{5= abc}" the space is at 3, so begin is 4, and 8 - 4 - 1 = 3 characters remain: "abc".
  // Without a space, npos + 1 wraps to 0 and only the last character is dropped.
  const std::size_t begin = text.find(' ') + 1;
  return text.substr(begin, text.size() - begin - 1);
}

}  // namespace

ActivateBoosterResponse::ActivateBoosterResponse(const OperationResponse& response) {
  using Key = TarskBoosterKeys;
  // The reader takes this only for its type, which names the record in errors.
  const RecordReader from(this, ParametersOf(response));
  // Read before the check, so that a refusal still tells which bot it concerns. A player's own
  // answer has no such key.
  from.Optional(Key::ActorID, BotActorNr);
  if (!Succeeds(this, response)) {
    return;
  }
  from.Required(Key::BoosterId, BoosterId);
  from.Optional(Key::BoosterUsedCount, BoosterUsedCount);
}
std::string ActivateBoosterResponse::ToText() const {
  return Format("[ActivateBoosterResponse] BoosterId:{0}, BoosterUsedCount:{1}, BotActorNr:{2}", BoosterId,
                BoosterUsedCount, BotActorNr);
}

ActivateKillstreakResponse::ActivateKillstreakResponse(const OperationResponse& response) {
  using Key = NetworkKillstrikeKey;
  const RecordReader from(this, ParametersOf(response));
  from.Optional(Key::ActorID, BotActorID);
  if (!Succeeds(this, response)) {
    return;
  }
  from.Required(Key::Index, KillstreakSlotIndex);
  from.Optional(Key::TimeOfFinishingMSec, TimeOfFinishing);
  // From another enumeration than the keys above: the rewards are under 2 here, not under the 100
  // of NetworkKillstrikeKey::Rewards.
  from.Optional(Keys::ActivateKillstreakResponse::Rewards, Rewards);
}
std::string ActivateKillstreakResponse::ToText() const {
  return Format("[ActivateKillstreakResponse] KillstreakSlotIndex={0}, BotActorID={1}, TimeOfFinishing={2}",
                KillstreakSlotIndex, BotActorID, TimeOfFinishing);
}

// Doesn't use Succeeds: nothing is logged here, and the code and message are kept in the record
// for the caller. A missing message becomes an empty text.
LaunchKillstreakResponse::LaunchKillstreakResponse(const OperationResponse& response)
    : IsSuccessful(response.ReturnCode == 0),
      ResponseReturnCode(response.ReturnCode),
      DebugMessage(response.DebugMessage.value_or("")) {
  const RecordReader from(this, ParametersOf(response));
  // Required for a refusal too, so an answer without the slot throws whatever its code is.
  from.Required(NetworkKillstrikeKey::Index, KillstreakSlotIndex);
  from.Optional(NetworkKillstrikeKey::ActorID, BotActorID);
}
std::string LaunchKillstreakResponse::ToText() const {
  return Format("[LaunchKillstreakResponse] KillstreakSlotIndex={0}, BotActorID={1}", KillstreakSlotIndex, BotActorID);
}

// Checks before it reads anything, so a refusal may come without parameters, and then the type and
// the bot keep their defaults.
FinishKillstreakResponse::FinishKillstreakResponse(const OperationResponse& response) {
  if (!Succeeds(this, response)) {
    return;
  }
  const RecordReader from(this, ParametersOf(response));
  from.Required(NetworkKillstrikeKey::KillstreakType, KillstreakType);
  from.Optional(NetworkKillstrikeKey::ActorID, BotActorID);
}
std::string FinishKillstreakResponse::ToText() const {
  return Format("[FinishKillstreakResponse] KillstreakType={0}, BotActorID={1}", KillstreakType, BotActorID);
}

LaunchGrenadeBattleUnitResponse::LaunchGrenadeBattleUnitResponse(const OperationResponse& response) {
  using Key = Keys::LaunchGrenadeBattleUnit;
  const RecordReader from(this, ParametersOf(response));
  // Read ahead of the check, so that a refused launch names its slot as well. If the key is
  // absent, the constructor throws before a refusal is logged.
  from.Required(Key::GrenadeSlotIndex, GrenadeSlotIndex);
  from.Optional(Key::ActorID, BotActorNr);
  // Nothing is left to read, so the result isn't needed. The call still sets IsSuccessful.
  Succeeds(this, response);
}
std::string LaunchGrenadeBattleUnitResponse::ToText() const {
  return Format("[LaunchGrenadeBattleUnitResponse] GrenadeSlotIndex={0}, BotActorNr={1}", GrenadeSlotIndex, BotActorNr);
}

ThrowGrenadeBattleUnitResponse::ThrowGrenadeBattleUnitResponse(const OperationResponse& response) {
  using Key = Keys::ThrowGrenadeBattleUnit;
  const RecordReader from(this, ParametersOf(response));
  // In this table key 1 is the grenade and key 2 the slot, while in the launch table key 1 is the
  // slot. Both keys are required of refusals too.
  from.Required(Key::GrenadeID, GrenadeID);
  from.Required(Key::GrenadeSlotIndex, GrenadeSlotIndex);
  from.Optional(Key::GrenadeUsedCount, GrenadeUsedCount);
  from.Optional(Key::ActorID, BotActorNr);
  Succeeds(this, response);
}
std::string ThrowGrenadeBattleUnitResponse::ToText() const {
  return Format("[ThrowGrenadeBattleUnitResponse] GrenadeSlotIndex={0}, GrenadeUsedCount={1}, BotActorNr={2}",
                GrenadeSlotIndex, GrenadeUsedCount, BotActorNr);
}

SwitchWeaponResponse::SwitchWeaponResponse(const OperationResponse& response) {
  using Key = NetworkWeaponKey;
  const RecordReader from(this, ParametersOf(response));
  from.Optional(Key::ActorID, BotActorID);
  if (!Succeeds(this, response)) {
    return;
  }
  from.Required(Key::WeaponSlotIndex, WpnSlotIndexToSelect);
  from.Optional(Key::WeaponID, WpnIDToRevert);
  // Key 4, the end of the switch. Key 3 of the same table is its start.
  from.Optional(Key::TimeWhenSwitchingWillBeFinished, WhenSwitchingWillFinish);
  using Ammo = Keys::SwitchWeaponResponse;
  // A local copy, so that a partly filled set of values never reaches the record.
  WeaponAmmoData ammo;
  // The interrupted reload comes either whole under key 9 or as three values under 6, 7 and 8. Key
  // 9 wins: Optional answers true once the key is there, even with null, and the three aren't
  // looked at. Otherwise all three must be present. With 6 and 7 but no 8, the chain ends false
  // and the field stays empty.
  if (!from.Optional(Ammo::InterruptedReloadingWpnData, InterruptedReloadingWpnData) &&
      from.Optional(Ammo::InterruptedWpnID, ammo.WpnID) && from.Optional(Ammo::LoadedAmmo, ammo.LoadedAmmo) &&
      from.Optional(Ammo::ReservedAmmo, ammo.ReservedAmmo)) {
    InterruptedReloadingWpnData = ammo;
  }
}
std::string SwitchWeaponResponse::ToText() const {
  return Format(
      "[SwitchWeaponResponse] WpnSlotIndexToSelect={0}, WpnIDToRevert={1}, WhenSwitchingWillFinish={2}, "
      "BotActorID={3}, InterruptedReloadingWpnData={4}",
      WpnSlotIndexToSelect, WpnIDToRevert, WhenSwitchingWillFinish, BotActorID, InterruptedReloadingWpnData);
}

ReloadWeaponResponse::ReloadWeaponResponse(const OperationResponse& response) {
  using Key = Keys::ReloadWeapon;
  const RecordReader from(this, ParametersOf(response));
  from.Optional(Key::ActorID, BotActorID);
  if (!Succeeds(this, response)) {
    return;
  }
  from.Required(Key::WeaponID, WeaponID);
  // Shares key 2 with the start time of the operation. In an answer the number is the end of the
  // reload.
  from.Optional(Key::TimeWhenReloadingWillBeFinished, TimeWhenReloadingWillBeFinished);
  from.Optional(Key::LoadedAmmo, LoadedAmmo);
  from.Optional(Key::ReservedAmmo, ReservedAmmo);
}
std::string ReloadWeaponResponse::ToText() const {
  return Format(
      "[ReloadWeaponResponse] WeaponID={0}, TimeWhenReloadingWillBeFinished={1}, LoadedAmmo={2}, ReservedAmmo={3}, "
      "BotActorID={4}",
      WeaponID, TimeWhenReloadingWillBeFinished, LoadedAmmo, ReservedAmmo, BotActorID);
}

DropWeaponResponse::DropWeaponResponse(const OperationResponse& response) {
  using Key = Keys::DropWeapon;
  if (!Succeeds(this, response)) {
    return;
  }
  const RecordReader from(this, ParametersOf(response));
  // Read after the check here, so a refused drop doesn't tell the bot.
  from.Optional(Key::ActorID, BotActorID);
  // Required asks for the key, not for content: the field is optional, so a null under the key is
  // accepted and leaves it empty.
  from.Required(Key::DropData, DropData);
}
// Gives the number of entries instead of the table, and an empty text instead of "null" when there
// is none.
std::string DropWeaponResponse::ToText() const {
  return Format("[DropWeaponResponse] BotActorID={0}, WeaponData.Count={1}", BotActorID, CountOf(DropData, ""));
}

PickDroppedWeaponResponse::PickDroppedWeaponResponse(const OperationResponse& response) {
  using Key = Keys::PickDroppedWeapon;
  const RecordReader from(this, ParametersOf(response));
  from.Optional(Key::ActorID, BotActorID);
  // A refusal has to name the drop too, so that the caller knows which pick failed. Weapon and
  // ammo are read after the check.
  from.Required(Key::DropID, DropID);
  if (!Succeeds(this, response)) {
    return;
  }
  from.Optional(Key::PickedWeaponData, PickedWeaponData);
  from.Optional(Key::LoadedAmmo, LoadedAmmo);
  from.Optional(Key::ReservedAmmo, ReservedAmmo);
}
std::string PickDroppedWeaponResponse::ToText() const {
  return Format(
      "[PickDroppedWeaponResponse] DropID={0}, PickedWeaponData.Count={1}, LoadedAmmo={2}, ReservedAmmo={3}, "
      "BotActorID={4}",
      DropID, CountOf(PickedWeaponData, ""), LoadedAmmo, ReservedAmmo, BotActorID);
}

BattleUnitBlowResponse::BattleUnitBlowResponse(const OperationResponse& response) {
  using Key = Keys::BattleUnitBlow;
  if (!Succeeds(this, response)) {
    return;
  }
  const RecordReader from(this, ParametersOf(response));
  from.Required(Key::UnitID, UnitID);
  from.Required(Key::HitPoint, HitPoint);
  from.Optional(Key::ShotTargets, ShotTargets);
  from.Optional(Key::NextTimeToBlow, NextTimeToBlow);
  from.Optional(Key::ActorID, BotActorNr);
}
std::string BattleUnitBlowResponse::ToText() const {
  // "null" marks an absent list, and an empty text a list without targets.
  std::string targets = ShotTargets ? "" : "null";
  // An absent list is replaced by an empty one, so the loop doesn't run and "null" stays. Two
  // targets with the texts a and b give "a;b".
  for (const BattleUnitShotTarget& target : ShotTargets.value_or(std::vector<BattleUnitShotTarget>())) {
    targets += (targets.empty() ? "" : ";") + target.ToText();
  }
  return Format(
      "[BattleUnitBlowResponse] UnitID={0}, HitPoint={1}, ShotTargets={2}, TimeToNextBlowing={3}, "
      "BotActorNr={4}",
      UnitID, HitPoint, targets, NextTimeToBlow, BotActorNr);
}

JoinLobbyResponse::JoinLobbyResponse(const OperationResponse& response) {
  // There is no success check, and without the key Available keeps its default.
  RecordReader(this, ParametersOf(response)).Optional(ParameterKey::Available, Available);
}
std::string JoinLobbyResponse::ToText() const {
  return Format("[JoinLobbyResponse] Available={0} ", Available);
}

// Takes the parameters themselves, not an answer, so there is no return code to check here.
JoinRoomResponse::JoinRoomResponse(const Parameters& parameters) {
  using Key = ParameterKey;
  const RecordReader from(this, parameters);
  from.Optional(Key::ActorNr, ActorNr);
  // Missing game properties are reported instead of thrown, so the record is still built and the
  // room state is still read. The key is passed twice, the second time as an int, to show its
  // number.
  if (!from.Optional(Key::GameProperties, CurrentGameProperties)) {
    ExceptionAnalytic::Instance().AddException("[JoinRoomResponse] data does not contain key {0}[{1}]",
                                               Key::GameProperties, static_cast<int>(Key::GameProperties));
  }
  from.Optional(Key::RoomState, RoomState);
}
std::string JoinRoomResponse::ToText() const {
  return Format("[JoinRoomResponse] ActorNr: {0}, RoomState:{1}, CurrentGameProperties: {2}", ActorNr, RoomState,
                CurrentGameProperties);
}

// Neither looks at the return code nor requires a key, so a refused answer gives a record as well.
SquadOperationResponse::SquadOperationResponse(const OperationResponse& response) {
  const RecordReader from(this, ParametersOf(response));
  from.Optional(ParameterKey::SquadId, BattleSquadID);
  from.Optional(ParameterKey::Data, Data);
}
std::string SquadOperationResponse::ToText() const {
  return Format("[SquadOperationResponse] BattleSquadID = {0} ", BattleSquadID);
}

JoinSquadResponse::JoinSquadResponse(const OperationResponse& response) {
  const RecordReader from(this, ParametersOf(response));
  from.Optional(ParameterKey::SquadId, SquadId);
  // Null when the data is absent or null. Data of another type throws.
  const Table* data = from.Find<Table>(ParameterKey::Data);
  // Without a list of actors Players stays empty, which differs from a list with nobody in it.
  if (data == nullptr || !data->Has(ParameterKey::Actors)) {
    return;
  }
  // From here on Players holds a list, even if no player follows.
  Players.emplace();
  // A second reader, over the inner table, whose errors name this record as well. It is a
  // temporary that is gone before the loop body runs, which is fine because Get returns a
  // reference into the table and not into the reader.
  for (const engine::Value& player : RecordReader(this, *data).Get<std::vector<engine::Value>>(ParameterKey::Actors)) {
    const Parameters* table = player.Find<Parameters>();
    // An entry for which Find gives no table is kept as an empty one, so the list has the length
    // and order of what was sent.
    Players->push_back(table == nullptr ? std::nullopt : std::optional(*table));
  }
}
std::string JoinSquadResponse::ToText() const {
  std::string players = Players ? "\n" : "null";
  for (const std::optional<Parameters>& player : Players.value_or(std::vector<std::optional<Parameters>>())) {
    // An empty player has no entries to print and leaves just its line break.
    for (const auto& [key, value] : player.value_or(Parameters())) {
      // The placeholders are out of order: the key comes first, then the same key as a
      // ParameterKey in brackets, then the value. TextUnder keeps masked values masked in the log.
      players += Format("{0}[{2}]:{1} ", key, TextUnder(key, value), static_cast<ParameterKey>(key));
    }
    players += "\n";
  }
  return Format("[JoinSquadResponse] SquadId = {0} Players = {1}", SquadId, players);
}

}  // namespace Vexil::Network::Nexar::Battle::Operations
