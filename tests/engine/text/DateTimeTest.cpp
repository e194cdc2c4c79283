/*
 * Pins down the calendar arithmetic of DateTime and TimeSpan at their edges. Both count ticks, ten
 * million to a second, and a DateTime starts from the year 1. Dates outside their range throw,
 * while spans stop at the largest value.
 */
#include "engine/text/DateTime.h"

#include <gtest/gtest.h>

#include "engine/core/Error.h"

namespace engine {
namespace {

TEST(DateTime, TicksOfKnownDates) {
  EXPECT_EQ(DateTime().ToText(), "0001-01-01 00:00:00");
  EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621'355'968'000'000'000);
  EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59).Ticks(), 3'155'378'975'990'000'000);
  EXPECT_EQ((DateTime(2024, 2, 28, 23, 59, 59) + TimeSpan::FromSeconds(1)).ToText(), "2024-02-29 00:00:00");
  // 1900 divides by 100 but not by 400, so it has no 29 February.
  EXPECT_EQ((DateTime(1900, 3, 1) - TimeSpan::FromDays(1)).ToText(), "1900-02-28 00:00:00");
}

TEST(DateTime, UnixTime) {
  EXPECT_EQ(DateTime::FromUnixSeconds(1'700'000'000).ToText(), "2023-11-14 22:13:20");
  EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToUnixMilliseconds(), -1);
  // Rounds down, not towards zero: one millisecond before 1970 belongs to second -1.
  EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToUnixSeconds(), -1);
  EXPECT_EQ(DateTime::FromUnixMilliseconds(1'700'000'000'123).Millisecond(), 123);
  EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MAX), OutOfRange);
  // One second before 0001-01-01, the earliest date there is.
  EXPECT_THROW(DateTime::FromUnixSeconds(-62'135'596'801), OutOfRange);
  EXPECT_EQ(DateTime::FromUnixSeconds(-62'135'596'800), DateTime());
}

TEST(DateTime, ParseTakesTheExactFormOnly) {
  EXPECT_EQ(DateTime::Parse("2024-02-29 12:34:56"), DateTime(2024, 2, 29, 12, 34, 56));
  // "2024-1-01 00:00:000" has the right 19 characters, so checking the length alone would let it
  // through.
  for (const char* bad :
       {"", "2023-02-29 00:00:00", "2024-13-01 00:00:00", "0000-01-01 00:00:00", "2024-01-01 24:00:00",
        "2024-01-01T00:00:00", "2024-1-01 00:00:000", "2024-01-01 00:00:00 ", "2024-01-01 00:00:0x"}) {
    EXPECT_FALSE(DateTime::Parse(bad)) << bad;
  }
  // Cut to eight bits, 257 would become 1 and pass for January.
  EXPECT_THROW(DateTime(2024, 257, 1), OutOfRange);
  EXPECT_THROW(DateTime(2024, 1, 1, -1), OutOfRange);
  EXPECT_THROW(DateTime() - TimeSpan::FromSeconds(1), OutOfRange);
}

TEST(DateTime, LocalAndUtc) {
  Time::Test::Use();
  Time::Test::SetZone(TimeSpan::FromHours(3).Ticks());
  const DateTime noon(2024, 6, 1, 12);
  EXPECT_EQ(noon.ToLocal().ToText(), "2024-06-01 15:00:00");
  EXPECT_EQ(noon.ToLocal().ToUtc(), noon);
  // No value stays none.
  EXPECT_EQ(DateTime().ToUtc(), DateTime());
}

TEST(TimeSpan, PartsTotalsAndText) {
  // 4,005,999 ms are 1 h 6 min 45.999 s, which brings the hours to 4.
  const TimeSpan span = TimeSpan::FromDays(2) + TimeSpan::FromHours(3) + TimeSpan::FromMilliseconds(4'005'999);
  EXPECT_EQ(span.Days(), 2);
  EXPECT_EQ(span.Hours(), 4);
  EXPECT_EQ(span.Minutes(), 6);
  EXPECT_EQ(span.Seconds(), 45);
  EXPECT_EQ(span.Milliseconds(), 999);
  EXPECT_EQ(span.ToText(), "2.04:06:45");
  EXPECT_EQ(span.WholeSeconds(), 187'605);
  EXPECT_DOUBLE_EQ(TimeSpan::FromMinutes(90).TotalHours(), 1.5);
  EXPECT_EQ((-span).ToText(), "-2.04:06:45");
  // Whole seconds of a span drop the fraction towards zero, unlike ToUnixSeconds above.
  EXPECT_EQ(TimeSpan::FromSeconds(-1.9).WholeSeconds(), -1);
  // Less than a second is left out of the text, and the minus goes with it.
  EXPECT_EQ(TimeSpan::FromSeconds(-0.5).ToText(), "00:00:00");
  EXPECT_EQ(TimeSpan::FromSeconds(1e300).Ticks(), INT64_MAX);
  // Sums stick at the limit instead of wrapping to a negative span.
  EXPECT_EQ((TimeSpan::FromTicks(INT64_MAX) + TimeSpan::FromSeconds(1)).Ticks(), INT64_MAX);
  EXPECT_EQ(TimeSpan::FromSeconds(1'700'000'000).Ticks(), 17'000'000'000'000'000);
}

}  // namespace
}  // namespace engine
