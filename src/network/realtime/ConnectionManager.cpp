/*
 * Sets up the network managers on one object and takes them together through start, restart and
 * shutdown. InitializeSingleton adds and initialises them; Restart then subscribes the errors
 * handler, restarts each manager and connects three of the links. Disponse runs over the same
 * list, and OnQuit ends with it.
 */
#include "network/realtime/ConnectionManager.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadInvitationManager.h"
#include "ui/menu/tools/FPSDisplay.h"

REGISTER(ConnectionManager)

template <class T>
engine::Ref<T> ConnectionManager::AddManager() {
  const engine::Ref<T> manager = Owner().Add<T>();
  _managers.push_back(manager);
  manager->Init();
  return manager;
}

void ConnectionManager::InitializeSingleton() {
  ComponentSingleton::InitializeSingleton();
  _gmNetworkManager = AddManager<::GMNetworkManager>();
  _battleServerConnectionController = AddManager<::BattleServerConnectionController>();
  _battleServersManager = AddManager<::BattleServersManager>();
  // The handler is given references to two managers, so both must have been added before it is
  // made.
  _errorsHandler = std::make_shared<ServersErrorsHandler>(*_battleServerConnectionController, *_gmNetworkManager);
  _clanNetworkManager = AddManager<::ClanNetworkManager>();
  _socialNetworkManager = AddManager<::SocialNetworkManager>();
  _squadInvitationManager = AddManager<::SquadInvitationManager>();
}

void ConnectionManager::ProcessBattleNotificationEvent(Vexil::Network::Nexar::Battle::NotificationType type) {
  ErrorsHandler().BattleNetworkManager_OnBattleNotificationEvent(type);
}

void ConnectionManager::Connect() {
  const auto connect = [](auto& link) {
    if (link.Connected()) {
      engine::Log::Error(Format("[ConnectionManager] StartWork. {0} is already Connected", link.Class().Name()));
    } else {
      // Each link is guarded by itself, so a throw from the game-logic link doesn't keep the clan
      // and social links from connecting.
      engine::Guarded([&] { link.Connect(); });  // the log-in may have named no server for it
    }
  };
  connect(*_gmNetworkManager);
  connect(*_clanNetworkManager);
  connect(*_socialNetworkManager);
}

void ConnectionManager::Restart() {
  if (_needRestart) {
    _errorsHandler->Subscribe();
    for (const engine::Ref<INetworkController>& manager : _managers) {
      manager->Restart();
    }
    // Comes after the loop because GMNetworkManager, for one, attaches its listener handlers in
    // Restart and would miss events of a link opened earlier.
    Connect();
    // Cleared last: if a step above throws, the restart stays due.
    _needRestart = false;
  }
}

void ConnectionManager::Disponse() {
  for (const engine::Ref<INetworkController>& manager : _managers) {
    manager->Dispose();
  }
  _errorsHandler->Dispose();
}

void ConnectionManager::OnAfterFrame() {
  FPSDisplay::Instance().AddPing(_battleServerConnectionController->Ping() / 2);
}

void ConnectionManager::OnQuit() {
  ComponentSingleton::OnQuit();
  Disponse();
}
