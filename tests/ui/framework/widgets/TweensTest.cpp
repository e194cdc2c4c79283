/*
 * Runs the tweens of the widgets frame by frame and compares alpha, scale, colour and callbacks
 * with values worked out by hand. Single tweens and groups of fading and scaling widgets are built
 * from JSON, the group tweeners for plain widgets are driven by calling Update after each frame,
 * and a coroutine waits for a tween to end. The numbers rest on a frame of 0.02 seconds: a tween
 * of one second moves by 0.02 in a frame, a lerp speed of 5 by 0.1.
 */
#include "engine/text/Format.h"
#include "engine/ui/Tween.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/CustomAlphaTween.h"
#include "ui/framework/widgets/GroupWidgetTweeners.h"
#include "ui/framework/widgets/UIAlphaScaleTweener.h"
#include "ui/framework/widgets/WaitForWexaTween.h"

namespace {

using engine::Colour;
using engine::Ref;
using engine::Widget;
using namespace GameUI::Additional;
using namespace GameUI::Additional::Tween;
using GameUI::UIAlphaScaleTweener;
using GameUI::UIAlphaScaleTweenersGroup;
using testing::ElementsAre;
using testing::IsEmpty;

// Tells when it is done.
class LoudTween : public CustomAlphaTween {
 public:
  // Hands over what was heard and empties the list, so each check sees only what came since the
  // one before.
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

 protected:
  void OnForwardDone() override { _heard.emplace_back("forward"); }
  void OnBackwardDone() override { _heard.emplace_back("backward"); }

 private:
  std::vector<std::string> _heard;

  COMPONENT(LoudTween, CustomAlphaTween)
  FIELDS()
};
REGISTER(LoudTween)

class CustomTweenTest : public test::WidgetTest {
 protected:
  // The text in fields goes on inside the "fields" object after "_widget", so it has to begin with
  // a comma or be empty. The callback of each tween made here adds to the same Loops.
  Ref<LoudTween> MakeTween(const std::string& fields) {
    const Ref<LoudTween> tween = Make<LoudTween>(
        R"({"components": [{"type": "Widget"}, {"type": "LoudTween", "fields": {"_widget": {"ref": ""})" + fields +
        "}}]}");
    tween->InitCallback([this] { ++Loops; });
    return tween;
  }
  int Loops = 0;
};

TEST_F(CustomTweenTest, RunsOnceAfterItsDelay) {
  const Ref<LoudTween> tween = MakeTween(R"(, "_delaySec": 0.5, "_durationSec": 1)");
  EXPECT_EQ(tween->TotalOneCycleDuration(), 1.5f);
  tween->Play(true);
  // 24 frames end at 0.48 seconds, just within the delay of 0.5.
  RunSeconds(0.48f);
  EXPECT_EQ(tween->Value(), 0);
  Run(25);
  // 49 frames make 0.98 seconds, of which 0.48 lie behind the delay. The tolerance is one frame of
  // 0.02.
  EXPECT_NEAR(tween->Value(), 0.5f, 0.021f);
  // At value 0 the widget keeps an alpha of 0.3, and the value spreads over the other 0.7.
  EXPECT_NEAR(tween->Get<Widget>()->Alpha(), 0.3f + 0.7f * tween->Value(), 0.001f);
  EXPECT_THAT(tween->Take(), IsEmpty());
  Run(29);
  EXPECT_EQ(tween->Value(), 1);
  EXPECT_THAT(tween->Take(), ElementsAre("forward"));
  EXPECT_EQ(Loops, 1);
}

TEST_F(CustomTweenTest, PingPongAndLoopNeverEnd) {
  const Ref<LoudTween> pingPong = MakeTween(R"(, "_durationSec": 0.2, "_style": "PingPong")");
  const Ref<LoudTween> loop = MakeTween(R"(, "_durationSec": 0.2, "_style": "Loop", "_direction": "Backward")");
  pingPong->Play(true);
  loop->Play(true);
  // Four runs of 0.2 seconds fit in here, but the fourth ends right at the limit and isn't told
  // yet, hence three words from each tween. The callback that counts Loops stays silent for both
  // styles.
  RunSeconds(0.8f);
  EXPECT_THAT(pingPong->Take(), ElementsAre("forward", "backward", "forward"));
  EXPECT_THAT(loop->Take(), ElementsAre("backward", "backward", "backward"));
  EXPECT_EQ(Loops, 0);

  // A hard stop puts the tween back to where it started: 1 for the one that runs backward, 0 for
  // the one that began forward. Neither stop reports an end.
  loop->StopHardly();
  EXPECT_EQ(loop->Value(), 1);
  pingPong->StopHardly();
  RunSeconds(1);
  EXPECT_EQ(pingPong->Value(), 0);
  EXPECT_THAT(pingPong->Take(), IsEmpty());
}

TEST_F(CustomTweenTest, GoesOnFromItsValueToTheEndThatIsWanted) {
  const Ref<LoudTween> tween = MakeTween("");
  tween->Play(true);
  Run(14);
  const float value = tween->Value();
  EXPECT_NEAR(value, 0.26f, 0.03f);
  tween->StopSmoothly(Direction::Backward);
  // No frame has run since the value was read, so StopSmoothly takes the first step back within
  // its own call.
  EXPECT_NEAR(tween->Value(), value - 0.02f, 0.001f);
  // Stops short of the end. From a value of 0.26, one step is done already and 11 frames follow,
  // which leaves about 0.02; the next three frames reach 0.
  Run(static_cast<int>(value / 0.02f) - 2);
  EXPECT_GT(tween->Value(), 0);
  EXPECT_THAT(tween->Take(), IsEmpty());
  Run(3);
  EXPECT_EQ(tween->Value(), 0);
  EXPECT_THAT(tween->Take(), ElementsAre("backward"));
  EXPECT_EQ(Loops, 1);
}

TEST_F(CustomTweenTest, WithoutAnyLengthItIsDoneAtOnce) {
  const Ref<LoudTween> tween = MakeTween(R"(, "_durationSec": 0)");
  tween->Play(true);
  Run(3);
  // A length of 0 must not spoil the value: it has to be exactly 1, with the callback called once.
  EXPECT_EQ(tween->Value(), 1);
  EXPECT_EQ(Loops, 1);
}

// ---- groups of widgets

class GroupTweenersTest : public test::WidgetTest {
 protected:
  GroupTweenersTest() : Widgets{Add<Widget>("A", 0, 0, 10, 10), Add<Widget>("B", 0, 0, 10, 10)} {}
  std::vector<Ref<Widget>> Widgets;
};

TEST_F(GroupTweenersTest, AlphasEaseOutAfterTheDelay) {
  // From alpha 1 to 0, with a delay of 0.1 seconds, which is five frames, and a lerp speed of 5.
  GroupWidgetAlphaTweener tweener(Widgets, 1, 0, 0.1f, 5);
  tweener.ResetToStart();
  const auto update = [&tweener] {
    Run();
    tweener.Update();
  };
  update();
  EXPECT_EQ(tweener.Progress(), 0);  // not running yet
  tweener.SetProcessTween(true);
  // The first four updates lie within the delay, so nothing may move yet.
  for (int i = 0; i < 4; ++i) {
    update();
    EXPECT_EQ(Widgets[0]->Alpha(), 1);
  }
  // Each step lerps from the alpha reached so far with a progress that grows by 0.1. The first
  // gives 0.9, the second takes 0.2 of that away and leaves 0.72.
  update();
  update();
  // The first step may fall on the end of the delay or into the next frame.
  EXPECT_NEAR(Widgets[0]->Alpha(), tweener.Progress() > 0.15f ? 0.9f * 0.8f : 0.9f, 0.001f);
  EXPECT_EQ(Widgets[1]->Alpha(), Widgets[0]->Alpha());
  for (int i = 0; i < 10; ++i) {
    update();
  }
  EXPECT_EQ(Widgets[0]->Alpha(), 0);

  tweener.ResetToStart();
  EXPECT_EQ(Widgets[0]->Alpha(), 1);
  tweener.ResetToEnd();
  EXPECT_EQ(Widgets[0]->Alpha(), 0);
  EXPECT_EQ(tweener.Progress(), 1);
}

TEST_F(GroupTweenersTest, ColoursChangeAndAlphasStay) {
  // The alpha of 0.5 differs from White's 1 on purpose: it has to stay 0.5 while the other
  // channels move.
  const Colour red(1, 0, 0, 0.5f);
  GroupWidgetColorTweener tweener(Widgets, red, Colour::White(), 0, 5);
  tweener.ResetToStart(true);
  tweener.SetProcessTween(true);
  Run();
  tweener.Update();
  // The progress grows with each widget: 0.1, then 0.2.
  EXPECT_EQ(Widgets[0]->Colour(), Colour(1, 0.1f, 0.1f, 0.5f));
  EXPECT_EQ(Widgets[1]->Colour(), Colour(1, 0.2f, 0.2f, 0.5f));
  // With false the widgets keep their colours; the call above with true painted them red.
  tweener.ResetToStart(false);
  EXPECT_EQ(Widgets[1]->Colour(), Colour(1, 0.2f, 0.2f, 0.5f));
  EXPECT_EQ(tweener.ToText(),
            "[GroupWidgetColorTweener] Delay=0, LerpSpeed=5, StartColor=(1, 0, 0, 0.5), TargetColor=(1, 1, 1, 1), "
            "ProcessTween=True, Widgets count=2");
}

// ---- fading and scaling at once

class AlphaScaleTest : public test::WidgetTest {
 protected:
  // Tweener A takes 0.3 seconds and B 0.5, so the two can be told apart halfway. The text in
  // fields follows a complete entry and needs a leading comma.
  Ref<UIAlphaScaleTweenersGroup> MakeGroup(const std::string& fields) {
    return Make<UIAlphaScaleTweenersGroup>(
        R"({"components": [{"type": "GameUI.UIAlphaScaleTweenersGroup", "fields": {
          "_effectsTweeners": [{"ref": "A"}, {"ref": "B"}])" +
        fields + R"(}}], "children": [{"name": "A", )" + Tweener(0.3f) + R"(, {"name": "B", )" + Tweener(0.5f) + "]}");
  }
  // Gives the rest of a child object without its opening brace: MakeGroup writes the brace and the
  // name, and the last brace here closes the child.
  static std::string Tweener(float duration) {
    const std::string length = R"("Duration": )" + engine::TextOf(duration);
    return R"("components": [{"type": "Widget"},
      {"type": "AlphaTween", "fields": {"From": 0.2, "To": 1, )" +
           length + R"(}},
      {"type": "ScaleTween", "fields": {"From": [2, 2, 2], "To": [1, 1, 1], )" +
           length + R"(}},
      {"type": "GameUI.UIAlphaScaleTweener", "fields": {"_tAlpha": {"ref": ""}, "_tScale": {"ref": ""}, "_mainWidget": {"ref": ""}}}]})";
  }
  // Alpha and scale in one text, such as "0.68 1.40", so that one comparison covers both.
  static std::string Look(const Ref<UIAlphaScaleTweenersGroup>& group, const char* name) {
    const Ref<engine::Object> object = group->Owner().Child(name);
    return Format("{0:0.00} {1:0.00}", object->Get<Widget>()->Alpha(), object->LocalScale().x);
  }
};

TEST_F(AlphaScaleTest, AGroupFadesInAndOut) {
  const Ref<UIAlphaScaleTweenersGroup> group = MakeGroup("");
  Run(5);
  EXPECT_EQ(Look(group, "A"), "1.00 1.00");  // nobody asked for anything
  group->ForceSetToStartValues(true);
  EXPECT_EQ(Look(group, "B"), "0.20 2.00");
  EXPECT_FALSE(group->CanPlayReverse());
  Run(5);
  EXPECT_EQ(Look(group, "B"), "0.20 2.00");

  // The group answers with its longest length, that of B.
  EXPECT_EQ(group->PlayForward(false), 0.5f);
  RunSeconds(0.3f);
  EXPECT_EQ(Look(group, "A"), "1.00 1.00");
  // B has done 0.3 of 0.5 seconds, a share of 0.6: alpha 0.2 + 0.8 * 0.6 = 0.68, scale 2 - 0.6 =
  // 1.4.
  EXPECT_EQ(Look(group, "B"), "0.68 1.40");
  RunSeconds(0.3f);
  EXPECT_TRUE(group->CanPlayReverse());
  group->PlayReverse(false);
  // 0.2 of 0.5 seconds backward leaves the share at 0.6 again, hence the same look as on the way
  // in.
  RunSeconds(0.2f);
  EXPECT_EQ(Look(group, "B"), "0.68 1.40");

  // With true there is no run: the end values are there before the next frame.
  group->PlayForward(true);
  EXPECT_EQ(Look(group, "B"), "1.00 1.00");
  group->PlayReverse(true);
  EXPECT_EQ(Look(group, "B"), "0.20 2.00");
  group->ForceSetToTargetValues(true);
  Run(5);
  EXPECT_EQ(Look(group, "B"), "1.00 1.00");
}

TEST_F(AlphaScaleTest, AGroupCanStartByItself) {
  const Ref<UIAlphaScaleTweenersGroup> group = MakeGroup(R"(, "_startOnEnable": true)");
  EXPECT_EQ(Look(group, "A"), "0.20 2.00");
  RunSeconds(0.6f);
  EXPECT_EQ(Look(group, "A"), "1.00 1.00");
  group->Owner().SetActive(false);
  // Enabling the group again starts it over, and the start values are set within the call, not a
  // frame later.
  group->Owner().SetActive(true);
  EXPECT_EQ(Look(group, "A"), "0.20 2.00");
}

// ---- waits

class Waiter : public engine::Component {
 public:
  // The object comes by value because a coroutine keeps a copy of such a parameter. It is still
  // there after the first wait, when the caller has long returned.
  engine::Routine Fade(Ref<engine::Object> object) {
    WaitForWexaTween<engine::AlphaTween> wait(object, 0.2f);
    // From and To are set before the wait begins, as the tween runs while the routine is
    // suspended.
    wait.Tween()->SetFrom(0.8f);
    wait.Tween()->SetTo(0);
    co_await wait;
    ++Ends;
  }
  int Ends = 0;

  COMPONENT(Waiter, engine::Component)
  FIELDS()
};
REGISTER(Waiter)

TEST_F(GroupTweenersTest, ARoutineWaitsForATween) {
  const Ref<Waiter> waiter = Screen->Owner().Add<Waiter>();
  for (int i = 1; i <= 2; ++i) {  // the second time the tween is there already
    waiter->StartRoutine(waiter->Fade(Widgets[0]->Owner()));
    Run(5);
    // Half of the 0.2 seconds has passed: from 0.8 towards 0 that is 0.4, with 0.1 for about a
    // frame either way.
    EXPECT_NEAR(Widgets[0]->Alpha(), 0.4f, 0.1f);
    EXPECT_EQ(waiter->Ends, i - 1);
    Run(7);
    EXPECT_EQ(Widgets[0]->Alpha(), 0);
    EXPECT_EQ(waiter->Ends, i);
  }
  // Two waits, one tween: the second wait took the component that the first had left on the
  // object.
  EXPECT_EQ(Widgets[0]->Owner().GetAll<engine::AlphaTween>().size(), 1u);
}

}  // namespace
