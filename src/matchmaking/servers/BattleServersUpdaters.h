#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "network/realtime/ServerConfig.h"

class BaseServerInfoListener;

// Visits all battle servers at once. An attempt fails when none of them is available, and is then made again.
class BaseBattleServersUpdater : public std::enable_shared_from_this<BaseBattleServersUpdater> {
 public:
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;
  using StepDoneHandler = std::function<void(BaseBattleServersUpdater&, bool success)>;
  using AllFailedHandler = std::function<void(BaseBattleServersUpdater&)>;
  NAMED_ENUM_IN_CLASS(State, None = 0, Refreshing = 1, Done = 100)

  // The owner runs its routine. The handlers may be empty; the second follows the first after the last attempt.
  BaseBattleServersUpdater(engine::Component& owner, StepDoneHandler onStepDone, AllFailedHandler onAllFailed);
  virtual ~BaseBattleServersUpdater() = default;

  // Empties the room list first. With infinite update it goes on after its success.
  void Refresh(const std::vector<ServerPtr>& servers, bool infiniteUpdate);
  // The handlers hear nothing more.
  void Dispose();
  bool IsInfiniteUpdate() const { return _isInfiniteUpdate; }
  // Each server has failed to prove who it is, and trying again won't help.
  bool AreAllUnsafe() const;

 protected:
  using Probes = std::vector<std::shared_ptr<BaseServerInfoListener>>;

  virtual std::shared_ptr<BaseServerInfoListener> CreateListener(const ServerPtr& server) = 0;
  virtual void OnServerRefreshedSuccessfully(BaseServerInfoListener& probe);
  const Probes& Listeners() const { return _listeners; }

 private:
  void SetState(State state);
  void StartListeners();
  static engine::Routine Pump(std::shared_ptr<BaseBattleServersUpdater> self);
  void OnServerRefreshingError(const std::string& reason, BaseServerInfoListener& probe);
  void StopAwaiting(const BaseServerInfoListener& probe);
  int CountRefreshed() const;
  void FinishOrTryRefreshingAgain(int refreshedCount);

  engine::Ref<engine::Component> _owner;
  StepDoneHandler _onServersRefreshingStepDoneHandler;
  AllFailedHandler _onAllServersFailedToRefreshHandler;
  State _state = State::None;
  bool _isInfiniteUpdate = false;
  int _failedAttempsCount = 0;  // that are still allowed
  Probes _listeners;
  Probes _serversListToRefresh;  // whose answer this attempt still waits for
  engine::RoutineHandle _updateRoutine;
};

class BattleServersPingUpdater : public BaseBattleServersUpdater {
 public:
  using BaseBattleServersUpdater::BaseBattleServersUpdater;

  // The available one with the lowest ping, even when that is high; none when none is available.
  ServerPtr GetBestServer() const;
  ServerPtr GetBestServer(int maxPing) const;

 protected:
  std::shared_ptr<BaseServerInfoListener> CreateListener(const ServerPtr& server) override;
};

// Fills the room list.
class BattleServersRoomsUpdater : public BaseBattleServersUpdater {
 public:
  using BaseBattleServersUpdater::BaseBattleServersUpdater;

 protected:
  std::shared_ptr<BaseServerInfoListener> CreateListener(const ServerPtr& server) override;
  void OnServerRefreshedSuccessfully(BaseServerInfoListener& probe) override;
};
