/*
 * Calculates with dates and lengths of time as counts of 100 ns: a DateTime counts from the start
 * of the year 1, a TimeSpan from zero in either direction. Year, month and day aren't stored but
 * worked out from the ticks at each call, by way of the days since 1970 and the calendar of
 * std::chrono. A TimeSpan sum that overflows stays at the end of its range, while a DateTime
 * outside the years 1 to 9999 throws, except in ToUtc and ToLocal, which clamp.
 */
#include "engine/text/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/core/Error.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

namespace engine {

namespace {

constexpr Ticks100 MILLISECOND = 10'000;
constexpr Ticks100 SECOND = 1000 * MILLISECOND;
constexpr Ticks100 MINUTE = 60 * SECOND;
constexpr Ticks100 HOUR = 60 * MINUTE;
constexpr Ticks100 DAY = 24 * HOUR;

// From the first day of the year 1 to that of 1970, and to the end of 9999.
constexpr int DAYS_TO_UNIX = 719'162;
constexpr Ticks100 UNIX_START = DAYS_TO_UNIX * DAY;
constexpr Ticks100 LATEST = 3'652'059 * DAY - 1;

// Rounds to a whole tick: 1.5 milliseconds are 15'000 ticks. A double holds every whole number
// only up to 2^53, so spans beyond some 28 years may be off by a few ticks.
TimeSpan Counted(double count, Ticks100 unit) {
  return TimeSpan::FromTicks(ToLong(RoundEven(count * static_cast<double>(unit))));
}

// Tick 0 gives day -719'162 from 1970, which is the first of January of the year 1. The ticks must
// not be negative, or the division would round up to the next day.
std::chrono::year_month_day Calendar(Ticks100 ticks) {
  return std::chrono::sys_days(std::chrono::days(ticks / DAY - DAYS_TO_UNIX));
}

DateTime Within(Ticks100 ticks) {
  return DateTime::FromTicks(std::clamp<Ticks100>(ticks, 0, LATEST));
}

DateTime SinceUnixStart(std::int64_t count, Ticks100 unit) {
  Ticks100 ticks = 0;
  // Both steps are checked, since a large count overflows 64 bits before FromTicks could see it.
  // What fits into them but lies outside the years is left to FromTicks.
  if (__builtin_mul_overflow(count, unit, &ticks) || __builtin_add_overflow(ticks, UNIX_START, &ticks)) {
    throw OutOfRange("The date is beyond the years 1 to 9999");
  }
  return DateTime::FromTicks(ticks);
}

std::int64_t RoundedDown(Ticks100 ticks, Ticks100 unit) {
  // Division drops the fraction towards zero, which before 1970 means the later second. 1.5
  // seconds before it are -15'000'000 ticks: the division gives -1, the correction -2.
  return ticks / unit - (ticks % unit < 0 ? 1 : 0);
}

}  // namespace

TimeSpan TimeSpan::FromDays(double days) {
  return Counted(days, DAY);
}
TimeSpan TimeSpan::FromHours(double hours) {
  return Counted(hours, HOUR);
}
TimeSpan TimeSpan::FromMinutes(double minutes) {
  return Counted(minutes, MINUTE);
}
TimeSpan TimeSpan::FromSeconds(double seconds) {
  return Counted(seconds, SECOND);
}
TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
  return Counted(milliseconds, MILLISECOND);
}

int TimeSpan::Days() const {
  return static_cast<int>(_ticks / DAY);
}
int TimeSpan::Hours() const {
  // The remainder keeps the sign of the span: -90 minutes give -1 here and -30 in Minutes().
  return static_cast<int>(_ticks / HOUR % 24);
}
int TimeSpan::Minutes() const {
  return static_cast<int>(_ticks / MINUTE % 60);
}
int TimeSpan::Seconds() const {
  return static_cast<int>(_ticks / SECOND % 60);
}
int TimeSpan::Milliseconds() const {
  return static_cast<int>(_ticks / MILLISECOND % 1000);
}

double TimeSpan::TotalDays() const {
  return static_cast<double>(_ticks) / static_cast<double>(DAY);
}
double TimeSpan::TotalHours() const {
  return static_cast<double>(_ticks) / static_cast<double>(HOUR);
}
double TimeSpan::TotalMinutes() const {
  return static_cast<double>(_ticks) / static_cast<double>(MINUTE);
}
double TimeSpan::TotalSeconds() const {
  return static_cast<double>(_ticks) / static_cast<double>(SECOND);
}
std::int64_t TimeSpan::WholeSeconds() const {
  return _ticks / SECOND;
}

std::string TimeSpan::ToText() const {
  // The sign is written once, and abs takes it from the parts: -90'061 seconds give "-1.01:01:01".
  // It takes a whole second, so that half a second below zero reads "00:00:00" without a sign.
  std::string text = _ticks <= -SECOND ? "-" : "";
  if (Days() != 0) {
    text += Format("{0}.", std::abs(Days()));
  }
  return text + Format("{0:00}:{1:00}:{2:00}", std::abs(Hours()), std::abs(Minutes()), std::abs(Seconds()));
}

TimeSpan TimeSpan::operator+(TimeSpan o) const {
  Ticks100 sum = 0;
  if (__builtin_add_overflow(_ticks, o._ticks, &sum)) {
    // A sum overflows only when both sides have the same sign, so the sign of one tells which end
    // is meant.
    sum = _ticks > 0 ? std::numeric_limits<Ticks100>::max() : std::numeric_limits<Ticks100>::min();
  }
  return FromTicks(sum);
}
TimeSpan TimeSpan::operator-(TimeSpan o) const {
  Ticks100 difference = 0;
  if (__builtin_sub_overflow(_ticks, o._ticks, &difference)) {
    // Here o decides, because _ticks may be 0: a negation is 0 minus the span, and that of the
    // lowest value must give the highest.
    difference = o._ticks < 0 ? std::numeric_limits<Ticks100>::max() : std::numeric_limits<Ticks100>::min();
  }
  return FromTicks(difference);
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day)));
  // A day of 31 or less may still be missing from its month; date.ok() refuses 30 February. A leap
  // second, written as 60, is refused too.
  const auto isBelow = [](int value, int end) { return value >= 0 && value < end; };
  // The calendar's own types wrap, so the numbers are looked at first.
  const bool exists = isBelow(year - 1, 9999) && isBelow(month - 1, 12) && isBelow(day - 1, 31) && date.ok() &&
                      isBelow(hour, 24) && isBelow(minute, 60) && isBelow(second, 60);
  if (!exists) {
    throw OutOfRange("There is no such date or time");
  }
  const int days = std::chrono::sys_days(date).time_since_epoch().count() + DAYS_TO_UNIX;
  _ticks = days * DAY + hour * HOUR + minute * MINUTE + second * SECOND;
}

DateTime DateTime::FromTicks(Ticks100 ticks) {
  if (ticks < 0 || ticks > LATEST) {
    throw OutOfRange("The date is beyond the years 1 to 9999");
  }
  DateTime result;
  result._ticks = ticks;
  return result;
}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
  return SinceUnixStart(seconds, SECOND);
}
DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
  return SinceUnixStart(milliseconds, MILLISECOND);
}
std::int64_t DateTime::ToUnixSeconds() const {
  return RoundedDown(_ticks - UNIX_START, SECOND);
}
std::int64_t DateTime::ToUnixMilliseconds() const {
  return RoundedDown(_ticks - UNIX_START, MILLISECOND);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  constexpr std::string_view FORM = "0000-00-00 00:00:00";
  if (text.size() != FORM.size()) {
    return std::nullopt;
  }
  int parts[6] = {};
  std::size_t part = 0;
  for (std::size_t i = 0; i < FORM.size(); ++i) {
    // A digit joins the current part, and a separator, which must match exactly, moves on to the
    // next. The form has five separators, so part ends at 5.
    if (FORM[i] == '0' && text[i] >= '0' && text[i] <= '9') {
      parts[part] = parts[part] * 10 + (text[i] - '0');
    } else if (FORM[i] != '0' && text[i] == FORM[i]) {
      ++part;
    } else {
      return std::nullopt;
    }
  }
  try {
    // The form can be right and the date not, as in "2023-02-29 00:00:00"; the constructor finds
    // that out.
    return DateTime(parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]);
  } catch (const OutOfRange&) {
    return std::nullopt;
  }
}

std::string DateTime::ToText() const {
  return Format("{0:0000}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}", Year(), Month(), Day(), Hour(), Minute(), Second());
}

DateTime DateTime::ToUtc() const {
  // The offsets well before and after it are the two that may hold.
  const Ticks100 before = Time::ZoneOffset(Within(_ticks - DAY)._ticks);
  const Ticks100 after = Time::ZoneOffset(Within(_ticks + DAY)._ticks);
  // Say winter is +1 h, summer +2 h, and both changes come at 01:00 UTC. In autumn, 02:30 less 1 h
  // is 01:30 UTC, where +1 h holds, so it stands. 01:30 gives 00:30 UTC, where +2 h still holds,
  // so before is used: 23:30. In spring the skipped 02:30 fails the test too and becomes 01:30
  // UTC, which is 03:30 local.
  const Ticks100 utc = _ticks - after;
  return Within(Time::ZoneOffset(Within(utc)._ticks) == after ? utc : _ticks - before);
}
DateTime DateTime::ToLocal() const {
  // Clamped, since the offset can push the first or last hours of the range over its end, where
  // FromTicks would throw.
  return Within(_ticks + Time::ZoneOffset(_ticks));
}

int DateTime::Year() const {
  return static_cast<int>(Calendar(_ticks).year());
}
int DateTime::Month() const {
  return static_cast<int>(static_cast<unsigned>(Calendar(_ticks).month()));
}
int DateTime::Day() const {
  return static_cast<int>(static_cast<unsigned>(Calendar(_ticks).day()));
}
int DateTime::Hour() const {
  return TimeOfDay().Hours();
}
int DateTime::Minute() const {
  return TimeOfDay().Minutes();
}
int DateTime::Second() const {
  return TimeOfDay().Seconds();
}
int DateTime::Millisecond() const {
  return TimeOfDay().Milliseconds();
}
DateTime DateTime::Date() const {
  // _ticks is never negative, so the remainder is the time since midnight.
  return FromTicks(_ticks - _ticks % DAY);
}
TimeSpan DateTime::TimeOfDay() const {
  return TimeSpan::FromTicks(_ticks % DAY);
}

DateTime DateTime::operator+(TimeSpan span) const {
  // The sum goes through TimeSpan, which stops at the end of 64 bits instead of overflowing;
  // FromTicks then throws for it.
  return FromTicks((TimeSpan::FromTicks(_ticks) + span).Ticks());
}

}  // namespace engine
