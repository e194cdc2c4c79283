/*
 * Links the game to a battle server and turns what comes back into typed events for subscribers. A
 * successful Connect lets Update start servicing the link. Status changes, answers to operations
 * and server events then come in through three overrides, each of which switches on a code. The
 * helpers at the top build a record from raw parameters and hand it to one event, skipping the
 * work when that event has no handlers. Lobby membership and debug statistics are kept as state
 * that outlives the answer. Failures end in a log line, an analytics entry or a failure event,
 * depending on the branch.
 */
#include "network/realtime/battle/BattleListener.h"

#include <cmath>

#include "boot/Auth.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/battle/CombatEvents.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"
#include "network/realtime/battle/Responses.h"
#include "network/realtime/battle/StateEvents.h"
#include "platform/analytics/BattleConnectionAnalytics.h"

using engine::Log;
using engine::Parameters;
using engine::PeerState;
using engine::StatusCode;
using engine::Table;
using namespace Vexil::Network::Nexar;
using namespace Vexil::Network::Nexar::Battle;

namespace {

// The record is read only for somebody.
template <class Record, class Source>
void Tell(const engine::Event<const Record&>& event, const Source& source) {
  // Record is deduced from the type of the event, so a branch names just the event and the
  // matching record follows. Without handlers the constructor doesn't run, and damaged parameters
  // go unnoticed.
  if (event.HasHandlers()) {
    // The record is a temporary that lives until the handlers return. A handler that needs it
    // later has to copy it.
    event(Record(source));
  }
}

// One bad component spoils the whole vector: (1, NaN, 0) is refused although two of its parts are
// finite.
bool IsFinite(const engine::Vec3& vector) {
  return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}
// An absent vector counts as finite. This overload lets TellMove accept records whose position or
// rotation is optional, and a move that leaves one out still reaches the handlers.
bool IsFinite(const std::optional<engine::Vec3>& vector) {
  return !vector || IsFinite(*vector);
}

// A place that is no place would spread through all that is computed from it.
template <class Move>
void TellMove(const engine::Event<const Move&>& event, const Parameters& parameters) {
  if (event.HasHandlers()) {
    const Move move(parameters);
    // Both have to pass, otherwise the move is dropped whole and without a log line. With a good
    // position and an infinite rotation the handlers hear nothing, so they never get half a move.
    if (IsFinite(move.Position) && IsFinite(move.Rotation)) {
      event(move);
    }
  }
}

// For records that come from a static Deserialize of their type, where Tell would call a
// constructor. The gate on handlers is the same.
template <class Phase>
void TellPhase(const engine::Event<const Phase&>& event, const Parameters& parameters) {
  if (event.HasHandlers()) {
    event(*Phase::Deserialize(parameters));
  }
}

// Gives 0 when the event carries no actor number, so callers can't tell a missing number from a
// real 0.
std::uint8_t ActorOf(const RecordReader<Parameters>& from) {
  std::uint8_t actor = 0;
  from.Optional<int>(TarskEventKey::ActorNr, actor);
  return actor;
}

}  // namespace

BattleListener::BattleListener(engine::ConnectionProtocol protocol) : Listener(protocol) {
  RegisterSerialize();
}

// Uses the application name of the last three-argument Connect, or the default from the header if
// there was none. The name is handed over by reference to the field itself, so the later
// assignment to _appName is a harmless self-assignment.
bool BattleListener::Connect(const std::string& ipPort) {
  return Connect(ipPort, _appName, LogInData());
}

// The user ID goes out as a signed 32-bit number. The type stored here is part of what the server
// receives, so the cast belongs to the message format.
Parameters BattleListener::LogInData() {
  return {{TarskParameterKeys::AuthID, static_cast<std::int32_t>(Auth::UserID())},
          {TarskParameterKeys::AuthKey, Auth::Key()},
          {TarskParameterKeys::ApplicationVersion, Configuration::ApplicationIntVersion()}};
}

bool BattleListener::Connect(const std::string& host, const std::string& appName, const engine::Value& authData) {
  // Any state but Disconnected is refused, Disconnecting included. The refusal comes before the
  // fields are written, so _ipPort still names the server in use, and it raises no event.
  if (Peer().State() != PeerState::Disconnected) {
    Log::Error(
        Format("[BattleListener.Connect(string, string)] Already connected to server {0}. Trying to connect to server "
               "{1}. Peer.PeerState={2}",
               _ipPort, host, Peer().State()));
    return false;
  }
  // Stored before the attempt, so later log lines and analytics name this host even when the
  // connection fails.
  _ipPort = host;
  _appName = appName;
  Peer().SetDebug(engine::DebugLevel::Error);
  try {
    if (Peer().Connect(host, appName, authData)) {
      // Set only when the peer accepts the attempt, and not reset anywhere, so Update goes on
      // servicing the peer after a disconnect too. True as the result means the attempt has begun;
      // the link itself is announced by OnConnectedEvent.
      _gameRuns = true;
      return true;
    }
    Log::Error("[BattleListener] Not connected. Should generated ServerConnectionError from peerStatus");
  } catch (const std::exception& error) {
    Log::Error(Format("[BattleListener] Security Exception (check policy file): {0}", error.what()));
    // An exception is the one failure in this method that raises the error event directly. When
    // the peer merely returns false, the caller gets a log line and the result.
    OnConnectionErrorEvent(Format("[BL.Connect] Exception! Host={0}, AppID={1}, Msg={2}", host, appName, error.what()));
  }
  return false;
}

void BattleListener::Disconnect() {
  const PeerState state = Peer().State();
  // The check is for the log line alone, which would otherwise repeat for a link that is already
  // down or closing. The base class is called in every state.
  if (state != PeerState::Disconnected && state != PeerState::Disconnecting) {
    Log::Info(Format("DISCONNECT! [BattleListener] Host={0}, AppName={1}, Type={2}", _ipPort, _appName, ClassName()));
  }
  Listener::Disconnect();
}

void BattleListener::Update() {
  // Before the first accepted Connect there is nothing to service, so calling this from the start
  // of the game does nothing.
  if (_gameRuns) {
    Service();
  }
}

void BattleListener::OnStatusChanged(StatusCode statusCode) {
  // Reads the peer's state at the moment of the call. Both branches that raise an event log first,
  // so the line shows the state before a handler can change it, for instance by reconnecting.
  const auto log = [&](std::string_view what) {
    Log::Error(Format("[BattleListener.OnStatusChanged(StatusCode)] {2} peer.state={0}, statusCode={1}", Peer().State(),
                      statusCode, what));
  };
  switch (statusCode) {
    case StatusCode::Connect:
      return OnConnectedEvent();
    case StatusCode::SecurityExceptionOnConnect:
    case StatusCode::ExceptionOnConnect:
    case StatusCode::Exception:
      log("Exception.");
      // These three codes are told as a connection error, while the five below are told as a
      // disconnect. A subscriber that wants to react to every loss of the link needs both events.
      return OnConnectionErrorEvent(Format("[BL.OnStatusChanged] {0}", statusCode));
    case StatusCode::Disconnect:
    case StatusCode::TimeoutDisconnect:
    case StatusCode::DisconnectByServer:
    case StatusCode::DisconnectByServerUserLimit:
    case StatusCode::DisconnectByServerLogic:
      log("Disconnect...");
      return OnDisconnectedEvent(Format("[BL.OnStatusChanged] {0}", statusCode));
    case StatusCode::SendError:
      // Only logged: a failed send raises no event and doesn't touch the state of this class.
      return log("SendError.");
    default:
      return log("Unknown StatusCode.");
  }
}

// ---- answers

void BattleListener::OnOperationResponse(const engine::OperationResponse& response) {
  // Every other return code goes straight to Answer, and an exception thrown there reaches the
  // caller. A game logic error takes the longer way: the usual handling first, then the report
  // with the finer reason.
  if (static_cast<ReturnCode>(response.ReturnCode) != ReturnCode::GameLogicError) {
    return Answer(response);
  }
  // Told in any case, also when the answer itself can't be read.
  engine::Guarded([&] { Answer(response); });
  ReportGameLogicError(response);
}

void BattleListener::Answer(const engine::OperationResponse& response) {
  const auto code = static_cast<OperationCode>(response.OperationCode);
  const auto returnCode = static_cast<ReturnCode>(response.ReturnCode);
  switch (code) {
    case OperationCode::DebugStats:
      // Replaces the earlier statistics as a whole. An answer without parameters therefore empties
      // them.
      _debugStats = response.Parameters.value_or(Parameters());
      return;
    case OperationCode::JoinSquad:
      return JoinSquad(response);
    case OperationCode::MakeSquad:
    case OperationCode::MakeCustomBattleSquad:
      return MakeSquad(response);
    case OperationCode::ServerConfig:
      return OnOperationResponseServerConfig(*this, response.Parameters.value_or(Parameters()));
    case OperationCode::RefreshUserKits:
      return OnRefreshingUserKitsDoneEvent();
    case OperationCode::ThrowGrenadeBattleUnit:
      return Tell(OnThrowGrenadeBattleUnitResponse, response);
    case OperationCode::LaunchGrenadeBattleUnit:
      return Tell(OnLaunchGrenadeBattleUnitResponse, response);
    case OperationCode::ActivateBooster:
      return Tell(OnActivateBoosterResponse, response);
    case OperationCode::SwitchWeapon:
      return Tell(OnSwitchWeaponResponse, response);
    case OperationCode::BattleUnitBlow:
      return Tell(OnBattleUnitBlowResponse, response);
    case OperationCode::ReloadWeapon:
      return Tell(OnReloadWeaponResponse, response);
    case OperationCode::PickDroppedWeapon:
      return Tell(OnPickDroppedWeaponResponse, response);
    case OperationCode::DropWeapon:
      return Tell(OnDropWeaponResponse, response);
    case OperationCode::FinishKillstreak:
      return Tell(OnFinishKillstreakResponse, response);
    case OperationCode::ActivateKillstreak:
      return Tell(OnActivateKillstreakResponse, response);
    case OperationCode::LaunchKillstreak:
      return Tell(OnLaunchKillstreakResponse, response);
    case OperationCode::JoinRoom:
      // Must come before JoinRoom, which may run handlers. Only the answer to JoinRoom is checked
      // this way; CreateRoom goes directly to the shared handling.
      CheckRoom(response);
      return JoinRoom(response);
    case OperationCode::CreateRoom:
      return JoinRoom(response);
    case OperationCode::JoinLobby:
      return JoinLobby(response);
    case OperationCode::Leave:
      return OnLeftRoomEvent(returnCode);
    default:
      Log::Error(Format(
          "[BattleListener.OnOperationResponse(...)] Unknown OperationCode = {0}, returnCode={1}! opResponse={2}", code,
          returnCode, response));
  }
}

void BattleListener::JoinLobby(const engine::OperationResponse& response) {
  // Read before the flag is changed: if the record throws, _isJoinedToLobby keeps its old value
  // and neither lobby event is raised.
  const Operations::JoinLobbyResponse record(response);
  _isJoinedToLobby = response.ReturnCode == 0;
  if (_isJoinedToLobby) {
    return OnJoinLobbyEvent();
  }
  Log::Error(
      Format("[BattleListener.HandleOnJoinLobbyOperationResponse(...)] Cant join lobby! opResponse={0}", record));
  OnJoinLobbyFailedEvent(static_cast<ReturnCode>(response.ReturnCode));
}

void BattleListener::CheckRoom(const engine::OperationResponse& response) const {
  // Sends analytics only and leaves the answer as it is. The second branch asks for a return code
  // above 0, so a negative one with parameters passes without an entry.
  if (!response.Parameters) {
    BattleConnectionAnalytics::SendDebugData("opResponse.Parameters is null Host={0}", _ipPort);
  } else if (response.ReturnCode > 0 && !response.Parameters->Has(ParameterKey::GameProperties)) {
    BattleConnectionAnalytics::SendDebugData(
        "opResponse.Parameters not contains game properties Host={0} ReturnCode={1}", _ipPort, response.ReturnCode);
  }
}

void BattleListener::JoinRoom(const engine::OperationResponse& response) {
  // Zero is success. A missing debug message becomes an empty string, so handlers needn't deal
  // with an absent one.
  if (response.ReturnCode != 0) {
    return OnJoinRoomFailedEvent(static_cast<ReturnCode>(response.ReturnCode), response.DebugMessage.value_or(""));
  }
  try {
    // The handlers run inside the try as well. If one of them throws, the join is reported as
    // failed although the record could be read, and subscribers may hear OnJoinRoomEvent and then
    // OnJoinRoomFailedEvent for the same answer.
    Tell(OnJoinRoomEvent, response.Parameters.value_or(Parameters()));
  } catch (const std::exception& error) {
    // Only engine::Error carries a stack trace. For any other exception the cast gives null and an
    // empty string is recorded.
    const auto* known = dynamic_cast<const engine::Error*>(&error);
    ExceptionAnalytic::Instance().AddException("JoinRoomResponse={0}. StackTrace={1}", error.what(),
                                               known == nullptr ? "" : known->StackTrace());
    OnJoinRoomFailedEvent(ReturnCode::UnkownError, "");
  }
}

void BattleListener::MakeSquad(const engine::OperationResponse& response) {
  if (response.ReturnCode != 0) {
    return OnMakeSquadFailedEvent(static_cast<ReturnCode>(response.ReturnCode));
  }
  try {
    // The record is built whether or not somebody listens, unlike with Tell, so an unreadable
    // answer always ends in the failure event below.
    OnMakeSquadEvent(Operations::SquadOperationResponse(response));
  } catch (const std::exception& error) {
    ExceptionAnalytic::Instance().AddException("MakeSquad: {0}", error.what());
    OnMakeSquadFailedEvent(ReturnCode::UnkownError);
  }
}

// Neither outcome raises an event; the result shows up in the log, and an unreadable record also
// in the analytics.
void BattleListener::JoinSquad(const engine::OperationResponse& response) {
  if (response.ReturnCode != 0) {
    return Log::Error(Format("ERROR! [BattleListener.HandleOnJoinSquadResponse] opResponse={0}", response));
  }
  try {
    Log::Error(Format("Battle {0}", Operations::JoinSquadResponse(response)));
  } catch (const std::exception& error) {
    ExceptionAnalytic::Instance().AddException("JoinSquad: {0}", error.what());
  }
}

void BattleListener::ReportGameLogicError(const engine::OperationResponse& response) {
  const auto code = static_cast<OperationCode>(response.OperationCode);
  const auto returnCode = static_cast<ReturnCode>(response.ReturnCode);
  // The extra text fills {3}, in front of the operation code. The first call passes an empty one,
  // so the error is logged once in any case and a second time with whatever more is found.
  const auto log = [&](std::string_view more) {
    Log::Error(
        Format("[BattleListener.HandleGameLogicServerError(...)] Game logic server error! {3}OperationCode={0}, "
               "returnCode={1}, opResponse={2}",
               code, returnCode, response, more));
  };
  log("");
  if (!response.Parameters) {
    log("opResponse.Parameters is null! ");
    // Without parameters there is no finer reason, and None stands in for it so that subscribers
    // still hear of the error.
    return OnGameLogicServerErrorEvent(code, returnCode, GM::ReturnCode::None);
  }
  // Has no value until Optional returns true, so it may be used only inside that branch. When
  // parameters are there but hold no ErrorCode, the error is logged and no event is raised.
  GM::ReturnCode reason;
  if (RecordReader(this, *response.Parameters)
          .Optional<std::int16_t>(GameLogicServerParameterCode::ErrorCode, reason)) {
    log(Format("GameLogicOperationReturnCode={0}, ", reason));
    OnGameLogicServerErrorEvent(code, returnCode, reason);
  }
}

// ---- events

void BattleListener::OnEvent(const engine::EventData& event) {
  const Parameters& parameters = event.Parameters;
  // Serves the branches near the end that pick single values by key. The records above them get
  // the parameters directly.
  const RecordReader from(this, parameters);
  const auto code = static_cast<EventCode>(event.Code);
  constexpr int OBSOLETE = 72;  // servers still send it

  switch (code) {
    case EventCode::IncreaseKillstreakScoresByTime:
      return Tell(OnIncreaseKillstreakScoresByTimeEvent, parameters);
    case EventCode::DroppedPickedWeaponsStateEvent:
      return Tell(OnDroppedPickedWeaponsStateEvent, parameters);
    case EventCode::PickWeapon:
      return Tell(OnPickWeaponEvent, parameters);
    case EventCode::DropWeapon:
      return Tell(OnDropWeaponEvent, parameters);
    case EventCode::PickDroppedWeapon:
      return Tell(OnPickDroppedWeaponEvent, parameters);
    case EventCode::PassBot:
      return Tell(OnPassBotEvent, parameters);
    case EventCode::LaunchGrenadeBattleUnit:
      return Tell(OnGrenadeBattleUnitLaunchedEvent, parameters);
    case EventCode::DebugEvent:
      return Tell(OnDebugEvent, parameters);
    case EventCode::ActivateBooster:
      return Tell(OnActivateBoosterEvent, parameters);
    case EventCode::GameState:
      return Tell(OnGameStateEvent, parameters);
    case EventCode::PlayerDataReady:
      return Tell(OnPlayerDataReadyEvent, parameters);
    case EventCode::Impact:
      return Tell(OnImpactEvent, parameters);
    case EventCode::AnimationStateEvent:
      return Tell(OnAnimationStateEvent, parameters);
    case EventCode::GameStateRequest:
      return Tell(OnGameStateRequestEvent, parameters);
    case EventCode::UpdatePlayerEnergy:
      return Tell(OnUpdatedPlayerHealthEvent, parameters);
    case EventCode::UpdateScore:
      return Tell(OnUpdateScoreEvent, parameters);
    case EventCode::KillPlayer:
      return Tell(OnKillPlayerEvent, parameters);
    case EventCode::Shot:
      return Tell(OnShotEvent, parameters);
    case EventCode::Move:
      // Moves go through the finite check; a spawn or a shot doesn't, so its handlers get the
      // coordinates as they were sent.
      return TellMove(OnMoveEvent, parameters);
    case EventCode::Spawn:
      return Tell(OnSpawnEvent, parameters);
    case EventCode::BattleUnitMove:
      return TellMove(OnBattleUnitMovedEvent, parameters);
    case EventCode::BattleUnitShot:
      return Tell(OnBattleUnitMadeShotEvent, parameters);
    case EventCode::BattleUnitAdded:
      return Tell(OnBattleUnitAddedEvent, parameters);
    case EventCode::BattleUnitDestroyed:
      return Tell(OnBattleUnitDestroyedEvent, parameters);
    case EventCode::BattleUnitBlow:
      return Tell(OnBattleUnitMadeBlowEvent, parameters);
    case EventCode::FinishKillstreak:
      return Tell(OnFinishKillstreakEvent, parameters);
    case EventCode::ActivateKillstreak:
      return Tell(OnActivateKillstreakEvent, parameters);
    case EventCode::LaunchKillstreak:
      return Tell(OnLaunchKillstreakEvent, parameters);
    case EventCode::SwitchWeapon:
      return Tell(OnSwitchWeaponEvent, parameters);
    case EventCode::SpecialShot:
      return Tell(OnSpecialShotEvent, parameters);
    case EventCode::BattleUnitRemoved:
      return Tell(OnBattleUnitRemovedEvent, parameters);
    case EventCode::ReloadWeapon:
      return Tell(OnReloadWeaponEvent, parameters);
    case EventCode::GameMode_TeamSwapping:
      return Tell(OnTeamSwappingEvent, parameters);
    case EventCode::GameMode_EndRound:
      return Tell(OnEndRoundEvent, parameters);
    case EventCode::GameMode_EquipmentChoosing:
      return Tell(OnEquipmentChoosingEvent, parameters);
    case EventCode::GameMode_Round:
      return TellPhase(OnRoundEvent, parameters);
    case EventCode::GameMode_Warmup:
      return TellPhase(OnWarmupEvent, parameters);

    // Damaged ones of these four are reported whether somebody listens or not.
    case EventCode::ResetPlayersScores:
      return OnResetPlayersScoresEvent(Event::ResetPlayersScoresEvent(parameters));
    case EventCode::ResetTeamsScores:
      return OnResetTeamsScoresEvent(Event::ResetTeamsScoresEvent(parameters));
    case EventCode::LeaveSquad:
      // Built only for the sake of reading it: the record is thrown away and no event is raised.
      // The cast to void lets it stand in a return.
      return void(Event::LeaveSquadEvent(parameters));
    case EventCode::JoinSquad:
      return void(Event::JoinSquadEvent(parameters));

    case EventCode::LaunchKnife:
    case EventCode::UpdateGameMode:
    case EventCode::NotificationEvent:
      // Shared by all three codes. A LaunchKnife without Data is dropped too, although only its
      // actor number is passed on.
      if (!parameters.Has(TarskEventKey::Data)) {
        return Log::Error(
            Format("[BattleListener] nexarEvent.Parameters does not contain key TarskEventKey.Data for {0}", code));
      }
      if (code == EventCode::LaunchKnife) {
        return OnLaunchKnifeEvent(ActorOf(from));
      }
      // The conditional picks the event object, and the single call after it passes the table to
      // whichever was picked.
      return (code == EventCode::UpdateGameMode ? OnUpdateGameModeEvent
                                                : OnNotificationEvent)(from.Get<Table>(TarskEventKey::Data));

    case EventCode::ChangeTeam:
      return OnChangeTeamEvent();
    case EventCode::Chat: {
      std::string message;
      // An absent text leaves the message empty and the chat event is still raised. Team and
      // target are read with Get instead of Optional, so no default is given for them here.
      from.Optional(TarskEventKey::Data, message);
      return OnChatMessageEvent(ActorOf(from), message, from.Get<std::uint8_t>(ParameterKey::Team),
                                from.Get<std::uint8_t>(TarskEventKey::TargetActorNr));
    }
    case EventCode::RoomStateUpdated:
      return OnChangedRoomStateEvent(static_cast<RoomState>(from.Get<std::uint8_t>(ParameterKey::RoomState)));
    case EventCode::Leave:
      return OnActorLeaveRoomEvent(ActorOf(from));

    default:
      // The listed code is skipped in silence; any other unknown one is logged and ignored, so a
      // new server event doesn't break the connection.
      if (event.Code != OBSOLETE) {
        Log::Error(Format("[BattleListener.OnEvent] Unknown event from server {0}", event.Code));
      }
  }
}
