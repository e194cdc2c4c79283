/*
 * Turns failures of the game-logic server and of the battle servers into a popup and a follow-up
 * that runs when the popup closes: leave the room, restart the game or close it. The handlers log
 * the event, choose a translation term and pass the follow-up to ShowErrorPopup, which may drop
 * both while a connector is still trying. Listening to the game-logic server lasts from Subscribe
 * to Unsubscribe, listening to a battle server for one connection. The state of the game-logic
 * link is remembered, so that repeated failed tries don't bring up the same news in the menu again
 * and again.
 */
#include "matchmaking/ServersErrorsHandler.h"

#include "boot/CustomSceneManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/connectors/RoomCreator.h"
#include "matchmaking/connectors/RoomFastConnector.h"
#include "network/realtime/GMNetworkManager.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using engine::Log;
using GameUI::Popups::GameErrorPopup;
using namespace RoomConnectionTactics;

namespace {

// ByItself lets a timer close the popup too, so the follow-up happens even with nobody at the
// screen. ByPlayer waits for the player.
enum class Closes { ByPlayer, ByItself };

// Returns null when the popup is held back. The follow-up is then dropped with it, so a caller
// that has to be sure the player was told must check the result.
engine::Ref<GameErrorPopup> ShowErrorPopup(const std::string& msgTerm, Closes closes,
                                           std::function<void()> onClosed = nullptr) {
  const std::string title = engine::Localisation::Translate("Errors/defaultTitle");
  const std::string msg = engine::Localisation::Translate(msgTerm);
  // These connectors try again by themselves, unless they wait for what may never come.
  if ((RoomFastConnector::IsRoomFastConnectorActiveNow() || RoomCreator::IsRoomCreatorActiveNowInInfiniteMode()) &&
      !BaseRoomConnector::IsWaitingForGameLogic()) {
    Log::Error(Format("[SEH.ShowErrorPopup(...)] Ignored error! title={0}, msg={1}", title, msg));
    return nullptr;
  }
  const engine::Ref<GameErrorPopup> popup = GameUI::PopupManager::Instance()->ShowErrorPopup();
  // The listener below runs when the popup is destroyed, so it logs this copy of the id and
  // doesn't ask the popup.
  const int id = popup->InstanceId();
  const bool byTimer = closes == Closes::ByItself;
  Log::Error(Format("[SEH.ShowErrorPopup(...)] msg={0}, destroyByTimer={1}, instanceID={2}", msg, byTimer, id));
  popup->FilltWithText(title, msg, byTimer);
  popup->AddDestroyEventListener([=](const std::string& result, const std::any&) {
    // A popup that goes with another result, not closed by the player or the timer, doesn't run
    // its follow-up.
    if (result == GameErrorPopup::IS_CLOSED_BY_USER_OR_TIMOUT) {
      Log::Info(Format("[SEH.ShowErrorPopup(...)] Error popup has been destroyed! msg={0}, instanceID={1}", msg, id));
      if (onClosed) {
        engine::Guarded(onClosed);
      }
    }
  });
  return popup;
}

// Makes the action without running it. The reason is taken by value because the handler that gave
// it has long returned when the popup closes.
std::function<void()> CloseGame(std::string reason) {
  return [reason] { CustomSceneManager::Instance().CloseTheGame(reason); };
}

std::function<void()> RestartGame(std::string reason) {
  return [reason] { CustomSceneManager::Instance().RestartGame(false, reason); };
}

}  // namespace

// The action holds the connection controller and not this handler, so closing the popup doesn't
// touch the handler.
std::function<void()> ServersErrorsHandler::LeaveByError(std::string reason) const {
  return [connection = engine::Ref<BattleServerConnectionController>(_battleServerConnectionCtrl), reason] {
    connection->LeaveRoomByError(reason);
  };
}

// Each subscription starts from a link that works, so a loss noted earlier isn't reported as news.
void ServersErrorsHandler::Subscribe() {
  _gameLogicLink = GameLogicLink::Works;
  ListenToGameLogic(true);
}

void ServersErrorsHandler::ListenToGameLogic(bool listens) {
  SetListening(listens, _gameLogic.OnConnectionFailed, this, &ServersErrorsHandler::OnGameLogicConnectionFailed);
  SetListening(listens, _gameLogic.OnChangeConnectionState, this, &ServersErrorsHandler::OnGameLogicConnectionChanged);
  SetListening(listens, _gameLogic.OnErrorEvent, this, &ServersErrorsHandler::OnGameLogicError);
}

// BaseRoomConnector::WatchRoom calls this after adding its own listeners. On a lost connection the
// connector has then disposed of itself before these handlers want to show a popup.
void ServersErrorsHandler::ListenToBattleServer(bool listens) {
  BattleServerConnectionController& connection = _battleServerConnectionCtrl;
  SetListening(listens, connection.OnGameLogicServerErrorEvent, this, &ServersErrorsHandler::OnGameLogicServerError);
  SetListening(listens, connection.OnOperationErrorEvent, this, &ServersErrorsHandler::OnOperationError);
  SetListening(listens, connection.OnConnectionErrorEvent, this, &ServersErrorsHandler::OnConnectionError);
  SetListening(listens, connection.OnDisconnectedFromServerEvent, this, &ServersErrorsHandler::OnDisconnected);
  SetListening(listens, connection.OnJoiningClientErrorEvent, this, &ServersErrorsHandler::OnJoiningError);
}

void ServersErrorsHandler::Dispose() {
  Log::Info("[SEH.Dispose()]");
  UnsubscribeFromBattleServerConnectionCtrlEvents();
  Unsubscribe();
}

// ---- the game-logic server

void ServersErrorsHandler::OnGameLogicError(GameLogicErrorType errorType, const std::string& message) {
  Log::Error(Format("[SEH.GameLogic_OnErrorEvent] errorType={0}, msg={1}", errorType, message));
  // Enum values are written by name: AuthError gives Errors/GameLogicErrorType_AuthError, the same
  // term that OnGameLogicRefusal spells out. Renaming a value therefore breaks its translation.
  const std::string term = Format("Errors/GameLogicErrorType_{0}", errorType);
  switch (errorType) {
    case GameLogicErrorType::AuthError:
      return OnGameLogicRefusal();
    case GameLogicErrorType::DataReadError:
    case GameLogicErrorType::DataBrokenError:
      // The popup closes by timer too, and then the player leaves the room; the game itself keeps
      // running.
      ShowErrorPopup(term, Closes::ByItself,
                     LeaveByError(Format("SEH.GameLogic_OnErrorEvent errorType={0}", errorType)));
      return;
    case GameLogicErrorType::MultijoinError:
      ShowErrorPopup(term, Closes::ByItself, CloseGame("GameLogicErrorType.MultijoinError"));
      return;
    default:
      return;
  }
}

// A new log-in helps whose session has ended. A server that soon refuses the new one too refuses everybody: then the
// player says when to try again, or each client would log in all the time. Who searches for a battle has just said so,
// and would search for ever.
void ServersErrorsHandler::OnGameLogicRefusal() {
  constexpr float SOON = 300;  // seconds
  const float now = engine::Time::RealNow();
  // The time of this refusal is stored whatever happens next, so the gap is measured between
  // refusals and not between restarts. With refusals at 1000, 1200 and 1600 seconds, the first
  // restarts, the second comes after 200 and asks the player, and the third comes after 400 and
  // restarts again.
  const std::optional<float> last = std::exchange(_lastRefusal, now);
  const auto restart = RestartGame("GameLogicErrorType.AuthError");
  if (!last || now - *last > SOON || CustomSceneManager::CurrentScene().Name() == SceneNames::LoadingBattle) {
    restart();
  } else if (!_refusalPopup && CustomSceneManager::IsCurrentSceneIsMenu()) {
    _refusalPopup = ShowErrorPopup("Errors/GameLogicErrorType_AuthError", Closes::ByPlayer, restart);
  }
}

void ServersErrorsHandler::OnGameLogicConnectionFailed() {
  Log::Error("[SEH.GameLogic_OnConnectionFailed]");
  // Only a link that worked becomes Missing. If MissingAndTold went back to Missing, each failed
  // try would bring the popup up again in the menu.
  if (_gameLogicLink == GameLogicLink::Works) {
    _gameLogicLink = GameLogicLink::Missing;
  }
  TellThatGameLogicIsMissing();
}

// Also after each try that has failed.
void ServersErrorsHandler::OnGameLogicConnectionChanged() {
  if (_gameLogic.Connected()) {
    _gameLogicLink = GameLogicLink::Works;
  }
  // Needed for a loss that happened during a battle: the link stays Missing there, and the next
  // failed try in the menu tells the player. After a successful connection the call has no effect,
  // as both conditions below ask for a link that doesn't work.
  TellThatGameLogicIsMissing();
}

// Once in the menu; and who searches for a battle may wait for it without end. A battle goes on without it.
void ServersErrorsHandler::TellThatGameLogicIsMissing() {
  // The two cases differ in how often they may fire. News is told once, since MissingAndTold rules
  // it out afterwards; a search that waits for the server can bring the popup up again after it
  // was closed.
  const bool isNews = _gameLogicLink == GameLogicLink::Missing && CustomSceneManager::IsCurrentSceneIsMenu();
  const bool isWaitedFor = _gameLogicLink != GameLogicLink::Works && BaseRoomConnector::IsWaitingForGameLogic();
  if (_missingPopup || !(isNews || isWaitedFor)) {
    return;
  }
  _missingPopup =
      ShowErrorPopup("Errors/CantConnectToGMServer", Closes::ByPlayer, [leave = LeaveByError("No game-logic server")] {
        // Asked when the popup closes and not when it opens: by then the server may have answered,
        // or there may have been no search at all, and then there is nothing to leave.
        if (BaseRoomConnector::IsWaitingForGameLogic()) {
          leave();
        }
      });
  // A popup that was held back leaves the link Missing, so a later try can still tell the player.
  if (_missingPopup) {
    _gameLogicLink = GameLogicLink::MissingAndTold;
  }
}

// ---- battle servers

void ServersErrorsHandler::ShowOnAllServersRefreshingFailedPopup() {
  Log::Error("[SEH.ShowOnAllServersRefreshingFailedPopup]");
  // The restart brings a new log-in, and a log-in is what names the servers.
  ShowErrorPopup("Errors/CantRefreshAnyBattleServer", Closes::ByPlayer,
                 RestartGame("All battle servers were failed to refresh!"));
}

void ServersErrorsHandler::BattleNetworkManager_OnBattleNotificationEvent(NotificationType nt) {
  using enum Vexil::Network::Nexar::Battle::NotificationType;
  // One text serves as the log line and as the reason for leaving, so the two can be matched.
  const std::string what = Format("SEH.BattleNetworkManager_OnBattleNotificationEvent nt={0}", nt);
  Log::Error(what);
  // These four kinds put the player out of the battle. Another kind is logged and has no effect on
  // the game.
  if (nt == MoveCheating || nt == TimeCheating || nt == PingOverhead || nt == ActivityIdle) {
    ShowErrorPopup(Format("Errors/BattleNotificationType_{0}", nt), Closes::ByItself, LeaveByError(what));
  } else {
    Log::Error(Format("[SEH.ProcessBattleNotificationType()] Unexpected Notification Type: {0}", nt));
  }
}

// For errors of the game-logic server that arrive by way of the battle server. A multijoin closes
// the game, as it does in OnGameLogicError; the other codes restart it.
void ServersErrorsHandler::OnGameLogicServerError(OperationCode opCode, ReturnCode returnCode,
                                                  GMReturnCode gmReturnCode) {
  Log::Error(Format("[SEH.BattleServerConnectionCtrl_OnGameLogicServerErrorEvent] opCode={0}, reCode={1}, gmCode={2}",
                    opCode, returnCode, gmReturnCode));
  const std::string reason = Format("GMReturnCode.{0}", gmReturnCode);
  ShowErrorPopup("Errors/GameLogicServerErrorFromBattleServer", Closes::ByItself,
                 gmReturnCode == GMReturnCode::GLPlayerMultijoinError ? CloseGame(reason) : RestartGame(reason));
}

void ServersErrorsHandler::OnOperationError(OperationCode opCode, ReturnCode returnCode) {
  const std::string what =
      Format("SEH.BattleServerConnectionCtrl_OnOperationErrorEvent opCode={0}, reCode={1}", opCode, returnCode);
  Log::Error(what);
  // The double underscore belongs to the translation key.
  const std::string term = Format("Errors/BattleReturnCode__{0}", returnCode);
  switch (returnCode) {
    case ReturnCode::UnkownError:
    case ReturnCode::SystemError:
    case ReturnCode::PlayerIsKicked:
    case ReturnCode::ServerActorCount:
      ShowErrorPopup(term, Closes::ByItself, LeaveByError(what));
      return;
    case ReturnCode::AuthInvalid:
      ShowErrorPopup(term, Closes::ByItself, CloseGame(Format("{0}:BattleReturnCode.AuthInvalid", opCode)));
      return;
    // Logged above, but neither shown to the player nor sent to ExceptionAnalytic like the unknown
    // codes below.
    case ReturnCode::MaxPlayers:
      return;
    default:
      ExceptionAnalytic::Instance().AddException(
          "[SEH.BattleServerConnectionCtrl_OnOperationErrorEvent(...)] Unknown return code! opCode={0}, reCode={1}",
          opCode, returnCode);
  }
}

void ServersErrorsHandler::OnConnectionError(const std::string& reason) {
  const std::string what = "[SEH.BattleServerConnectionCtrl_OnConnectionErrorEvent] reason=" + reason;
  Log::Error(what);
  ShowErrorPopup("Errors/BattleServerConnectionError", Closes::ByItself, LeaveByError(what));
}

void ServersErrorsHandler::OnDisconnected(const std::string& reason, bool isManagedDisconnection) {
  const std::string what =
      Format("[SEH.BattleServerConnectionCtrl_OnDisconnectedFromServerEvent] reason={0}, isManagedDisconnection={1}",
             reason, isManagedDisconnection);
  // A managed disconnection is no error: it gets an info line, no popup and no leaving of the
  // room.
  if (isManagedDisconnection) {
    return Log::Info(what);
  }
  Log::Error(what);
  ShowConnectionLostPopup(what);
}

void ServersErrorsHandler::ShowConnectionLostPopup(const std::string& reason) {
  ShowErrorPopup("Errors/HaveBeenDisconnectedFromBattleServer_Unmanaged", Closes::ByPlayer, LeaveByError(reason));
}

void ServersErrorsHandler::OnJoiningError(ClientJoiningErrorType error) {
  Log::Error(Format("[SEH.BattleServerConnectionCtrl_OnJoiningClientErrorEvent] error={0}", error));
  // The range relies on the order of the enum and includes both ends. A value added between them
  // gets a popup and needs a translation; one outside is just logged.
  if (error >= ClientJoiningErrorType::HaveNotJoinedToLobby && error <= ClientJoiningErrorType::WrongPassword) {
    // Without a follow-up: closing this popup changes neither room nor scene from here.
    ShowErrorPopup(Format("Errors/ClientJoiningErrorType_{0}", error), Closes::ByPlayer);
  }
}
