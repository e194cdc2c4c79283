/*
 * Counts moves per interval and turns the late ones into a percentage.
 */
#include "battle/core/movement/Lagometer.h"

#include "engine/core/Time.h"

void Lagometer::Restart() {
  BeginInterval();
  _lagValue = -1;
}

void Lagometer::BeginInterval() {
  _delayedPackagesCount = 1;
  _normalPackagesCount = 1;
  _intervalStart = static_cast<std::uint32_t>(engine::Time::Ticks());
}

void Lagometer::Report(int delta, int ping) {
  // An interval closes only when a move is reported, and that move counts for the next one. The
  // unsigned difference stays right when the tick count wraps.
  if (static_cast<std::uint32_t>(engine::Time::Ticks()) - _intervalStart >= UPDATE_INTERVAL) {
    const bool isEnough = _normalPackagesCount > MIN_PACKAGE_COUNT_PER_INTERVAL;
    // Both counters start at 1, so 199 moves with 24 late give 100 * 25 / 200 = 12.
    _lagValue = isEnough ? 100 * _delayedPackagesCount / _normalPackagesCount : -1;
    BeginInterval();
  }
  if (ping < NORMAL_PING) {
    ++_normalPackagesCount;
    _delayedPackagesCount += delta > DELAY_LIMIT ? 1 : 0;
  }
}
