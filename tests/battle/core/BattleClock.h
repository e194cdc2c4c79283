#pragma once

#include "battle/core/BattleNetworkManager.h"
#include "battle/core/BattleServerTimeManager.h"

namespace test {

// Takes the place of the battle server's clock while it lives.
class BattleClock : public BattleNetworkManager {
 public:
  // Then it begins anew.
  static constexpr int LAST = std::numeric_limits<int>::max();

  BattleClock() : BattleNetworkManager(nullptr, nullptr, nullptr) { Set(0); }

  // For both readings, as at the start of a frame.
  void Set(int milliseconds) {
    Now = milliseconds;
    BattleServerTimeManager::Instance().StartWork(this);
  }
  void SetAfter(int start, int milliseconds) { Set(static_cast<int>((std::int64_t{start} + milliseconds) & LAST)); }
  int GetServerTimestamp() const override { return Now; }

  int Now = 0;
};

}  // namespace test
