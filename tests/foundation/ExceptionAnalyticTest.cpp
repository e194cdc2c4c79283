/*
 * Texts handed to the singleton wait in a queue and reach the error log on later frames, one a
 * frame. Adding from the main thread also makes its scene object, while a worker's text just waits
 * for the next frames.
 */
#include "foundation/ExceptionAnalytic.h"

#include <thread>

#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ExceptionAnalyticTest : public test::EngineTest {};

TEST_F(ExceptionAnalyticTest, ReportsAreRaisedOneAFrameInTheirOrder) {
  EXPECT_FALSE(engine::Object::FindByName("EA5_76"));
  ExceptionAnalytic::Instance().AddException("[Here] first");
  ExceptionAnalytic::Instance().AddException("[Here] id={0} name={1}", 7, "x");
  // A broken format throws at once and queues nothing, which is why the third frame below logs
  // nothing.
  EXPECT_THROW(ExceptionAnalytic::Instance().AddException("{", 1), engine::FormatError);
  EXPECT_TRUE(engine::Object::FindByName("EA5_76"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
  Run();
  EXPECT_THAT(TakeErrors(), ElementsAre("Error: [Here] first"));
  Run();
  EXPECT_THAT(TakeErrors(), ElementsAre("Error: [Here] id=7 name=x"));
  Run();
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ExceptionAnalyticTest, AWorkerNeverTouchesTheScene) {
  std::thread([] { ExceptionAnalytic::Instance().AddException("from a worker"); }).join();
  EXPECT_FALSE(engine::Object::FindByName("EA5_76"));
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre("Error: from a worker"));
}

}  // namespace
