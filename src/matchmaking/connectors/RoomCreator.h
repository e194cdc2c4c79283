#pragma once

#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/connectors/ConnectingHelpers.h"

namespace RoomConnectionTactics {

// Makes a new room on the server with the lowest ping.
class RoomCreator : public BaseRoomConnector {
 public:
  // It deals with failures by itself, and no error popup is wanted.
  static bool IsRoomCreatorActiveNowInInfiniteMode() { return _activeWithoutEnd != nullptr; }

  // False when a kit lacks a weapon. After its one attempt has failed, only the cancel button is left.
  bool Create(RoomSettingsRequest roomSettings, bool infiniteAttempts);
  void Dispose() override;

 protected:
  void OnRoomWaitsForPlayers() override;

 private:
  void CreateRoom();
  void OnRoomCreationWorkDone(bool success);

  inline static const RoomCreator* _activeWithoutEnd = nullptr;

  RoomSettingsRequest _roomSettings;
  bool _infiniteAttemptsMode = false;
  std::shared_ptr<BestBattleServerRoomCreatingHelper> _creatingHelper;
};

}  // namespace RoomConnectionTactics
