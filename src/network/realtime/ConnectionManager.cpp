#include "network/realtime/ConnectionManager.h"

#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "social/ClanNetworkManager.h"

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
  _errorsHandler = std::make_shared<ServersErrorsHandler>(*_battleServerConnectionController, *_gmNetworkManager);
  _clanNetworkManager = Owner().Add<::ClanNetworkManager>();
}

void ConnectionManager::ProcessBattleNotificationEvent(Vexil::Network::Nexar::Battle::NotificationType type) {
  ErrorsHandler().BattleNetworkManager_OnBattleNotificationEvent(type);
}

void ConnectionManager::Connect() {
  if (_gmNetworkManager->Connected()) {
    engine::Log::Error("[ConnectionManager] StartWork. GMNetworkManager is already Connected");
  } else {
    _gmNetworkManager->Connect();
  }
}

void ConnectionManager::Restart() {
  if (_needRestart) {
    _errorsHandler->Subscribe();
    for (const engine::Ref<INetworkController>& manager : _managers) {
      manager->Restart();
    }
    Connect();
    _needRestart = false;
  }
}

void ConnectionManager::Disponse() {
  for (const engine::Ref<INetworkController>& manager : _managers) {
    manager->Dispose();
  }
  _errorsHandler->Dispose();
}

void ConnectionManager::OnQuit() {
  ComponentSingleton::OnQuit();
  Disponse();
}
