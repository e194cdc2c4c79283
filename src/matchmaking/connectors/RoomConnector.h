#pragma once

#include "matchmaking/ClientJoiningErrorType.h"
#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/connectors/ConnectingHelpers.h"

namespace RoomConnectionTactics {

// Joins one room that was chosen from a list.
class RoomConnector : public BaseRoomConnector {
 public:
  // False, with a popup, when a kit lacks a weapon or the room is closed to the player.
  bool Connect(const std::shared_ptr<ResponseRoom>& room);
  void Dispose() override;
  // What speaks against the map counts before what speaks against the room.
  static ClientJoiningErrorType RefusalOf(const ResponseRoom& room);

 private:
  void RefreshBattleServers();
  void Join();
  void ShowFailure() const;

  std::shared_ptr<ResponseRoom> _roomToJoin;
  std::shared_ptr<RoomsConnectingHelper> _connectingHelper;
};

}  // namespace RoomConnectionTactics
