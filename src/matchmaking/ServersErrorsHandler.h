#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Life.h"
#include "matchmaking/ClientJoiningErrorType.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/battle/Codes.h"

class BattleServerConnectionController;
class GMNetworkManager;
namespace GameUI::Popups {
class GameErrorPopup;
}

// Tells the player what went wrong with a realtime server, and then leaves the battle, restarts the game or closes it.
// It is silent while a connector tries again by itself.
class ServersErrorsHandler : public engine::EventTarget {
 public:
  using NotificationType = Vexil::Network::Nexar::Battle::NotificationType;

  ServersErrorsHandler(BattleServerConnectionController& battleServerConnectionCtrl, GMNetworkManager& gameLogic)
      : _battleServerConnectionCtrl(battleServerConnectionCtrl), _gameLogic(gameLogic) {}

  // To the game-logic server.
  void Subscribe();
  void Unsubscribe() { ListenToGameLogic(false); }
  // For the length of one connection. Each call puts it behind all who listen by then.
  void SubscribeToBattleServerConnectionCtrlEvents() { ListenToBattleServer(true); }
  void UnsubscribeFromBattleServerConnectionCtrlEvents() { ListenToBattleServer(false); }
  void Dispose();

  void ShowOnAllServersRefreshingFailedPopup();
  // Closing it leads to the menu.
  void ShowConnectionLostPopup(const std::string& reason);
  void BattleNetworkManager_OnBattleNotificationEvent(NotificationType nt);

 private:
  using OperationCode = Vexil::Network::Nexar::Battle::OperationCode;
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;
  using GMReturnCode = Vexil::Network::Nexar::GM::ReturnCode;
  using GameLogicErrorType = Vexil::Network::Nexar::GM::GameLogicErrorType;

  void ListenToGameLogic(bool listens);
  void ListenToBattleServer(bool listens);
  void OnGameLogicError(GameLogicErrorType errorType, const std::string& message);
  void OnGameLogicRefusal();
  void OnGameLogicConnectionFailed();
  void OnGameLogicConnectionChanged();
  void TellThatGameLogicIsMissing();
  void OnGameLogicServerError(OperationCode opCode, ReturnCode returnCode, GMReturnCode gmReturnCode);
  void OnOperationError(OperationCode opCode, ReturnCode returnCode);
  void OnConnectionError(const std::string& reason);
  void OnDisconnected(const std::string& reason, bool isManagedDisconnection);
  void OnJoiningError(ClientJoiningErrorType error);
  std::function<void()> LeaveByError(std::string reason) const;

  // They stand on the object of the connection manager, which owns this.
  BattleServerConnectionController& _battleServerConnectionCtrl;
  GMNetworkManager& _gameLogic;
  enum class GameLogicLink { Works, Missing, MissingAndTold };
  GameLogicLink _gameLogicLink = GameLogicLink::Works;
  std::optional<float> _lastRefusal;
  engine::Ref<GameUI::Popups::GameErrorPopup> _refusalPopup;
  engine::Ref<GameUI::Popups::GameErrorPopup> _missingPopup;
};
