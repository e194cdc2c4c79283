/*
 * Checks that a server's time is kept as a difference to the device's clock and so goes on running
 * between answers.
 */
#include "foundation/UnixTime.h"

#include "tests/support/Support.h"

namespace {

class UnixTimeTest : public test::EngineTest {};

TEST_F(UnixTimeTest, AServersAnswerTeachesItsClock) {
  const std::int64_t device = UnixTime::GetLocalUnixSeconds();
  EXPECT_EQ(UnixTime::CurrentPHPTime(), device);
  EXPECT_EQ(UnixTime::SetTimeDifferenceWithPHP(device - 3600), -3600);
  EXPECT_EQ(UnixTime::CurrentPHPTime(), device - 3600);
  // Until the clan server has answered itself, its time follows the PHP server's. Afterwards later
  // PHP answers no longer change it.
  EXPECT_EQ(UnixTime::CurrentClanServerTime(), device - 3600);
  UnixTime::SetTimeDifferenceWithClanServer(device + 60);
  UnixTime::SetTimeDifferenceWithPHP(device - 3600);
  EXPECT_EQ(UnixTime::CurrentClanServerTime(), device + 60);
  RunSeconds(2);
  // Two seconds later the difference still holds: 3600 - 2 = 3598 behind the first reading.
  EXPECT_EQ(UnixTime::CurrentPHPTime(), device - 3598);
  EXPECT_EQ(UnixTime::UnixTimestampToDateTime(1'700'000'000).ToText(), "2023-11-14 22:13:20");
}

}  // namespace
