/*
 * Visits many battle servers in a series of attempts. Refresh makes the probes and empties the
 * shared room list, StartListeners begins the connections, and the pump then updates the probes in
 * each physics step. Their answers come back through the two handlers to StopAwaiting; when nobody
 * is awaited any more, the attempt is counted and either ends the refresh or is made again. One
 * available server is enough for success. The two derived updaters choose the kind of probe, and
 * the one for rooms also stores the lists it gets.
 */
#include "matchmaking/servers/BattleServersUpdaters.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "matchmaking/servers/ServerInfoListeners.h"

using engine::Log;

BaseBattleServersUpdater::BaseBattleServersUpdater(engine::Component& owner, StepDoneHandler onStepDone,
                                                   AllFailedHandler onAllFailed)
    : _owner(owner),
      _onServersRefreshingStepDoneHandler(std::move(onStepDone)),
      _onAllServersFailedToRefreshHandler(std::move(onAllFailed)) {}

// While a refresh runs, a second call only logs an error. The probes are made here and reused when
// an attempt is repeated, which lets each of them allow more time for its answer.
void BaseBattleServersUpdater::Refresh(const std::vector<ServerPtr>& servers, bool infiniteUpdate) {
  if (_state == State::Refreshing) {
    return Log::Error("[BaseBattleServersUpdater.Refresh] Refreshing is active...");
  }
  _listeners.clear();
  for (const ServerPtr& server : servers) {
    _listeners.push_back(CreateListener(server));
  }
  _isInfiniteUpdate = infiniteUpdate;
  _failedAttempsCount = Configuration::RefreshBattleServerAttemptsCount();
  RoomListManager::Instance().Clear();
  SetState(State::Refreshing);
  StartListeners();
}

void BaseBattleServersUpdater::Dispose() {
  Log::Info(Format("[BaseBattleServersUpdater.Dispose] _Listeners.Count={0}", _listeners.size()));
  _isInfiniteUpdate = false;
  // Must come before the probes hang up: a disconnect reported during that would otherwise find
  // the state Refreshing in StopAwaiting and could begin a new attempt.
  SetState(State::Done);
  for (const auto& probe : std::exchange(_listeners, {})) {
    probe->Dispose();
  }
  _serversListToRefresh.clear();
  _onServersRefreshingStepDoneHandler = nullptr;
  _onAllServersFailedToRefreshHandler = nullptr;
  if (_owner) {
    _owner->StopRoutine(_updateRoutine);
  }
}

bool BaseBattleServersUpdater::AreAllUnsafe() const {
  // Also true for an empty list, as before the first Refresh and after Dispose.
  return std::ranges::all_of(_listeners, [](const auto& probe) { return probe->IsUnsafe(); });
}

void BaseBattleServersUpdater::SetState(State state) {
  _state = state;
  Log::Info(Format("[BaseBattleServersUpdater._State_set] __state = {0}", state));
}

void BaseBattleServersUpdater::StartListeners() {
  _serversListToRefresh.clear();
  for (const auto& probe : _listeners) {
    // The bound member is virtual, so a derived override gets the call first. A probe that begins
    // no connection isn't awaited.
    if (probe->Start(_isInfiniteUpdate, std::bind_front(&BaseBattleServersUpdater::OnServerRefreshedSuccessfully, this),
                     std::bind_front(&BaseBattleServersUpdater::OnServerRefreshingError, this))) {
      _serversListToRefresh.push_back(probe);
    }
  }
  // A repeated attempt gets a pump of its own, with the start delay again. shared_from_this needs
  // an updater that a shared_ptr owns.
  _owner->StopRoutine(_updateRoutine);
  _updateRoutine = _owner->StartRoutine(Pump(shared_from_this()));
}

// Holds the updater and its probes, since a handler may dispose of them from inside the pump.
engine::Routine BaseBattleServersUpdater::Pump(std::shared_ptr<BaseBattleServersUpdater> self) {
  const Probes probes = self->_listeners;
  bool awaitsNobody = self->_serversListToRefresh.empty();
  // Tells later whether a probe's callback has already closed this attempt during the updates;
  // closing it twice would use up two attempts.
  const int attempt = self->_failedAttempsCount;
  co_await engine::Seconds(Configuration::DelaySecBeforeBattleServerInfoStartedToUpdate());
  // With infinite update the state stays Refreshing after a success, so the probes that remain
  // connected are still updated.
  while (self->_state == State::Refreshing) {
    co_await engine::NextPhysicsStep();
    for (const auto& probe : probes) {
      probe->Update();
    }
    // No answer would ever end such an attempt.
    if (std::exchange(awaitsNobody, false) && self->_state == State::Refreshing &&
        self->_failedAttempsCount == attempt) {
      self->FinishOrTryRefreshingAgain(self->CountRefreshed());
    }
  }
}

void BaseBattleServersUpdater::OnServerRefreshedSuccessfully(BaseServerInfoListener& probe) {
  Log::Info(Format("[BaseBattleServersUpdater.OnServerRefreshedSuccessfully] {0}", probe));
  // One server is enough for success, so from now on those still in their handshake are held to
  // their time limit.
  for (const auto& other : _listeners) {
    other->Hurry();
  }
  StopAwaiting(probe);
}

void BaseBattleServersUpdater::OnServerRefreshingError(const std::string& reason, BaseServerInfoListener& probe) {
  Log::Info(Format("[BaseBattleServersUpdater.OnServerRefreshingError] {0}, reason={1}", probe, reason));
  StopAwaiting(probe);
}

void BaseBattleServersUpdater::StopAwaiting(const BaseServerInfoListener& probe) {
  std::erase_if(_serversListToRefresh, [&](const auto& awaited) { return awaited.get() == &probe; });
  // Also reached by a probe that was no longer awaited. With infinite update, one that fails after
  // the success can thus cause another count and another call of the step handler.
  if (_serversListToRefresh.empty() && _state == State::Refreshing) {
    FinishOrTryRefreshingAgain(CountRefreshed());
  }
}

// Counts the probes whose visit is over and whose server takes players. With one unfinished, one
// unavailable and two available, the result is 2.
int BaseBattleServersUpdater::CountRefreshed() const {
  int count = 0;
  for (const auto& probe : _listeners) {
    const std::string& host = probe->ServerConfig()->Host();
    if (!probe->IsRefreshed()) {
      Log::Error(
          Format("[BaseBattleServersUpdater.CheckRefreshingFinish] SERVER HAS NOT BEEN REFRESHED! Host={0}", host));
    } else if (!probe->IsAvailable()) {
      Log::Error(
          Format("[BaseBattleServersUpdater.CheckRefreshingFinish] SERVER HAS BEEN IGNORED! Host={0}, IsAvailable={1}",
                 host, false));
    } else {
      ++count;
    }
  }
  return count;
}

void BaseBattleServersUpdater::FinishOrTryRefreshingAgain(int refreshedCount) {
  const bool success = refreshedCount > 0;
  if (!success) {
    Log::Error(Format("[BaseBattleServersUpdater.FinishOrTryRefreshingAgain] (UPDATER) ATTEMPT #{0} IS DONE!",
                      Configuration::RefreshBattleServerAttemptsCount() - _failedAttempsCount + 1));
    // With 3 attempts allowed, the count goes from 3 to 2 and from 2 to 1, each time starting the
    // probes again; from 1 to 0 it ends the refresh as failed.
    if (--_failedAttempsCount > 0) {
      return StartListeners();
    }
    Log::Error(Format(
        "[BaseBattleServersUpdater.FinishOrTryRefreshingAgain] (UPDATER) ALL BATTLE SERVERS WERE FAILED TO REFRESH! "
        "refreshed servers count={0}, total servers to refresh={1}, listeners count={2}, _failedAttempsCount={3}",
        refreshedCount, _serversListToRefresh.size(), _listeners.size(), _failedAttempsCount));
  }
  if (!success || !_isInfiniteUpdate) {
    SetState(State::Done);
  }
  // Called through a copy, because the handler may call Dispose, which clears the field.
  if (const StepDoneHandler handler = _onServersRefreshingStepDoneHandler) {
    handler(*this, success);
  }
  // Read only after the first handler has run, so a Dispose in there silences this one too.
  if (const AllFailedHandler handler = _onAllServersFailedToRefreshHandler; handler && !success) {
    handler(*this);
  }
}

// ---- pings

std::shared_ptr<BaseServerInfoListener> BattleServersPingUpdater::CreateListener(const ServerPtr& server) {
  return std::make_shared<BattleServerPingListener>(server);
}

BattleServersPingUpdater::ServerPtr BattleServersPingUpdater::GetBestServer() const {
  // This search logs an error when no server is under the configured limit, even if the second
  // one, which takes slower servers, then succeeds.
  const ServerPtr best = GetBestServer(Configuration::GAME_SRV_MAX_PING());
  return best != nullptr ? best : GetBestServer(std::numeric_limits<int>::max());
}

BattleServersPingUpdater::ServerPtr BattleServersPingUpdater::GetBestServer(int maxPing) const {
  Log::Info(Format("[BattleServersPingUpdater.GetBestServer] _serverListeners.Count={0}", Listeners().size()));
  ServerPtr best;
  int lowest = maxPing;
  for (const auto& probe : Listeners()) {
    const ServerPtr& server = probe->ServerConfig();
    const int ping = server->NexarPing();  // as measured: most probes have hung up by now, and have none of their own
    Log::Info(Format(
        "[BattleServersPingUpdater.GetBestServer] IsAvailable={0}, IsRefreshed={1}, Host={2}, Ping={3}, MaxPing={4}",
        probe->IsAvailable(), probe->IsRefreshed(), server->Host(), ping, maxPing));
    // The limit itself is excluded and the first of equals wins: with a limit of 200 and pings of
    // 200, 50 and 50, the second server is chosen.
    if (probe->IsAvailable() && probe->IsRefreshed() && ping < lowest) {
      best = server;
      lowest = ping;
    }
  }
  Log::Info(Format("[BattleServersPingUpdater.GetBestServer] bestServer.ServerConfig={0}",
                   best != nullptr ? best->ToText() : "bestServer is null"));
  if (best == nullptr) {
    Log::Error("[BattleServersPingUpdater.GetBestServer] bestServer is null");
  }
  return best;
}

// ---- rooms

std::shared_ptr<BaseServerInfoListener> BattleServersRoomsUpdater::CreateListener(const ServerPtr& server) {
  return std::make_shared<BattleServerInfoListener>(server);
}

void BattleServersRoomsUpdater::OnServerRefreshedSuccessfully(BaseServerInfoListener& probe) {
  // The cast holds because CreateListener of this class makes no other kind of probe.
  if (const auto& rooms = static_cast<BattleServerInfoListener&>(probe).Rooms()) {
    const ServerPtr& server = probe.ServerConfig();
    // Before the base call, which may close the attempt and run the step handler; that handler
    // then finds these rooms in the list.
    RoomListManager::Instance().Add(server, *rooms);
    Log::Info(Format(
        "[BattleServersRoomsUpdater.OnServerRefreshedSuccessfully] Added rooms from {0}, added {1} rooms. Ping={2}",
        server->Host(), rooms->size(), server->NexarPing()));
  }
  BaseBattleServersUpdater::OnServerRefreshedSuccessfully(probe);
}
