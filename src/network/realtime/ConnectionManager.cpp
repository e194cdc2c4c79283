#include "network/realtime/ConnectionManager.h"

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
  _clanNetworkManager = Owner().Add<::ClanNetworkManager>();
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
}

void ConnectionManager::OnQuit() {
  ComponentSingleton::OnQuit();
  Disponse();
}
