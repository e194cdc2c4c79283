#pragma once

#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/connectors/ConnectingHelpers.h"
#include "matchmaking/rooms/RoomListManager.h"

namespace RoomConnectionTactics {

// Finds any room that fits. After some attempts without one it makes its own; when nobody comes to the room that it
// waits in, it plays against bots there.
class RoomFastConnector : public BaseRoomConnector {
 public:
  // It deals with failures by itself, and no error popup is wanted.
  static bool IsRoomFastConnectorActiveNow() { return _active != nullptr; }

  // False when a kit lacks a weapon.
  bool Connect(RoomSettingsRequest roomSettings);
  void Reconnect();
  void Dispose() override;

 protected:
  void OnLoadingBattleSceneLoaded() override { StartWorkingTimeCalculation(); }
  void OnRoomWaitsForPlayers() override;
  void OnRoomPlays() override;
  void OnDisconnectedFromServerEvent(const std::string& reason, bool isManagedDisconnection) override;

 private:
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;

  void QueryBattleServers();
  void ConnectToBestRoom();
  void ProcessFailedAttemps();
  void CreateRoomOnBestServer();
  void EnterJoinedRoom();

  void OnWaitingPlayersTimerFinished();
  // Without one it begins anew.
  void AwaitAnswer();
  void BSCC_OnLeftRoomEvent(ReturnCode rc);
  void OnJoinedToCreatedAIRoomHandler(ReturnCode rc, const std::string& debugMsg);

  inline static const RoomFastConnector* _active = nullptr;

  RoomSettingsRequest _roomSettings;
  int _findRoomAttemptCount = 0;  // that are left
  RoomListManager::RoomTable _availServers;
  std::shared_ptr<RoomsConnectingHelper> _connector;
  std::shared_ptr<BestBattleServerRoomCreatingHelper> _creator;
  bool _hasWaitedInVain = false;  // what follows is its last resort, a room with bots
};

}  // namespace RoomConnectionTactics
