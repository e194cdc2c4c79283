/*
 * Sends one debug note and follows it into the log and on to the test web server, where it arrives
 * as a request.
 */
#include "platform/analytics/BattleConnectionAnalytics.h"

#include "tests/network/web/WebTest.h"

namespace {

class BattleConnectionAnalyticsTest : public test::WebTest {};

TEST_F(BattleConnectionAnalyticsTest, NotesReachTheWebServer) {
  // The {0} inside the argument must survive, so the finished text may not be formatted a second
  // time.
  BattleConnectionAnalytics::SendDebugData("opResponse is null Host={0}", "1.2.3.4:5055 {0}");
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("[SendDataToServer] data=opResponse is null Host=1.2.3.4:5055 {0}"));
  EXPECT_TRUE(Await([this] {
    return std::ranges::any_of(Server.TheWeb().Requests(),
                               [](const std::string& target) { return target.find("dbg/battle/") != target.npos; });
  }));
}

}  // namespace
