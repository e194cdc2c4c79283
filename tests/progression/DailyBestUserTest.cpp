/*
 * Feeds scripted answers to the shared DailyBestUser and checks who ends up with each title. The
 * instance keeps its state between answers, so order matters: answers without a usable list come
 * first, then a full list, then an empty one that must leave the known titles in place.
 */
#include "progression/DailyBestUser.h"

#include "tests/network/web/WebTest.h"

namespace {

using Ratings::BestUserType;
using Ratings::DailyBestUser;

class DailyBestUserTest : public test::WebTest {
 protected:
  void Ask(const std::string& answer) {
    Answer("stats/ybest/", answer);
    Best.Init();
    EXPECT_FALSE(Best.Loaded());
    EXPECT_TRUE(Await(&Ajax::Complete));
  }
  DailyBestUser& Best = DailyBestUser::Instance();
};

TEST_F(DailyBestUserTest, TheFirstOfTheBestIsShown) {
  for (const char* answer : {"", "{", R"({"result":false})", R"({"result":true,"yb":7})"}) {
    Ask(answer);
    EXPECT_FALSE(Best.Loaded()) << answer;
  }
  // Ties go to whoever is listed first, as with k and a; otherwise the greater value wins, so h 2
  // beats 1 and d -1 beats -2.
  Ask(R"({"result":true,"yb":[{"i":1,"un":"\\u0041nn","k":5,"h":1,"d":-1,"a":3},{"i":2,"k":5,"h":2,"d":-2,"a":3,"e":99}]})");
  EXPECT_TRUE(Best.Loaded());
  EXPECT_EQ(Best.Killer()->Name, "Ann");
  EXPECT_EQ(Best.Killer()->Type, BestUserType::Killer);
  EXPECT_EQ(Best.Headshoter()->Id, 2);
  EXPECT_EQ(Best.Dominator()->Id, 1);
  EXPECT_EQ(Best.Assistant()->Id, 1);
  Ask(R"({"result":true,"yb":[]})");
  EXPECT_TRUE(Best.Loaded());
  EXPECT_EQ(Best.Headshoter()->Id, 2) << "the last one known";
}

}  // namespace
