#pragma once

#include <cstdint>

// Measures this client's link by the gaps between the moves of players whose own links are good.
class Lagometer {
 public:
  static constexpr int UPDATE_INTERVAL = 5000;  // milliseconds, as the next two
  static constexpr int DELAY_LIMIT = 200;
  static constexpr int NORMAL_PING = 150;
  static constexpr int MIN_PACKAGE_COUNT_PER_INTERVAL = 100;

  // Percent of the moves of the last interval that came late; -1 while there were too few to tell.
  static int LagValue() { return _lagValue; }
  static void Restart();
  // The milliseconds since the same player's move before, and his ping.
  static void Report(int delta, int ping);

 private:
  static void BeginInterval();

  inline static int _lagValue = -1;
  inline static int _delayedPackagesCount = 1;
  inline static int _normalPackagesCount = 1;
  inline static std::uint32_t _intervalStart = 0;  // on the device's count
};
