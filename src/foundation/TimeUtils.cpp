/*
 * Turns durations into translated texts or into a label's term and numbers, and dates into text
 * and back. For translated durations the length in seconds chooses a term below "Timers/"; the
 * numbers then go in by name, either into the translated string through Put or into the label's
 * parameters. The stock texts instead take their numbers by position through Format. No call
 * depends on an earlier one.
 */
#include "foundation/TimeUtils.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Numbers.h"
#include "engine/text/Regex.h"
#include "engine/text/Texts.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"

using engine::DateTime;
using engine::RoundToInt;
using engine::TimeSpan;

namespace {

constexpr int MINUTE = 60;
constexpr int HOUR = 60 * MINUTE;
constexpr int DAY = 24 * HOUR;

std::string TermOf(std::string_view key) {
  return "Timers/" + std::string(key);
}
std::string TranslationOf(std::string_view key) {
  return engine::Localisation::Translate(TermOf(key));
}
// For a number that a translation names as {[NAME]}.
std::string Put(std::string_view text, std::string_view name, const std::string& value) {
  // With the name "M" and the value "05", each "{[M]}" in the text becomes "05".
  return engine::ReplaceAll(text, "{[" + std::string(name) + "]}", value);
}

}  // namespace

std::int64_t TimeUtils::CurrentDateInSeconds() {
  return UnixTime::GetLocalUnixSeconds();
}

// The unit is chosen from the exact length and only then is the value rounded: 100 seconds are
// 1.67 minutes and give 2 with the term for minutes.
TimeUtils::Translation TimeUtils::GetTimeTranslationData(float durationInSec) {
  const TimeSpan span = TimeSpan::FromSeconds(durationInSec);
  if (span.TotalSeconds() < MINUTE) {
    return {RoundToInt(span.TotalSeconds()), TermOf("txtDurationInSec")};
  }
  if (span.TotalSeconds() < HOUR) {
    return {RoundToInt(span.TotalMinutes()), TermOf("txtDurationInMin")};
  }
  if (span.TotalSeconds() < DAY) {
    return {RoundToInt(span.TotalHours()), TermOf("txtDurationInHours")};
  }
  return {RoundToInt(span.TotalDays()), TermOf("txtDurationInDays")};
}
// Translates at once and returns a finished string, while SetTimeLocalization leaves the term and
// its parameter to the label.
std::string TimeUtils::GetTimeTranslationStr(std::int64_t durationInSec) {
  const Translation translation = GetTimeTranslationData(static_cast<float>(durationInSec));
  return Put(engine::Localisation::Translate(translation.Term), "VALUE", Format("{0}", translation.Value));
}
void TimeUtils::SetTimeLocalization(float durationInSec, const LabelRef& label, const ParamsRef& params) {
  const Translation translation = GetTimeTranslationData(durationInSec);
  label->SetTerm(translation.Term);
  params->Set("VALUE", Format("{0}", translation.Value));
}

void TimeUtils::SetTimeAgoLocalization(std::int64_t durationInSec, const LabelRef& label, const ParamsRef& params) {
  SetTimeAgoLocalization(TimeSpan::FromSeconds(static_cast<double>(durationInSec)), label, params);
}
void TimeUtils::SetTimeAgoLocalization(TimeSpan timeAgo, const LabelRef& label, const ParamsRef& params) {
  const double seconds = timeAgo.TotalSeconds();
  const auto show = [&](std::string_view key) { label->SetTerm(TermOf(key)); };
  const auto set = [&](const std::string& name, int value) { params->Set(name, Format("{0}", value)); };
  // The limits are tested in rising order, so each branch knows its lower bound from those before
  // it. A negative time, from a moment still ahead, also counts as right now.
  if (seconds < 30) {
    show("txtDurationRightNow");
  } else if (seconds < MINUTE) {
    show("txtDurationInSecAgo");
    set("S", RoundToInt(seconds));
  } else if (seconds < HOUR) {
    show("txtDurationInMoreMinAgo");
    set("M", RoundToInt(timeAgo.TotalMinutes()));
  } else if (seconds < DAY) {
    // Hours and minutes are the parts of the span, not rounded totals, because they are shown
    // together: 5400 seconds give H = 1 and M = 30.
    show("txtDurationInMoreHoursAgo");
    set("H", timeAgo.Hours());
    set("M", timeAgo.Minutes());
  } else if (seconds > 30 * DAY) {
    // Exactly 30 days still fall to the last branch and show days and hours; beyond that no number
    // is set.
    show("txtDurationALongTimeAgo");
  } else {
    show("txtDurationInMoreDayAgo");
    set("D", timeAgo.Days());
    set("H", timeAgo.Hours());
  }
}
void TimeUtils::SetTimeLocalizationLongFormat(TimeSpan span, const LabelRef& label, const ParamsRef& params) {
  label->SetTerm(TermOf("txtDurationLongFormat"));
  params->Set("H", Format("{0:00}", span.Hours()));
  params->Set("M", Format("{0:00}", span.Minutes()));
  params->Set("S", Format("{0:00}", span.Seconds()));
}

// Shows at most two units: 75 seconds give M = "01" and S = "15", while 3723 seconds give H = "01"
// and M = "02" and drop the seconds. Below a minute the seconds aren't padded.
std::string TimeUtils::GetShortTimeLocalization(float durationInSec) {
  const TimeSpan span = TimeSpan::FromSeconds(durationInSec);
  const std::string minutes = Format("{0:00}", span.Minutes());
  if (durationInSec < MINUTE) {
    return Put(TranslationOf("txtShortTimeLessMinute"), "S", Format("{0}", span.Seconds()));
  }
  if (durationInSec < HOUR) {
    return Put(Put(TranslationOf("txtShortTimeLessHour"), "M", minutes), "S", Format("{0:00}", span.Seconds()));
  }
  return Put(Put(TranslationOf("txtShortTimeBiggerThanHour"), "H", Format("{0:00}", span.Hours())), "M", minutes);
}
// The translation itself is the format string, so its placeholders must match the order of the
// arguments here. Hours are the total, so days are counted into them.
std::string TimeUtils::GetStockTimeTranslationStr(float durationInSec) {
  const TimeSpan span = TimeSpan::FromSeconds(durationInSec);
  if (span.TotalSeconds() < MINUTE) {
    return Format(TranslationOf("txtDurationInSecStock"), span.Seconds());
  }
  if (span.TotalSeconds() < HOUR) {
    return Format(TranslationOf("txtDurationInMoreMinStock"), span.Minutes(), span.Seconds());
  }
  return Format(TranslationOf("txtDurationInMoreHoursStock"), engine::ToInt(span.TotalHours()), span.Minutes(),
                span.Seconds());
}
std::string TimeUtils::Get_HH_MM_SS_FormattedTime(TimeSpan span) {
  // The total of hours keeps whole days in the text: 93784 seconds become "26:03:04", where the
  // hour part alone would be 2.
  return Format("{0:00}:{1:00}:{2:00}", engine::ToInt(span.TotalHours()), span.Minutes(), span.Seconds());
}

// The limit is applied before the split into parts, so none of them can turn negative.
std::string TimeUtils::CountdownText(double secondsLeft) {
  return Get_HH_MM_SS_FormattedTime(engine::TimeSpan::FromSeconds(std::max(secondsLeft, 0.0)));
}

std::string TimeUtils::CustomDateTimeToString(DateTime date) {
  return date.ToText();
}
bool TimeUtils::CustomTryParseDateTime(std::string_view text, DateTime& date) {
  static const engine::Regex form(
      "(?<y>[0-9]{4})-(?<m>[0-9]{2})-(?<d>[0-9]{2}) (?<H>[0-9]{2}):(?<M>[0-9]{2}):(?<S>[0-9]{2})");
  // Set before anything can fail, so the caller gets a defined date on every way out.
  date = UnixTime::UnixStartTime;
  const auto found = form.Find(text);
  if (!found) {
    return true;
  }
  // The zeros of an empty date would be refused as year, month and day, so these are raised to 1:
  // "0000-00-00 00:00:00" becomes the first day of year 1. Zero is valid for the time of day.
  const auto part = [&](std::string_view name) { return engine::Parse<int>(found->Group(name)).value_or(0); };
  try {
    // Servers write "no date" as zeros.
    date = DateTime(std::max(part("y"), 1), std::max(part("m"), 1), std::max(part("d"), 1), part("H"), part("M"),
                    part("S"));
    return true;
  } catch (const engine::OutOfRange& error) {
    // An impossible date such as "2024-02-30" ends here; it is reported, and date keeps the value
    // set at the start.
    ExceptionAnalytic::Instance().AddException(
        "All parsing methods were failed! MinValue will be used! Input={0}. e1.Msg={1}, e2.Msg={2}", text,
        error.Message(), "There is no such date");
    return false;
  }
}

void TimeUtils::InitThaiCalendarCrashFix() {
  // All dates here are of the common calendar, whatever the culture: nothing else needs to be there.
  engine::Log::Info(Format("localeIdentifier:{0}", engine::App::Culture()));
}
