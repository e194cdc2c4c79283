#include "battle/core/BattleServerTimeManager.h"

#include "battle/core/BattleNetworkManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Time.h"

REGISTER(BattleServerTimeManager)

void BattleServerTimeManager::SetRespawnDelay() {
  _spawnDelay = std::int64_t{Configuration::RespawnNormal()} * 1000;
}

std::int64_t BattleServerTimeManager::NetworkTime() {
  if (!HasInstance() || !Instance()._battleNetworkManager) {
    return engine::Time::Ticks() & 0x7FFFFFFF;
  }
  int& time = Instance()._serverTime;
  if (time == 0) {
    time = ServerTimestamp();
  }
  return time;
}

int BattleServerTimeManager::ServerTimestamp() {
  const BattleNetworkManager* network = HasInstance() ? Instance()._battleNetworkManager.Get() : nullptr;
  return network != nullptr ? network->GetServerTimestamp() : 0;
}

std::int64_t BattleServerTimeManager::Since(std::int64_t moment, std::int64_t now) {
  constexpr std::int64_t TURN = std::int64_t{1} << 31;
  const std::int64_t passed = now - moment;
  return passed < -TURN / 2 ? passed + TURN : passed;
}

void BattleServerTimeManager::StartWork(const engine::Ref<BattleNetworkManager>& battleNetworkManager) {
  _battleNetworkManager = battleNetworkManager;
  _serverTime = 0;
}

void BattleServerTimeManager::StopWork() {
  StartWork(nullptr);
}

void BattleServerTimeManager::OnFrame() {
  if (const int time = ServerTimestamp(); time != 0) {  // a lost link knows none: the battle stands still
    _serverTime = time;
  }
}
