#pragma once

#include <cstdint>
#include <optional>

#include "engine/text/DateTime.h"

// The clocks of the web server and of the clan server, as far as the device can tell: its own time and the difference
// that an answer of each taught. Seconds since 1970.
class UnixTime {
 public:
  static const engine::DateTime UnixStartTime;

  static std::int64_t GetLocalUnixSeconds();
  static std::int64_t CurrentPHPTime() { return GetLocalUnixSeconds() + TimeDifferenceWithPHP; }
  static std::int64_t CurrentClanServerTime() {
    return GetLocalUnixSeconds() + TimeDifferenceWithClanServer.value_or(TimeDifferenceWithPHP);
  }

  // Both answer the new difference.
  static std::int64_t SetTimeDifferenceWithPHP(std::int64_t phpCurrentUnixTime);
  static std::int64_t SetTimeDifferenceWithClanServer(std::int64_t clanServerCurrentUnixTime);
  inline static std::int64_t TimeDifferenceWithPHP = 0;
  // Until it is known, the web server's counts: the phone's own clock may be wrong by hours.
  inline static std::optional<std::int64_t> TimeDifferenceWithClanServer;

  static engine::DateTime UnixTimestampToDateTime(std::int64_t unixTimestampSec);
};
