/*
 * Checks how durations, ages, clock times and dates become text, and how dates are read back. The
 * functions first choose a unit by the size of the time and then fill in the numbers, so most
 * cases sit right at the border between two units. Durations and ages are compared as terms with
 * their values, and some also as finished texts.
 */
#include "foundation/TimeUtils.h"

#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "tests/support/Support.h"

namespace {

using engine::DateTime;
using engine::TimeSpan;
using testing::ElementsAre;
using testing::IsEmpty;

class TimeUtilsTest : public test::EngineTest {
 protected:
  // In place of the terms the tests read which term and numbers were chosen.
  std::string Ago(double seconds) {
    // The object needs the label, the parameters and the localised label together, as the function
    // under test writes to the last two.
    const engine::Ref<engine::Object> object = engine::Object::Create();
    object->Add<engine::Label>();
    const engine::Ref<engine::LocalisedParams> params = object->Add<engine::LocalisedParams>();
    const engine::Ref<engine::LocalisedLabel> label = object->Add<engine::LocalisedLabel>();
    TimeUtils::SetTimeAgoLocalization(TimeSpan::FromSeconds(seconds), label, params);
    // Placeholders that received no number stay as they are, so the result also shows which ones
    // weren't set.
    return label->Term() + params->Fill(" {[D]} {[H]} {[M]} {[S]}");
  }
};

TEST_F(TimeUtilsTest, ADurationIsShownInItsLargestUnit) {
  // The unit is chosen before rounding. 59.5 is below 60 and stays in seconds, though it is shown
  // as 60; 3599 seconds are 59.98 minutes and become 60 minutes, not 1 hour. 5400 seconds are 1.5
  // hours and become 2.
  struct {
    float Seconds;
    const char* Term;
    int Value;
  } const cases[] = {{59.4f, "txtDurationInSec", 59}, {59.5f, "txtDurationInSec", 60}, {60, "txtDurationInMin", 1},
                     {3599, "txtDurationInMin", 60},  {5400, "txtDurationInHours", 2}, {90000, "txtDurationInDays", 1}};
  for (const auto& [seconds, term, value] : cases) {
    const TimeUtils::Translation translation = TimeUtils::GetTimeTranslationData(seconds);
    EXPECT_EQ(translation.Term, std::string("Timers/") + term);
    EXPECT_EQ(translation.Value, value) << seconds;
  }
}

TEST_F(TimeUtilsTest, HowLongAgo) {
  EXPECT_EQ(Ago(29), "Timers/txtDurationRightNow {[D]} {[H]} {[M]} {[S]}");
  EXPECT_EQ(Ago(59), "Timers/txtDurationInSecAgo {[D]} {[H]} {[M]} 59");
  // 150 seconds are two and a half minutes, shown as 2.
  EXPECT_EQ(Ago(150), "Timers/txtDurationInMoreMinAgo {[D]} {[H]} 2 {[S]}");
  // Hours come with the minutes left over: 3 hours and 120 seconds give 3 and 2.
  EXPECT_EQ(Ago(3 * 3600 + 120), "Timers/txtDurationInMoreHoursAgo {[D]} 3 2 {[S]}");
  // 2592000 seconds are exactly 30 days, the last age that is still counted; a second more is a
  // long time ago.
  EXPECT_EQ(Ago(2592000), "Timers/txtDurationInMoreDayAgo 30 0 {[M]} {[S]}");
  EXPECT_EQ(Ago(2592001), "Timers/txtDurationALongTimeAgo {[D]} {[H]} {[M]} {[S]}");
}

TEST_F(TimeUtilsTest, ClockTexts) {
  EXPECT_EQ(TimeUtils::Get_HH_MM_SS_FormattedTime(TimeSpan::FromSeconds(3723)), "01:02:03");
  // Days are added to the hours: 24 hours plus 2:03:04 give 26. The hours may also grow beyond two
  // digits.
  EXPECT_EQ(TimeUtils::Get_HH_MM_SS_FormattedTime(TimeSpan::FromSeconds(86400 + 7384)), "26:03:04");
  EXPECT_EQ(TimeUtils::Get_HH_MM_SS_FormattedTime(TimeSpan::FromSeconds(400 * 3600)), "400:00:00");
}

TEST_F(TimeUtilsTest, TranslationsTakeTheNumbers) {
  EXPECT_EQ(TimeUtils::GetTimeTranslationStr(300), "5 min");
  EXPECT_EQ(TimeUtils::GetTimeTranslationStr(172800), "2 d");
  EXPECT_EQ(TimeUtils::GetShortTimeLocalization(5), "5 sec");
  // From a minute on the short form changes from a term to a clock: 65 seconds are 01:05.
  EXPECT_EQ(TimeUtils::GetShortTimeLocalization(65), "01:05");
  EXPECT_EQ(TimeUtils::GetShortTimeLocalization(86400 + 3661), "01 h 01 min");
  EXPECT_EQ(TimeUtils::GetStockTimeTranslationStr(125), "02:05");
  // A day plus 3661 seconds is 25 hours, 1 minute and 1 second.
  EXPECT_EQ(TimeUtils::GetStockTimeTranslationStr(86400 + 3661), "25:01:01");
}

TEST_F(TimeUtilsTest, ReadsAndWritesDates) {
  const DateTime date(2024, 3, 5, 6, 7, 8);
  EXPECT_EQ(TimeUtils::CustomDateTimeToString(date), "2024-03-05 06:07:08");
  // A date is also found in the midst of other text. All zeros stand for the earliest date and an
  // empty text for the start of 1970; both count as readable and log nothing.
  const std::tuple<const char*, bool, DateTime> cases[] = {
      {"2024-03-05 06:07:08", true, date},
      {"until 2024-03-05 06:07:08, then", true, date},
      {"0000-00-00 00:00:00", true, DateTime(1, 1, 1)},
      {"", true, DateTime(1970, 1, 1)},
  };
  for (const auto& [text, readable, expected] : cases) {
    DateTime read;
    EXPECT_EQ(TimeUtils::CustomTryParseDateTime(text, read), readable);
    EXPECT_EQ(read, expected) << text;
  }
  Run();
  EXPECT_THAT(TakeErrors(), IsEmpty());

  DateTime read;
  // There is no month 13. The output is set nevertheless, to the same date as for an empty text,
  // so only the returned value tells the two apart.
  EXPECT_FALSE(TimeUtils::CustomTryParseDateTime("2024-13-05 06:07:08", read));
  EXPECT_EQ(read, DateTime(1970, 1, 1));
  Run();
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr(
                                "All parsing methods were failed! MinValue will be used! Input=2024-13-05 06:07:08.")));
}

}  // namespace
