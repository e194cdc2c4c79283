#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Time.h"

namespace engine {

// A length of time, exact to 100 ns. Sums beyond the range stay at its end.
class TimeSpan {
 public:
  constexpr TimeSpan() = default;
  static constexpr TimeSpan FromTicks(Ticks100 ticks) {
    TimeSpan span;
    span._ticks = ticks;
    return span;
  }
  static TimeSpan FromDays(double days);
  static TimeSpan FromHours(double hours);
  static TimeSpan FromMinutes(double minutes);
  static TimeSpan FromSeconds(double seconds);
  static TimeSpan FromMilliseconds(double milliseconds);

  constexpr Ticks100 Ticks() const { return _ticks; }
  // The parts: hours below 24, minutes and seconds below 60, milliseconds below 1000. All are negative in a negative
  // span.
  int Days() const;
  int Hours() const;
  int Minutes() const;
  int Seconds() const;
  int Milliseconds() const;

  double TotalDays() const;
  double TotalHours() const;
  double TotalMinutes() const;
  double TotalSeconds() const;
  // Towards zero.
  std::int64_t WholeSeconds() const;

  // "[-][d.]hh:mm:ss"
  std::string ToText() const;

  TimeSpan operator+(TimeSpan o) const;
  TimeSpan operator-(TimeSpan o) const;
  TimeSpan operator-() const { return TimeSpan() - *this; }
  constexpr auto operator<=>(const TimeSpan&) const = default;

 private:
  Ticks100 _ticks = 0;
};

// A date and time of day without a zone, of the years 1 to 9999. Without a value it is the earliest one.
class DateTime {
 public:
  constexpr DateTime() = default;
  // Throws OutOfRange for a date or time that doesn't exist.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static DateTime FromTicks(Ticks100 ticks);

  static DateTime UtcNow() { return FromTicks(Time::UtcNow()); }
  static DateTime Now() { return FromTicks(Time::LocalNow()); }
  // Of UTC; throw OutOfRange beyond the years 1 to 9999.
  static DateTime FromUnixSeconds(std::int64_t seconds);
  static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
  // Rounded down.
  std::int64_t ToUnixSeconds() const;
  std::int64_t ToUnixMilliseconds() const;

  // Exactly "yyyy-MM-dd HH:mm:ss"; nothing for any other text.
  static std::optional<DateTime> Parse(std::string_view text);
  std::string ToText() const;

  // At the change to winter, when an hour comes twice, the second one is meant. The earliest and latest moment stay
  // within the range.
  DateTime ToUtc() const;
  DateTime ToLocal() const;

  constexpr Ticks100 Ticks() const { return _ticks; }
  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  int Millisecond() const;
  DateTime Date() const;
  TimeSpan TimeOfDay() const;

  // Throw OutOfRange beyond the years 1 to 9999.
  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const { return *this + -span; }
  TimeSpan operator-(DateTime o) const { return TimeSpan::FromTicks(_ticks - o._ticks); }
  DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
  constexpr auto operator<=>(const DateTime&) const = default;

 private:
  Ticks100 _ticks = 0;
};

}  // namespace engine
