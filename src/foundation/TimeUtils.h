#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Life.h"
#include "engine/text/DateTime.h"

namespace engine {
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

// Durations and dates as texts, in the words of the terms "Timers/...".
class TimeUtils {
  using LabelRef = engine::Ref<engine::LocalisedLabel>;
  using ParamsRef = engine::Ref<engine::LocalisedParams>;

 public:
  // Since 1970, by the device's clock but in no time zone: summer time may begin during a pause that it measures.
  static std::int64_t CurrentDateInSeconds();

  // A duration in its largest fitting unit.
  struct Translation {
    int Value = 0;
    std::string Term;
  };
  static Translation GetTimeTranslationData(float durationInSec);
  // "5 minutes"
  static std::string GetTimeTranslationStr(std::int64_t durationInSec);
  static void SetTimeLocalization(float durationInSec, const LabelRef& label, const ParamsRef& params);
  // "5 minutes ago"
  static void SetTimeAgoLocalization(std::int64_t durationInSec, const LabelRef& label, const ParamsRef& params);
  static void SetTimeAgoLocalization(engine::TimeSpan timeAgo, const LabelRef& label, const ParamsRef& params);
  static void SetTimeLocalizationLongFormat(engine::TimeSpan span, const LabelRef& label, const ParamsRef& params);
  // Without whole days.
  static std::string GetShortTimeLocalization(float durationInSec);
  static std::string GetStockTimeTranslationStr(float durationInSec);
  // "26:03:04"
  static std::string Get_HH_MM_SS_FormattedTime(engine::TimeSpan span);
  // The same for a time that runs out; it stops at zero.
  static std::string CountdownText(double secondsLeft);

  // "2024-03-05 06:07:08", the form of the web server and of stored dates.
  static std::string CustomDateTimeToString(engine::DateTime date);
  // Finds the date anywhere in the text. Without one it gives 1970 and true, for an impossible one 1970 and false.
  static bool CustomTryParseDateTime(std::string_view text, engine::DateTime& date);

  static void InitThaiCalendarCrashFix();
};
