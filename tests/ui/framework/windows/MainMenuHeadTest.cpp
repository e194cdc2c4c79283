/*
 * Loads the head of the main menu from the game's content and checks what it shows as balances,
 * experience, trophies and windows change. The tests set values on LocalUser and read the labels
 * and bars of the head, which follows these values by itself while it is shown. Fill chooses the
 * layout and also brings the counters up to date at once. The last test builds a sale timer apart
 * from the head and sets the clock by hand.
 */
#include "ui/framework/windows/MainMenuHead.h"

#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "engine/text/DateTime.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/GameLayers.h"
#include "profile/LocalUser.h"
#include "progression/LeagueManager.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "ui/framework/windows/MainMenuHeadItem.h"
#include "ui/framework/windows/MainMenuHeadSaleTimer.h"

namespace GameUI {

using engine::Ref;
using testing::ElementsAre;
using testing::IsEmpty;
using ViewState = MainMenuHead::ViewState;

namespace {

// The game's own head.
class MainMenuHeadTest : public test::EngineTest {
 protected:
  MainMenuHeadTest() {
    GameLayers::SetUp();
    engine::Assets::SetRoots({"content"});
    // The balances are set before the head is cloned, so it starts from 100 credits and 50 gold.
    LocalUser::SetVCur(100);
    LocalUser::SetRCur(50);
    _head = engine::Clone(engine::Assets::Load<MainMenuHead>("Gui/Prefabs/Other/MainMenuHead"));
    Run(2);
    TakeLog();
  }

  template <class T>
  Ref<T> Part(const std::string& path) const {
    return _head->Owner().Child(path)->Get<T>();
  }
  std::string Shown(const std::string& counter) const {
    return Part<engine::Object>(counter) ? "" : _head->Owner().Child(counter + "/Value")->Get<engine::Label>()->Text();
  }
  // Looks only at the direct children of the group and at their own switch, so the names come in
  // the order of the children whether or not the head itself is shown.
  std::vector<std::string> Visible(const std::string& group) const {
    std::vector<std::string> names;
    for (const auto& child : _head->Owner().Child(group)->Children()) {
      if (child->ActiveSelf()) {
        names.push_back(child->Name());
      }
    }
    return names;
  }

  Ref<MainMenuHead> _head;
};

TEST_F(MainMenuHeadTest, LaysItselfOutForEachWindow) {
  const std::vector<std::string> main = Visible("Left");
  _head->Fill(ViewState::Main);
  EXPECT_EQ(Visible("Left"), main);  // it begins that way
  _head->Fill(ViewState::MainWithBackBtn);
  EXPECT_THAT(Visible("Left"), ElementsAre("Back", "Title"));
  EXPECT_THAT(Visible("Right"), ElementsAre("Cups", "Keys", "Fragments", "Gold", "Credits", "Home"));
  _head->Fill(ViewState::FragmentBlueprint);
  EXPECT_THAT(Visible("Left"), ElementsAre("Back", "Title"));
  EXPECT_THAT(Visible("Right"), ElementsAre("FragmentsAlone", "Home"));
  _head->Fill(ViewState::None);
  EXPECT_FALSE(_head->Owner().ActiveSelf());
  LocalUser::SetVCur(170);  // nobody counts while it is hidden
  // The counter jumps to 170 with the layout: there is no counting from the old 100.
  _head->Fill(ViewState::Main);
  EXPECT_EQ(Visible("Left"), main);
  EXPECT_EQ(Shown("Right/Credits"), "170");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(MainMenuHeadTest, CountsTowardsANewBalance) {
  // Steps holds each text the counter shows on its way to To, starting with the one that is there
  // right after the balance was set.
  struct Case {
    int To;
    std::vector<std::string> Steps;
  };
  // Small differences go by ones. 25 takes twelve steps: eleven of 2 up to 122, then the last one
  // takes the remaining 3 to land on 125.
  const Case cases[] = {
      {103, {"101", "102", "103"}},
      {97, {"99", "98", "97"}},
      {125, {"102", "104", "106", "108", "110", "112", "114", "116", "118", "120", "122", "125"}},
      {100, {"100"}},
  };
  for (const Case& test : cases) {
    LocalUser::SetVCur(100);
    // Ends the count of the case before, so each case starts from a shown 100.
    _head->Fill(ViewState::Main);
    LocalUser::SetVCur(test.To);
    // The first step is taken within SetVCur, so this already reads "101" on the way to 103.
    std::vector<std::string> steps = {Shown("Right/Credits")};
    for (int i = 0; i < 150; ++i) {
      Run();
      if (Shown("Right/Credits") != steps.back()) {
        steps.push_back(Shown("Right/Credits"));
      }
    }
    EXPECT_EQ(steps, test.Steps);
  }
  LocalUser::SetVCur(1000000);
  Run(3);
  _head->Fill(ViewState::Main);  // the running count ends
  // If the old count went on after Fill, it would overwrite the full balance within this time.
  RunSeconds(0.5f);
  EXPECT_EQ(Shown("Right/Credits"), "1 000 000");
}

TEST_F(MainMenuHeadTest, TheCounterOfTheLayoutFollowsTheBalance) {
  // This layout has a gold counter of its own beside the keys. Only the counter of the layout in
  // use follows the balance; the other keeps its old text.
  _head->Fill(ViewState::Chests);
  LocalUser::SetRCur(51);
  EXPECT_EQ(Shown("Right/GoldBesideKeys"), "51");
  EXPECT_EQ(Shown("Right/Gold"), "50");
  _head->Fill(ViewState::FragmentBlueprint);
  LocalUser::SetBCur(1);
  EXPECT_EQ(Shown("Right/FragmentsAlone"), "1");
  EXPECT_EQ(Shown("Right/Fragments"), "0");
}

TEST_F(MainMenuHeadTest, ShowsTheExperienceWithinTheLevel) {
  struct Case {
    int Exp, Min, Max;
    float Fill;
  };
  // The bar shows the share gained within the level: 150 between 100 and 300 is 50 of 200, or
  // 0.25. Below the level it is empty, and a level without width gives 0 instead of a division by
  // 0. With 400 the 300 gained are set against 310, which leaves the bar just short of full.
  for (const Case& test : {Case{150, 100, 300, 0.25f}, Case{50, 100, 300, 0}, Case{400, 100, 300, 300 / 310.0f},
                           Case{100, 100, 100, 0}, Case{300, 100, 300, 1}}) {
    LocalUser::SetMinExp(test.Min);
    LocalUser::SetMaxExp(test.Max);
    LocalUser::SetExp(test.Exp);
    EXPECT_FLOAT_EQ(Part<engine::SpriteWidget>("Left/Experience/Filled")->FillAmount(), test.Fill) << test.Exp;
  }
}

TEST_F(MainMenuHeadTest, TrophiesHaveTheColourOfTheirLeague) {
  GameLogic::JSON::JSON_LeaguesSpan spans;
  spans.v6 = {0, 100};
  spans.v5 = {100, 300};
  // Overlaps with v5 from 250 to 300. 260 lies in both and gets another colour than 100 does, so
  // the higher league wins.
  spans.v4 = {250, 500};
  spans.v3 = spans.v2 = {500, 500};
  // The upper end of 0 doesn't shut anybody out: 9999 still gets a colour of its own.
  spans.v1 = {500, 0};
  LeagueManager::Instance().Init(spans);
  // 99 and 100 stand on both sides of a border. 100 is the end of v6 and the start of v5, and it
  // counts as v5.
  for (const auto& [trophies, colour] :
       {std::pair(99, "FFFFFF"), std::pair(100, "D48A57"), std::pair(260, "A6D6E8"), std::pair(9999, "FF771D")}) {
    LocalUser::SetTrophies(trophies);
    EXPECT_EQ(Part<engine::Label>("Right/Cups/Value")->Colour().HexRgb(), colour) << trophies;
  }
  // The manager is shared, so these leagues would otherwise stay for the tests that follow.
  LeagueManager::Instance().Clean();
}

TEST_F(MainMenuHeadTest, TheBackButtonCanBeTakenOver) {
  int calls = 0;
  _head->SetBackBtnClickHandler([&] {
    ++calls;
    // The handler takes itself away while it is running, so the head must cope with losing the
    // very function it is calling.
    _head->SetBackBtnClickHandler(nullptr);
  });
  _head->OnBackBtnClicked();
  EXPECT_EQ(calls, 1);
}

TEST(MainMenuHeadSaleTimerTest, CountsDownBothSalesOfTheDay) {
  // The engine is needed here without the head, so its fixture is made as a local object. TestBody
  // is pure in the base and has to be defined for that.
  struct Harness : test::EngineTest {
    void TestBody() override {}
  } harness;
  // Two hours and 59 seconds. The 59 don't reach the label: at 9:00 it reads "02:00:00".
  Configuration::SetSaleDurationSec(2 * 3600 + 59);
  const Ref<MainMenuHeadSaleTimer> source = test::BuildTemplate<MainMenuHeadSaleTimer>();
  struct Case {
    int Hour, Minute;
    std::string Left;  // none = no sale
  };
  // The sales begin at 9:00 and at 16:00. At 17:59 one minute of the second is left.
  for (const Case& test : {Case{8, 59, ""}, Case{9, 0, "02:00:00"}, Case{10, 30, "00:30:00"}, Case{11, 0, ""},
                           Case{16, 0, "02:00:00"}, Case{17, 59, "00:01:00"}, Case{18, 0, ""}}) {
    engine::Time::Test::SetZone(0);
    engine::Time::Test::SetUtcNow(engine::DateTime(2026, 5, 4, test.Hour, test.Minute).Ticks());
    // Each case has a fresh clone, made after the clock was set and destroyed before the next
    // case.
    const Ref<MainMenuHeadSaleTimer> timer = engine::Clone(source);
    const auto labels = timer->GetAllInDescendants<engine::Label>(true);
    const bool isShown = std::ranges::any_of(
        labels, [&](const auto& label) { return !test.Left.empty() && label->Text() == test.Left; });
    EXPECT_EQ(isShown, !test.Left.empty()) << test.Hour << ":" << test.Minute;
    engine::DestroyNow(Ref<engine::Managed>(timer->Owner()));
  }
}

}  // namespace

}  // namespace GameUI
