/*
 * Brings a squad into a battle room by two routes that end in the same wait. The owner has the
 * squad signed, loads the matchmaking screen, connects, makes the squad on the battle server and
 * announces it through the social one. The others arrive with a server and a squad ID, connect
 * there and ask to join. Nearly every step goes on in a callback or event handler, and one shared
 * wait timer turns a missing answer into a failure.
 */
#include "matchmaking/connectors/SquadConnectors.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "social/squads/SquadController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/LoadingBattleWindow.h"

using engine::Log;
using GameUI::PopupManager;
using SocialCode = SquadController::ReturnCode;

namespace RoomConnectionTactics {

void SquadConnector::Dispose() {
  BaseRoomConnector::Dispose();
  Release(_connectingHelper);
  Connection().OnJoinedToRoomEvent.Remove(this, &SquadConnector::OnJoinedToRoomEvent);
}

// The wait ends in GiveUp unless it is stopped or replaced first, so a handler that gets the
// awaited answer has to call StopWaitForRoomSearching.
void SquadConnector::GiveUpAfter(float seconds) {
  WaitForRoomSearching(seconds, [this] {
    Log::Error("[SquadConnector.GiveUpAfter] A server doesn't answer");
    GiveUp();
  });
}

// Dispose goes first, so that its listeners are off before Abandon touches the connection. It is
// virtual: for the owner it also ends the listening to the squad.
void SquadConnector::GiveUp() {
  Dispose();
  Connection().Abandon();
  ShowErrorTerm("Errors/Squad_CantStartBattle");
}

void SquadConnector::AwaitRoom() {
  // The battle server may have been quicker than the social one.
  if (Connection().CurrentResponsedRoom() != nullptr) {
    // The event for this room is past, and waiting for it would only run into the timeout. Calling
    // the handler directly takes the same path as a real answer.
    return OnJoinedToRoomEvent(ReturnCode::Ok, "");
  }
  SetListening(true, Connection().OnJoinedToRoomEvent, this, &SquadConnector::OnJoinedToRoomEvent);
  GiveUpAfter(LONGEST_GATHERING);
}

// Works once per wait: the listener and the timer go before the code is looked at, so neither can
// act after the outcome is shown. Two refusals have texts of their own, the others show the raw
// code.
void SquadConnector::OnJoinedToRoomEvent(ReturnCode returnCode, const std::string& debugMsg) {
  Log::Info(Format("[SquadConnector.OnJoinedToRoomEvent] rc={0}, debugMsg={1}", returnCode, debugMsg));
  Connection().OnJoinedToRoomEvent.Remove(this, &SquadConnector::OnJoinedToRoomEvent);
  StopWaitForRoomSearching();
  if (returnCode == ReturnCode::RoomNotFound) {  // the server has given the squad up
    return ShowErrorTerm("Errors/Squad_MateDidNotCome");
  }
  if (returnCode == ReturnCode::MapNotAllowed) {
    return ShowErrorTerm("Errors/ClientJoiningErrorType_MapIsDisabled");
  }
  if (returnCode != ReturnCode::Ok) {
    return ShowErrorPopup(Format("Cant join room. ReturnCode={0}. {1}", returnCode, debugMsg));
  }
  UI()->OnBattleFound();
  WatchRoom();
}

// A managed disconnection ends the attempt like any other; the flag only reaches the log and the
// popup.
void SquadConnector::OnDisconnectedFromServerEvent(const std::string& reason, bool isManagedDisconnection) {
  Log::Info(Format("[SquadConnector.OnDisconnectedFromServerEvent] reason={0}, isManagedDisconnection={1}", reason,
                   isManagedDisconnection));
  Dispose();
  ShowErrorPopup(Format("Disconnected! isManagedDisconnection={0}", isManagedDisconnection));
}

// ---- the owner

bool CreateSquadConnector::Create(const std::shared_ptr<Squad>& squad) {
  _squad = squad;
  Log::Info(Format("[CreateSquadConnector.Create] squad={0}", squad));
  if (!CheckEquippedWeapons()) {
    Log::Error(Format(
        "[CreateSquadConnector.OnLoadingBattleSceneLoaded] CheckEquippedWeapons returned false. squad={0}", squad));
    return false;
  }
  // The captured self keeps the connector alive until the web server answers, even if its holder
  // has let it go by then.
  SquadController::Instance().SendMakeBattleSquadOnAjax(
      [this, self = shared_from_this()](const std::string& signature) { OnSignature(signature); });
  // Asked after the request on purpose: if the callback has already run with an empty signature,
  // _isRefused is set and this gives false.
  return IsSettingOut();
}

// Compares with the squad given to Create, so a change to another squad counts as gone too.
bool CreateSquadConnector::IsSettingOut() const {
  return !_isRefused && SquadController::Instance().CurrentSquad() == _squad;
}

// OnSquadMade doesn't unsubscribe itself, so its listener comes off here.
void CreateSquadConnector::Dispose() {
  SquadConnector::Dispose();
  Connection().OnMakeSquadEvent.Remove(this, &CreateSquadConnector::OnSquadMade);
  ListenToSquad(false);
}

void CreateSquadConnector::OnSignature(const std::string& signature) {
  if (!IsSettingOut()) {
    return;  // he has read that his squad is gone
  }
  // An empty signature is the refusal. The flag stays set, and from then on IsSettingOut is false.
  _isRefused = signature.empty();
  if (_isRefused) {
    Log::Error(Format("CreateSquadConnector [Create(...)] Signature is null! _squad={0}", _squad));
    return PopupManager::Instance()->ShowErrorPopup()->FillWithLocalization(
        "Errors/defaultTitle", "Errors/Squad_CantStartBattle", "Gui/btnOk", false);
  }
  _signature = signature;
  const MyRoomSettings& room = _squad->MyRoomSettings();
  // The rest of the way hangs on this callback: no battle server is contacted before it runs.
  LoadMatchmakingScreen(RoomConnectionMode::Create, room.Map(), room.GameMode(),
                        [this] { ConnectToBestBattleServer(); });
}

void CreateSquadConnector::ConnectToBestBattleServer() {
  Log::Info(Format("[CreateSquadConnector.ConnectToBestBattleServer] squadID={0}", _squad->ID()));
  const auto helper =
      std::make_shared<BestBattleServerConnectingHelper>([this](bool success) { success ? MakeSquad() : GiveUp(); });
  // The member lets Dispose release the helper. The local pointer keeps it alive should the
  // callback run inside Connect and end in Dispose.
  _connectingHelper = helper;
  helper->Connect();
}

// Timer and listener are in place before the request leaves, so that even an immediate answer is
// heard and stops the wait.
void CreateSquadConnector::MakeSquad() {
  GiveUpAfter(ConnectingHelper::LONGEST_ANSWER);
  SetListening(true, Connection().OnMakeSquadEvent, this, &CreateSquadConnector::OnSquadMade);
  Connection().MakeSquad(BattleServerConnectionController::GameLogicHost(), _squad->ID(),
                         _squad->Type() == Squad::LobbyType::Private, _signature,
                         std::make_shared<RoomSettingsRequest>(_squad->MyRoomSettings()));
}

// Passes the server's description and the new battle squad's ID on to the social server, for the
// others to follow. The wait for the squad ends here and one for the social answer begins.
void CreateSquadConnector::OnSquadMade(ReturnCode returnCode, int battleSquadID,
                                       const std::optional<engine::Table>& data) {
  const std::string server = Connection().CurrentServerInfo()->GetServerDescriptionJson();
  Log::Info(
      Format("[CreateSquadConnector.BSCC_OnMakeSquadEvent] rc={0}, squadID={1}, battleSquadID={2}, "
             "battleServerInfoJson={3}",
             returnCode, _squad->ID(), battleSquadID, server));
  StopWaitForRoomSearching();
  if (returnCode != ReturnCode::Ok) {
    return ShowErrorPopup(NameOf(returnCode));
  }
  // Has to start before the sending: if OnOthersCalled ran inside that call, a timer set
  // afterwards would replace the longer wait for the room.
  GiveUpAfter(ConnectingHelper::LONGEST_ANSWER);
  if (!SquadController::Instance().SendSquadReady(server, battleSquadID, data)) {
    OnSquadLost(true);
  }
}

void CreateSquadConnector::ListenToSquad(bool listens) {
  SquadController& squads = SquadController::Instance();
  SetListening(listens, squads.OnBattleSquadReadyOpDoneEvent, this, &CreateSquadConnector::OnOthersCalled);
  SetListening(listens, squads.OnLocalUserLeftEvent, this, &CreateSquadConnector::OnSquadLost);
}

// Serves the leave event and a failed SendSquadReady alike; the flag changes nothing.
void CreateSquadConnector::OnSquadLost(bool) {
  Log::Info(Format("[CreateSquadConnector.OnSquadLost] squad={0}", _squad));
  GiveUp();
}

// From here on the squad is no longer listened to, so a leave event doesn't stop the wait for the
// room.
void CreateSquadConnector::OnOthersCalled(SocialCode returnCode) {
  Log::Info(Format("[CreateSquadConnector.SocialNetworkManager_OnBattleSquadReadyOpDone] CurrentSquad={0}, rc={1}",
                   _squad, returnCode));
  ListenToSquad(false);
  StopWaitForRoomSearching();
  returnCode == SocialCode::Ok ? AwaitRoom() : ShowErrorPopup(Format("SendOpSquadReady error! rc={0}", returnCode));
}

// ---- the others

bool JoinSquadConnector::Join(const Vexil::Network::Config::ServerConfigPtr& battleServer, int battleSquadID) {
  _battleServer = battleServer;
  _battleSquadID = battleSquadID;
  Log::Info(Format("[JoinSquadConnector.Join()] sc={0}", battleServer));
  // This check and the next come before Abandon, so a refused call leaves the player where he is.
  if (Connection().CurrentRoomState() == Vexil::Network::Nexar::Battle::RoomState::Play) {
    Log::Error("[JoinSquadConnector.Join()] The player is in a battle");
    return false;
  }
  if (!CheckEquippedWeapons()) {
    Log::Error("[JoinSquadConnector.Join()] CheckEquippedWeapons returned false");
    return false;
  }
  // He may be searching for a battle of his own, or wait in its room.
  Connection().Abandon();
  // The call brings just a server and a squad ID, so there is no map or mode to give to the
  // screen.
  LoadMatchmakingScreen(RoomConnectionMode::Join, nullptr, GameModeType::NONE, [this] { Connect(); });
  return true;
}

// The link that Join abandoned may still be closing, so this looks again every 0.1 s. One that
// needs 0.25 s is passed at the third retry, after about 0.3 s.
void JoinSquadConnector::Connect() {
  if (Connection().IsHangingUp()) {
    return WaitForRoomSearching(0.1f, [this] { Connect(); });
  }
  const auto helper =
      std::make_shared<BattleServerConnectingHelper>([this](bool success) { OnConnectingToBattleServerDone(success); });
  _connectingHelper = helper;
  // Still false if the callback runs inside Connect. The popup's two spellings, "Cant" and
  // "Can`t", thus tell an immediate failure from a later one.
  _hasBegunToConnect = helper->Connect(_battleServer);
}

void JoinSquadConnector::OnConnectingToBattleServerDone(bool success) {
  const std::string host = BattleServerConnectionController::GameLogicHost();
  Log::Info(Format("[JoinSquadConnector.OnConnectingToBattleServerDone] success={0}, gmHost={1}, _battleSquadID={2}",
                   success, host, _battleSquadID));
  if (!success) {
    return ShowErrorPopup(
        Format("{0} connect to battle server={1}", _hasBegunToConnect ? "Can`t" : "Cant", _battleServer));
  }
  // Listens before JoinSquad is sent, or a quick answer could be missed.
  AwaitRoom();
  if (!Connection().JoinSquad(host, _battleSquadID)) {
    Log::Error(
        Format("[JoinSquadConnector.OnConnectingToBattleServerDone] Can't send JoinSquad operation! gmHost={0}, "
               "_battleSquadID={1}",
               host, _battleSquadID));
  }
}

}  // namespace RoomConnectionTactics
