/*
 * Tests the fader that covers the screen as its value goes to 1 and clears it as the value returns
 * to 0, with a handler called when a run ends. Handlers note their names in a list that is emptied
 * when read, so both the order and the moment of the calls are checked. The fader is reached
 * through a static instance, and the fixture destroys it after each test so that no value or
 * unfinished run is carried over.
 */
#include "tests/support/Support.h"
#include "ui/framework/popups/GlobalUIFader.h"

namespace GameUI {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class GlobalUIFaderTest : public test::EngineTest {
 protected:
  ~GlobalUIFaderTest() override { engine::DestroyNow(engine::Ref<engine::Managed>(Fader().Owner())); }
  static GlobalUIFader& Fader() { return GlobalUIFader::Instance(); }
  std::function<void()> Note(std::string name) {
    return [this, name] { _done.push_back(name); };
  }
  std::vector<std::string> TakeDone() { return std::exchange(_done, {}); }

 private:
  std::vector<std::string> _done;
};

TEST_F(GlobalUIFaderTest, CoversAndUncoversOneAtATime) {
  Fader().Fade(Note("covered"));
  RunSeconds(0.1f);
  EXPECT_NEAR(Fader().Value(), 0.5f, 0.1f);
  EXPECT_THAT(TakeDone(), IsEmpty());
  Fader().Unfade(Note("clear"));  // the covering is finished first
  EXPECT_THAT(TakeDone(), ElementsAre("covered"));
  EXPECT_NEAR(Fader().Value(), 1, 0.1f);
  RunSeconds(0.1f);
  // A run the other way ends the current one first and calls its handler. A run the same way, as
  // below, takes over the value and drops the earlier handler, so "never" isn't heard.
  Fader().Fade(Note("never"));
  EXPECT_THAT(TakeDone(), ElementsAre("clear"));
  RunSeconds(0.1f);
  const float value = Fader().Value();
  Fader().Fade(Note("covered again"));  // goes on from there
  EXPECT_EQ(Fader().Value(), value);
  RunSeconds(0.5f);
  EXPECT_THAT(TakeDone(), ElementsAre("covered again"));
  EXPECT_EQ(Fader().Value(), 1);
}

// Steps of uneven frames may end right before the goal.
TEST_F(GlobalUIFaderTest, TheLastStepMayBeTiny) {
  Fader().SetForceValue(1e-7f);
  Fader().Unfade(Note("clear"));
  Run(2);
  // Compared exactly: a run that stopped at 1e-7 would fail here.
  EXPECT_EQ(Fader().Value(), 0);
  Fader().SetForceValue(1 - 1e-7f);
  Fader().Fade(Note("covered"));
  Run(2);
  EXPECT_EQ(Fader().Value(), 1);
  EXPECT_THAT(TakeDone(), ElementsAre("clear", "covered"));
}

TEST_F(GlobalUIFaderTest, AForgottenCoverGoesByItself) {
  Fader().SetForceValue(2);
  EXPECT_EQ(Fader().Value(), 1);
  // Already at 1, so the handler is called at once, without a frame.
  Fader().Fade(Note("covered"));
  EXPECT_THAT(TakeDone(), ElementsAre("covered"));
  // Still covered at 6.9 seconds and clear at 7.6, so the wait and the uncovering both end within
  // that gap.
  RunSeconds(6.9f);
  EXPECT_EQ(Fader().Value(), 1);
  RunSeconds(0.7f);
  EXPECT_EQ(Fader().Value(), 0);
  Fader().Fade(nullptr);
  Fader().StopAutoUnfade();
  RunSeconds(10);
  EXPECT_EQ(Fader().Value(), 1);
}

// A handler may start the next run, also while a frame takes no time.
TEST_F(GlobalUIFaderTest, HandlersMayFadeAgain) {
  // "second" and "third" must stay unheard: the Unfade from outside replaces the one started in
  // here, and its handler goes with it.
  Fader().Fade([this] {
    Note("first")();
    Fader().Unfade([this] {
      Note("second")();
      Fader().Fade(Note("third"));
    });
  });
  engine::Time::Test::RunFrame(0);
  Fader().Unfade(nullptr);  // finishes the first run, and takes the place of the second
  EXPECT_THAT(TakeDone(), ElementsAre("first"));
  RunSeconds(1);
  EXPECT_THAT(TakeDone(), IsEmpty());
  EXPECT_EQ(Fader().Value(), 0);
}

TEST_F(GlobalUIFaderTest, WithoutTemplateItStillCallsBack) {
  // The test's own folder holds no fader template. The handlers then run at once and in order, and
  // the two calls report the lack just once.
  engine::Assets::SetRoots({Folder()});
  Fader().Fade(Note("covered"));
  Fader().Unfade(Note("clear"));
  EXPECT_THAT(TakeDone(), ElementsAre("covered", "clear"));
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("[FaderController.Instance_get] Can't find FaderController prefab at "
                                                  "Gui/Prefabs/Other/GlobalUIFader, ActiveScene=")));
  engine::Assets::SetRoots({"content"});
}

}  // namespace

}  // namespace GameUI
