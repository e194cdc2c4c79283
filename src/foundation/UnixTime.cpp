/*
 * Each server answer passes through Learn, which logs and returns server time minus device time;
 * the setters store that, and the current server times are later derived by adding it to the
 * device's clock.
 */
#include "foundation/UnixTime.h"

#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

const engine::DateTime UnixTime::UnixStartTime(1970, 1, 1);

std::int64_t UnixTime::GetLocalUnixSeconds() {
  return static_cast<std::int64_t>(engine::RoundEven((engine::DateTime::UtcNow() - UnixStartTime).TotalSeconds()));
}

namespace {
std::int64_t Learn(std::int64_t serverTime, std::string_view method) {
  const std::int64_t localTime = UnixTime::GetLocalUnixSeconds();
  // Positive when the server is ahead: server 1000 and device 940 give 60, which is added to later
  // device times.
  const std::int64_t difference = serverTime - localTime;
  engine::Log::Info(Format(
      "<color=purple>[UnixTime.{0}(...)]</color> ServerCurrentTime={1}, LocalCurrentTime={2}, TimeDifference={3}",
      method, serverTime, localTime, difference));
  return difference;
}
}  // namespace

std::int64_t UnixTime::SetTimeDifferenceWithPHP(std::int64_t phpCurrentUnixTime) {
  return TimeDifferenceWithPHP = Learn(phpCurrentUnixTime, "SetTimeDifferenceWithPHP");
}
std::int64_t UnixTime::SetTimeDifferenceWithClanServer(std::int64_t clanServerCurrentUnixTime) {
  const std::int64_t difference = Learn(clanServerCurrentUnixTime, "SetTimeDifferenceWithClanServer");
  TimeDifferenceWithClanServer = difference;
  return difference;
}

engine::DateTime UnixTime::UnixTimestampToDateTime(std::int64_t unixTimestampSec) {
  // A tick is 100 nanoseconds, so 90 seconds become 900,000,000 ticks and the result is 00:01:30
  // on the first day.
  return UnixStartTime + engine::TimeSpan::FromTicks(unixTimestampSec * 10'000'000);
}
