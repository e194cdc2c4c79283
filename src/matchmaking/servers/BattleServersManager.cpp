/*
 * Starts refreshes over all battle servers from the configuration and keeps the current updater of
 * each kind. An update first disposes of the earlier updater of its kind, then creates one, starts
 * it and returns it, so the caller shares it with the manager. Pings and rooms don't stop each
 * other, but both empty the same room list when they start.
 */
#include "matchmaking/servers/BattleServersManager.h"

#include "network/realtime/ServerConfigManager.h"

REGISTER(BattleServersManager)

using Vexil::Network::Config::ServerConfigManager;

std::shared_ptr<BattleServersPingUpdater> BattleServersManager::UpdateServersPing(StepDoneHandler onStepDone,
                                                                                  AllFailedHandler onAllFailed) {
  DisposePingUpdaterIfNeeded();
  _currentPingUpdater =
      std::make_shared<BattleServersPingUpdater>(*this, std::move(onStepDone), std::move(onAllFailed));
  // Pings are measured in one round, without infinite update; the updater stays readable for
  // GetBestServer afterwards.
  _currentPingUpdater->Refresh(ServerConfigManager::Instance().GetAllBattleServers(), false);
  return _currentPingUpdater;
}

std::shared_ptr<BattleServersRoomsUpdater> BattleServersManager::UpdateServerRooms(bool infiniteUpdate,
                                                                                   StepDoneHandler onStepDone,
                                                                                   AllFailedHandler onAllFailed) {
  DisposeRoomsUpdaterIfNeeded();
  _currentRoomsUpdater =
      std::make_shared<BattleServersRoomsUpdater>(*this, std::move(onStepDone), std::move(onAllFailed));
  _currentRoomsUpdater->Refresh(ServerConfigManager::Instance().GetAllBattleServers(), infiniteUpdate);
  return _currentRoomsUpdater;
}

void BattleServersManager::DisposePingUpdaterIfNeeded() {
  // The field is emptied first, so a nested call during Dispose finds nothing left to do.
  if (const auto updater = std::exchange(_currentPingUpdater, nullptr)) {
    updater->Dispose();
  }
}

void BattleServersManager::DisposeRoomsUpdaterIfNeeded() {
  if (const auto updater = std::exchange(_currentRoomsUpdater, nullptr)) {
    updater->Dispose();
  }
}

void BattleServersManager::Dispose() {
  DisposePingUpdaterIfNeeded();
  DisposeRoomsUpdaterIfNeeded();
}
