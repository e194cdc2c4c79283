/*
 * Holds at most one ping updater and one rooms updater, each in its own field, so the two kinds
 * can run side by side.
 */
#pragma once

#include "matchmaking/servers/BattleServersUpdaters.h"
#include "network/realtime/INetworkController.h"

// Refreshes the pings or the room lists of all battle servers. A new refresh ends the one of its kind that runs.
class BattleServersManager : public engine::Component, public INetworkController {
 public:
  using StepDoneHandler = BaseBattleServersUpdater::StepDoneHandler;
  using AllFailedHandler = BaseBattleServersUpdater::AllFailedHandler;

  std::shared_ptr<BattleServersPingUpdater> UpdateServersPing(StepDoneHandler onStepDone,
                                                              AllFailedHandler onAllFailed = nullptr);
  std::shared_ptr<BattleServersRoomsUpdater> UpdateServerRooms(bool infiniteUpdate, StepDoneHandler onStepDone,
                                                               AllFailedHandler onAllFailed = nullptr);
  void DisposePingUpdaterIfNeeded();
  void DisposeRoomsUpdaterIfNeeded();

  void Init() override {}
  void Restart() override {}
  void Dispose() override;

 protected:
  // The updaters run their routines on this component, so they are ended together with it.
  void OnDestroyed() override { Dispose(); }

 private:
  // Stays set after the refresh is done, until the next one or a Dispose. Disposing drops the
  // probes, so GetBestServer on a returned updater then finds no server.
  std::shared_ptr<BattleServersPingUpdater> _currentPingUpdater;
  std::shared_ptr<BattleServersRoomsUpdater> _currentRoomsUpdater;

  COMPONENT(BattleServersManager, engine::Component)
  FIELDS()
};
