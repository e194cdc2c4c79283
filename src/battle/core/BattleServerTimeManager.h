#pragma once

#include <cstdint>

#include "battle/core/BattleFwd.h"
#include "foundation/ComponentSingleton.h"

// The clock of a battle: milliseconds of the battle server, in 31 bits.
class BattleServerTimeManager : public ComponentSingleton<BattleServerTimeManager> {
 public:
  // A dead player sees his killer for so long before the respawn delay begins.
  static constexpr std::int64_t KillerInfoDisplayingDurationMilliseconds = 4000;
  // So long after he may respawn, he does without asking.
  static constexpr std::int64_t AutoSpawnDelayMilliseconds = 10000;

  static std::int64_t SpawnDelayMilliseconds() { return _spawnDelay; }
  static void SetSpawnDelayMilliseconds(std::int64_t delay) { _spawnDelay = delay; }
  // Takes the delay of the room.
  static void SetRespawnDelay();

  // For what must agree within a frame. Outside a battle it is the device's own count.
  static std::int64_t NetworkTime();
  // Read anew at each call, to stamp what is sent. 0 outside a battle.
  static int ServerTimestamp();
  // Milliseconds from that moment to now, also when the clock has wrapped since. Negative before it.
  static std::int64_t Since(std::int64_t moment, std::int64_t now = ServerTimestamp());
  // More than the period lies between the two; also when the clock has wrapped or was set back.
  static bool HasPassed(int period, int since, int now) { return now < since || now - since > period; }

  void StartWork(const engine::Ref<BattleNetworkManager>& battleNetworkManager);
  void StopWork();

 protected:
  void OnFrame() override;

 private:
  inline static std::int64_t _spawnDelay = 5000;

  int _serverTime = 0;  // of this frame; 0 before it is read
  engine::Ref<BattleNetworkManager> _battleNetworkManager;

  COMPONENT(BattleServerTimeManager, engine::Component)
  FIELDS()
};
