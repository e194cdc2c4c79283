/*
 * Creates a room through a BestBattleServerRoomCreatingHelper once the matchmaking screen is
 * ready, then watches it. A failure either stops with the cancel button enabled or, in infinite
 * mode, waits and runs Create again from the start.
 */
#include "matchmaking/connectors/RoomCreator.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "ui/menu/LoadingBattleWindow.h"

using engine::Log;

namespace RoomConnectionTactics {

bool RoomCreator::Create(RoomSettingsRequest roomSettings, bool infiniteAttempts) {
  if (!CheckEquippedWeapons()) {
    return false;
  }
  _infiniteAttemptsMode = infiniteAttempts;
  _roomSettings = std::move(roomSettings);
  LoadMatchmakingScreen(RoomConnectionMode::Create, _roomSettings.Map, _roomSettings.GameMode,
                        [this] { CreateRoom(); });
  _activeWithoutEnd = infiniteAttempts ? this : nullptr;
  return true;
}

void RoomCreator::Dispose() {
  BaseRoomConnector::Dispose();
  Release(_creatingHelper);
  // Another creator may hold the mark by now, so this one clears just its own.
  if (_activeWithoutEnd == this) {
    _activeWithoutEnd = nullptr;
  }
}

void RoomCreator::CreateRoom() {
  _creatingHelper = std::make_shared<BestBattleServerRoomCreatingHelper>(
      _roomSettings, [this](const RoomSettingsRequest& room) { ShowRoom(room.Map, room.GameMode); },
      [this](bool success) { OnRoomCreationWorkDone(success); });
  _creatingHelper->Create();
}

void RoomCreator::OnRoomCreationWorkDone(bool success) {
  if (success) {
    UI()->OnBattleFoundSequence();
    return WatchRoom();
  }
  // The helper has already disposed of itself, but the member still holds it and its flag. This
  // case comes before the retry, which could not help.
  if (_creatingHelper->AreAllUnsafe()) {
    return EndWithoutServers();
  }
  UI()->SetSearchingForRoomCancelBtnState(true);
  if (!_infiniteAttemptsMode) {
    return Log::Error(Format("[RoomCreator.OnRoomCreationWorkDone] STOP! result={0}", success));
  }
  Log::Error("[RoomCreator.OnRoomCreationWorkDone] FAILED!");
  Log::Error(
      "[RoomCreator.OnRoomCreationWorkDone] Failed to refresh battle servers to create a room! Wait and repeat again!");
  WaitForRoomSearching(static_cast<float>(Configuration::FindRoomIterationTimeout()), [this] {
    Dispose();
    // The parameter is a copy of the member, so moving it back into _roomSettings loses nothing.
    Create(_roomSettings, true);
  });
}

void RoomCreator::OnRoomWaitsForPlayers() {
  UI()->OnWaitingForPlayersSequence();
}

}  // namespace RoomConnectionTactics
