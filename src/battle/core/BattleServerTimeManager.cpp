/*
 * Turns the battle server's clock into one time per frame. OnFrame stores the server's timestamp,
 * and NetworkTime hands out that stored value, so that all who ask within a frame get the same
 * answer. ServerTimestamp asks the network each time and falls back on the stored value when it
 * gets 0. StartWork must supply the network first; without it NetworkTime counts by the device.
 */
#include "battle/core/BattleServerTimeManager.h"

#include "battle/core/BattleNetworkManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Time.h"

REGISTER(BattleServerTimeManager)

void BattleServerTimeManager::SetRespawnDelay() {
  // Widened before the multiplication, so that the product is formed in 64 bits: 5 becomes 5000.
  _spawnDelay = std::int64_t{Configuration::RespawnNormal()} * 1000;
}

std::int64_t BattleServerTimeManager::NetworkTime() {
  if (!HasInstance() || !Instance()._battleNetworkManager) {
    // The mask keeps the count within the same 31 bits as the server's clock, so it is never
    // negative.
    return engine::Time::Ticks() & 0x7FFFFFFF;
  }
  int& time = Instance()._serverTime;
  // Asked before the first OnFrame of a battle, it reads the clock itself. While the server gives
  // 0 this stays 0, and the next call tries again.
  if (time == 0) {
    time = ServerTimestamp();
  }
  return time;
}

int BattleServerTimeManager::ServerTimestamp() {
  const BattleNetworkManager* network = HasInstance() ? Instance()._battleNetworkManager.Get() : nullptr;
  if (network == nullptr) {
    return 0;
  }
  const int time = network->GetServerTimestamp();
  return time != 0 ? time : Instance()._serverTime;  // a lost link knows none: the battle stands still
}

// Example across the wrap: from 0x7FFFFFFF to 5 the low 32 bits of the difference are 0x80000006.
// The shift drops the top bit and leaves 12, and half of that is 6 milliseconds.
std::int64_t BattleServerTimeManager::Since(std::int64_t moment, std::int64_t now) {
  if (moment == 0) {
    return now;  // what has never been is long past
  }
  // The difference in 31 bits, with the highest of them as the sign.
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(now - moment) << 1) / 2;
}

void BattleServerTimeManager::StartWork(const engine::Ref<BattleNetworkManager>& battleNetworkManager) {
  _battleNetworkManager = battleNetworkManager;
  // Otherwise the last time of the previous battle would serve as the fallback in ServerTimestamp.
  _serverTime = 0;
}

void BattleServerTimeManager::StopWork() {
  StartWork(nullptr);
}

void BattleServerTimeManager::OnFrame() {
  _serverTime = ServerTimestamp();
}
