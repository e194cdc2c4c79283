/*
 * Packs the player's and the bots' actions into keyed parameters and sends them to the battle
 * server. Every sender ends in OperationRequest, directly or through SendSquad or OpRaiseEvent,
 * and hands back the peer's verdict. Values that may be absent go through SetIfGiven, so a missing
 * bot number, position or rotation leaves its key out. Enums are cut to bytes and rotations packed
 * into one integer before sending. None of the senders changes the state of the listener or waits
 * for an answer; answers come back through OnOperationResponse. The last method turns the
 * parameters of a shot into text for debugging.
 */
#include "battle/units/BattleUnitShotData.h"
#include "battle/weapons/BattleGrenadeUnitThrowingData.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/WireTypes.h"

using engine::Parameters;
using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle;
using Vexil::Utils;

namespace {

// As a byte on the wire.
template <class Enum>
std::uint8_t Byte(Enum value) {
  // The cast fixes the type that is stored as well as the value. An enum value above 255 would
  // lose its high bits: 257 would go out as 1.
  return static_cast<std::uint8_t>(value);
}

// Squeezes three angles into one 32-bit number. No rotation stays no rotation, and SetIfGiven then
// leaves the key out instead of sending a zero rotation. Wrapping the packed number in
// std::optional gives both sides of the conditional a common type.
std::optional<std::int32_t> Pack(const std::optional<Vec3>& rotation) {
  return rotation ? std::optional(Utils::PackRotation(*rotation)) : std::nullopt;
}

}  // namespace

bool BattleListener::OperationRequest(OperationCode code, const Parameters& parameters, bool reliable) {
  // The one place where this class hands an operation to the peer, and so the place for anything
  // that should hold for all senders. Nothing is queued or repeated here when the peer refuses.
  return Peer().Send(code, parameters, reliable);
}

// ---- lobby, rooms and squads

bool BattleListener::SendJoinLobby() {
  return OperationRequest(OperationCode::JoinLobby);
}

bool BattleListener::OperationServerConfig() {
  return OperationRequest(OperationCode::ServerConfig);
}

bool BattleListener::SendCreateRoom(const std::string& user_auth_key, const std::string& serverGameLogicHost,
                                    Parameters roomProperties) {
  // Written after the caller's properties, so these two values win if the table already has the
  // same keys.
  roomProperties[ParameterKey::AuthKey] = user_auth_key;
  roomProperties[ParameterKey::ServerLogic] = serverGameLogicHost;
  return OperationRequest(OperationCode::CreateRoom, roomProperties);
}

bool BattleListener::SendJoinRoom(const std::string& user_auth_key, std::int16_t ulvl,
                                  const std::string& serverGameLogicId, int roomId) {
  // Joining sends no room properties, only who wants to join and where. The level keeps its 16-bit
  // type and the room number its int, since the type of each value goes into the table along with
  // it.
  return OperationRequest(OperationCode::JoinRoom, {{ParameterKey::AuthKey, user_auth_key},
                                                    {ParameterKey::UserLevel, ulvl},
                                                    {ParameterKey::ServerLogic, serverGameLogicId},
                                                    {ParameterKey::GameId, roomId}});
}

bool BattleListener::SendLeaveRoom() {
  return OperationRequest(OperationCode::Leave);
}

bool BattleListener::SendMakeSquad(const std::string& serverGameLogicHost, int squadId, const std::string& signature,
                                   Parameters roomProperties) {
  // Both ways of making a squad differ in the operation code alone; the message is built in
  // SendSquad. The table is moved because it isn't needed here any more.
  return SendSquad(OperationCode::MakeSquad, serverGameLogicHost, squadId, signature, std::move(roomProperties));
}

bool BattleListener::SendMakeCustomBattleSquad(const std::string& serverGameLogicHost, int squadId,
                                               const std::string& signature, Parameters roomProperties) {
  return SendSquad(OperationCode::MakeCustomBattleSquad, serverGameLogicHost, squadId, signature,
                   std::move(roomProperties));
}

bool BattleListener::SendSquad(OperationCode code, const std::string& serverGameLogicHost, int squadId,
                               const std::string& signature, Parameters roomProperties) {
  // These three keys overwrite whatever roomProperties holds under them, so a caller can't replace
  // the host, the signature or the squad through the table.
  roomProperties[ParameterKey::ServerLogic] = serverGameLogicHost;
  roomProperties[ParameterKey::Signature] = signature;
  roomProperties[ParameterKey::SquadId] = squadId;
  return OperationRequest(code, roomProperties);
}

bool BattleListener::SendSquadJoin(const std::string& serverGameLogicHost, int squadId, std::int16_t ulvl) {
  // The squad is named by SquadId, while GameId is sent with a fixed -1. Unlike SendSquad this
  // carries no signature and no room properties.
  return OperationRequest(OperationCode::JoinSquad, {{ParameterKey::ServerLogic, serverGameLogicHost},
                                                     {ParameterKey::UserLevel, ulvl},
                                                     {ParameterKey::GameId, -1},
                                                     {ParameterKey::SquadId, squadId}});
}

bool BattleListener::SendChatMessage(const std::string& message, std::uint8_t team, std::uint8_t targetActorId) {
  Parameters parameters{{ParameterKey::Data, message}};
  // A 0 is expressed by leaving the key out, not by sending 0. With team 2 and target 0 the
  // message holds Data and Team only; with both 0 it holds nothing but the text.
  if (targetActorId != 0) {
    parameters[ParameterKey::TargetActorNr] = targetActorId;
  }
  if (team != 0) {
    parameters[ParameterKey::Team] = team;
  }
  return OperationRequest(OperationCode::ChatMessage, parameters);
}

// ---- the battle

bool BattleListener::SendGameState() {
  return OperationRequest(OperationCode::GameStateRequest);
}

bool BattleListener::SendMove(const Parameters& data, bool reliable) {
  // The caller chooses the delivery for each move. The data is sent as it comes, so its keys have
  // to be right already.
  return OperationRequest(OperationCode::Move, data, reliable);
}

bool BattleListener::SendShot(const Parameters& data) {
  // Goes out reliably by the default of OperationRequest. DebugShotDictionary can print the same
  // kind of table.
  return OperationRequest(OperationCode::Shot, data);
}

bool BattleListener::SendAnimationState(std::uint8_t state, int time, Bot botActorId) {
  using Key = Keys::AnimateState;
  Parameters parameters{{Key::State, state}, {Key::TimeStamp, time}};
  // Here and in the senders below, an action without a bot number has no such key at all, which
  // sets the player's own action apart from that of a bot with number 0.
  parameters.SetIfGiven(Key::BotActorID, botActorId);
  return OperationRequest(OperationCode::AnimateState, parameters);
}

bool BattleListener::SendClientCheat(std::uint8_t cheatType) {
  return OperationRequest(OperationCode::ClientCheat, {{Keys::ClientCheat::CheatType, cheatType}});
}

bool BattleListener::SendRequest(EventCode code, const engine::Table& data) {
  // The reliable form of OpRaiseEvent, for events that must not get lost.
  return OpRaiseEvent(code, data, true);
}

bool BattleListener::OpRaiseEvent(EventCode code, const engine::Table& data, bool sendReliable) {
  // The event code travels as a value inside a RaiseEvent operation, next to the data. It is
  // therefore an EventCode turned into a byte, not an OperationCode.
  return OperationRequest(OperationCode::RaiseEvent, {{ParameterKey::Data, data}, {ParameterKey::Code, Byte(code)}},
                          sendReliable);
}

bool BattleListener::SendDebugOperation(DebugOperationType type, const std::optional<Parameters>& data) {
  Parameters parameters{{TarskDebugOperationKeys::DebugOperationType, Byte(type)}};
  // The data is nested as a table under a key of its own, so its keys can't collide with the one
  // for the type. Without data only the type is sent.
  parameters.SetIfGiven(TarskDebugOperationKeys::DebugOperationData, data);
  return OperationRequest(OperationCode::DebugOperation, parameters);
}

// ---- weapons and boosters

bool BattleListener::SendSwitchWeapon(std::uint8_t wpnSlotIndexToSelect, int whenSwitchingWasStarted, Bot botActorID) {
  // The slot goes out as a byte and the time as an int. The time is the caller's and isn't taken
  // from a clock here, so a late call still carries the moment that was passed in.
  Parameters parameters{{NetworkWeaponKey::WeaponSlotIndex, wpnSlotIndexToSelect},
                        {NetworkWeaponKey::TimeWhenSwitchingWasStarted, whenSwitchingWasStarted}};
  parameters.SetIfGiven(NetworkWeaponKey::ActorID, botActorID);
  return OperationRequest(OperationCode::SwitchWeapon, parameters);
}

bool BattleListener::SendReloadWeapon(int wpnID, int timeWhenReloadingWasStarted, Bot botActorID) {
  using Key = Keys::ReloadWeapon;
  // Names the weapon by its ID, where switching and dropping name it by its slot. The two numbers
  // aren't interchangeable.
  Parameters parameters{{Key::WeaponID, wpnID}, {Key::TimeWhenReloadingWasStarted, timeWhenReloadingWasStarted}};
  parameters.SetIfGiven(Key::ActorID, botActorID);
  return OperationRequest(OperationCode::ReloadWeapon, parameters);
}

bool BattleListener::SendSpecialShot(WeaponType wt, const Position& shotOrigin, const Rotation& rotation,
                                     const std::optional<Vec3>& normal,
                                     const std::optional<std::vector<DataContract::TrajectoryPointData>>& trajectory,
                                     Bot botActorID) {
  using Key = Keys::SpecialShot;
  // The weapon type is the only key that is sent in any case. A shot with just an origin, for
  // example, has two keys, or three when a bot fires it.
  Parameters parameters{{Key::WeaponType, Byte(wt)}};
  parameters.SetIfGiven(Key::ShotOrigin, shotOrigin);
  // Packed into an integer, while origin and normal stay vectors. Passing the rotation unpacked
  // would change the type under this key.
  parameters.SetIfGiven(Key::Rotation, Pack(rotation));
  parameters.SetIfGiven(Key::Trajectory, trajectory);
  parameters.SetIfGiven(Key::Normal, normal);
  parameters.SetIfGiven(Key::ActorID, botActorID);
  return OperationRequest(OperationCode::SpecialShot, parameters);
}

bool BattleListener::SendDropWeapon(std::uint8_t slotIndex, const DataContract::DirectionData& wdd,
                                    int whenDropWasStarted, Bot botActorID) {
  using Key = Keys::DropWeapon;
  Parameters parameters;
  parameters.SetIfGiven(Key::ActorID, botActorID);
  // The direction is stored as one value of its own type, not taken apart into numbers, so the
  // peer has to know how to write that type.
  parameters[Key::DropDirection] = wdd;
  parameters[Key::WeaponSlotIndex] = slotIndex;
  parameters[Key::TimeWhenDropWasStarted] = whenDropWasStarted;
  return OperationRequest(OperationCode::DropWeapon, parameters);
}

bool BattleListener::SendPickDroppedWeapon(std::uint8_t dropID, Bot botActorID) {
  using Key = Keys::PickDroppedWeapon;
  Parameters parameters;
  parameters.SetIfGiven(Key::ActorID, botActorID);
  // Identifies the weapon on the ground by its drop ID, neither by slot nor by weapon ID.
  parameters[Key::DropID] = dropID;
  return OperationRequest(OperationCode::PickDroppedWeapon, parameters);
}

bool BattleListener::SendActivateBooster(std::int16_t id, Bot botActorId) {
  Parameters parameters{{TarskBoosterKeys::BoosterId, id}};
  parameters.SetIfGiven(TarskBoosterKeys::ActorID, botActorId);
  return OperationRequest(OperationCode::ActivateBooster, parameters);
}

// ---- killstreaks, grenades and battle units

bool BattleListener::SendLaunchKillstreak(std::uint8_t ksIndex, Bot botActorID) {
  // Launching needs only the index. Place and rotation are sent by SendActivateKillstreak, which
  // uses the same index key.
  Parameters parameters{{NetworkKillstrikeKey::Index, ksIndex}};
  parameters.SetIfGiven(NetworkKillstrikeKey::ActorID, botActorID);
  return OperationRequest(OperationCode::LaunchKillstreak, parameters);
}

bool BattleListener::SendActivateKillstreak(std::uint8_t ksIndex, const Position& position, const Rotation& rotation,
                                            Bot botActorID) {
  Parameters parameters{{NetworkKillstrikeKey::Index, ksIndex}};
  parameters.SetIfGiven(NetworkKillstrikeKey::Position, position);
  parameters.SetIfGiven(NetworkKillstrikeKey::Rotation, Pack(rotation));
  parameters.SetIfGiven(NetworkKillstrikeKey::ActorID, botActorID);
  return OperationRequest(OperationCode::ActivateKillstreak, parameters);
}

bool BattleListener::SendFinishKillstreak(KillStreakType ksType, Bot botActorID) {
  // Finishing names the killstreak by type under another key, where launching and activating use
  // an index.
  Parameters parameters{{NetworkKillstrikeKey::KillstreakType, Byte(ksType)}};
  parameters.SetIfGiven(NetworkKillstrikeKey::ActorID, botActorID);
  return OperationRequest(OperationCode::FinishKillstreak, parameters);
}

bool BattleListener::SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex, Bot botActorId) {
  using Key = Keys::LaunchGrenadeBattleUnit;
  // Carries only the slot; the grenade, its timing and its path are sent by
  // SendThrowGrenadeBattleUnit.
  Parameters parameters{{Key::GrenadeSlotIndex, grenadeSlotIndex}};
  parameters.SetIfGiven(Key::ActorID, botActorId);
  return OperationRequest(OperationCode::LaunchGrenadeBattleUnit, parameters);
}

bool BattleListener::SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                                const BattleGrenadeUnitThrowingDataBase& throwingData, Bot botActorId) {
  using Key = Keys::ThrowGrenadeBattleUnit;
  // These four are sent for every kind of throw. The rotation is worked out by the throwing data
  // at this moment and packed without going through Pack, since it is never absent.
  Parameters parameters{{Key::GrenadeID, grenadeID},
                        {Key::GrenadeSlotIndex, grenadeSlotIndex},
                        {Key::TimeToBlow, throwingData.TimeToBlow},
                        {Key::Rotation, Utils::PackRotation(throwingData.CalculateRotation())}};
  // The real type of the throwing data decides the key: plain points or transforms that include a
  // rotation, never both. A further kind derived from the base would match neither branch and go
  // out without a trajectory, so it needs a branch of its own.
  if (const auto* plain = dynamic_cast<const BattleGrenadeUnitThrowingData*>(&throwingData)) {
    parameters[Key::MoveTrajectoryPoints] = plain->MoveTrajectory();
  } else if (const auto* turning = dynamic_cast<const BattleGrenadeUnitThrowingDataWithRotation*>(&throwingData)) {
    parameters[Key::MoveTrajectoryTransforms] = turning->MoveTrajectory();
  }
  parameters.SetIfGiven(Key::ActorID, botActorId);
  return OperationRequest(OperationCode::ThrowGrenadeBattleUnit, parameters);
}

bool BattleListener::SendMoveBattleUnit(std::uint8_t battleUnitID, const Position& position, const Rotation& rotation,
                                        int timestamp, Bot botActorNr) {
  using Key = BattleUnitParametrKeys;
  Parameters parameters{{Key::UnitID, battleUnitID}, {Key::MoveTimestamp, timestamp}};
  parameters.SetIfGiven(Key::CurrentUnitPosition, position);
  parameters.SetIfGiven(Key::CurrentUnitRotation, Pack(rotation));
  parameters.SetIfGiven(Key::BotActorID, botActorNr);
  // The only sender with delivery fixed as unreliable: an update may get lost and the next one
  // takes its place. The timestamp in the message gives each position its moment.
  return OperationRequest(OperationCode::BattleUnitMove, parameters, false);
}

bool BattleListener::SendBattleUnitShot(std::uint8_t battleUnitID, const BattleUnitShotData& shotData, Bot botActorID) {
  using Key = BattleUnitParametrKeys;
  // The whole shot is described in one message: origin, hit point, normal, weapon and target.
  // These keys are written without SetIfGiven; only the bot number can be missing.
  Parameters parameters{{Key::UnitID, battleUnitID},
                        {Key::ShotOrigin, shotData.ShotOrigin},
                        {Key::ShotHitPoint, shotData.HitPoint},
                        {Key::ShotHitNormal, shotData.HitNormal},
                        {Key::ShotWeaponType, Byte(shotData.WeaponType)},
                        {Key::ShotTarget, shotData.ShotTarget}};
  parameters.SetIfGiven(Key::BotActorID, botActorID);
  return OperationRequest(OperationCode::BattleUnitShot, parameters);
}

bool BattleListener::SendBattleUnitBlow(std::uint8_t battleUnitID, const Vec3& blowPoint,
                                        const std::vector<BattleUnitShotTarget>& blowTargets, Bot botActorID) {
  using Key = BattleUnitParametrKeys;
  Parameters parameters{{Key::UnitID, battleUnitID}, {Key::ShotHitPoint, blowPoint}};
  // With no targets the key is left out instead of sending an empty list. The keys for hit point
  // and target are those of SendBattleUnitShot, and the operation code tells a blow from a shot.
  if (!blowTargets.empty()) {
    parameters[Key::ShotTarget] = blowTargets;
  }
  parameters.SetIfGiven(Key::BotActorID, botActorID);
  return OperationRequest(OperationCode::BattleUnitBlow, parameters);
}

bool BattleListener::SendBattleUnitSelfDestroying(std::uint8_t battleUnitID, Bot botActorID) {
  Parameters parameters{{BattleUnitParametrKeys::UnitID, battleUnitID}};
  // The bot number has a key set of its own here, whereas moving, shooting and blowing up take
  // BotActorID from BattleUnitParametrKeys. Don't swap one for the other without checking that the
  // key values agree.
  parameters.SetIfGiven(Keys::BattleUnitSelfDestroying::ActorID, botActorID);
  return OperationRequest(OperationCode::BattleUnitSelfDestroying, parameters);
}

std::string BattleListener::DebugShotDictionary(const Parameters& data) {
  using Key = TarskTransformKeys;
  std::string text;
  // Counts the entries that were recognised, not the lines printed, for the comparison with the
  // size of the table at the end.
  std::size_t known = 0;
  const auto add = [&](engine::ByteKey key, std::string_view name) {
    // An absent key prints nothing and isn't counted, so the text lists only what the shot really
    // carries.
    if (const engine::Value* value = data.Look(key)) {
      text += Format("{0}: {1}\n", name, *value);
      ++known;
    }
  };
  // Takes a pointer that may be null and a line format with {0} for the index and {1} for the
  // item. A trajectory of three points gives four lines, the heading and the points 0 to 2, but
  // raises the count by one. An empty list still prints its heading and counts.
  const auto addEach = [&](const auto* items, std::string_view name, std::string_view form) {
    if (items != nullptr) {
      text += Format("{0}:\n", name);
      for (std::size_t i = 0; i < items->size(); ++i) {
        text += Format(form, i, (*items)[i]);
      }
      ++known;
    }
  };
  // The order of these calls is the order of the text. A new key in the shot needs a line here,
  // otherwise the count below no longer matches.
  add(Key::Position, "Position");
  add(Key::Rotation, "Rotation");
  add(Key::Start, "Start");
  add(TarskParameterKeys::WeaponType, "WeaponType");
  add(Key::TimestampInt, "TimestampInt");
  addEach(data.Find<std::vector<Vec3>>(Key::Trajectory), "Trajectory", "\t{0} => {1}\n");
  add(Key::Launch, "Launch");
  addEach(data.Find<std::vector<ShotTarget>>(TarskParameterKeys::Targets), "Targets", "\t{0} =>{1}\n");
  add(Key::PPosition, "PPosition");
  add(Key::BotActorID, "BotActorId");
  // A table of six entries with one unknown key gives five against six and logs the error. The
  // text is returned all the same, without the entry that wasn't recognised.
  if (known != data.Count()) {
    engine::Log::Error("INCORRECT SIZE!!!!!!!");
  }
  return text;
}
