/*
 * Checks three ways to show an amount: a bar that moves and scales its fill, a progress that
 * glides on a slider or a filled sprite, and a badge with a count. The widgets are made from JSON,
 * get new values through their setters and are read back through the objects they drive. Time
 * matters for the glide and the fade, which need frames to run.
 */
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/FloatingProgress.h"
#include "ui/framework/widgets/ProgressBar.h"
#include "ui/framework/widgets/SmallNotificationView.h"

namespace {

using engine::Ref;
using engine::Vec3;
using testing::ElementsAre;

// The fixture is an event target so that a test can subscribe to the end of a glide in its own
// name.
class ProgressTest : public test::WidgetTest, public engine::EventTarget {};

TEST_F(ProgressTest, ABarMovesAndScalesItsFill) {
  const Ref<ProgressBar> bar = Make<ProgressBar>(
      R"({"components": [{"type": "ProgressBar", "fields": {"axis": 1,
        "lifeMeterFill": {"ref": "Fill"}, "leftTransform": {"ref": "Left"}, "rightTransform": {"ref": "Right"}}}],
        "children": [{"name": "Left", "position": [9, -4, 9]}, {"name": "Right", "position": [9, 2, 9]},
                     {"name": "Fill", "position": [1, 7, 3], "scale": [2, 2, 2]}]})");
  const Ref<engine::Object> fill = bar->Owner().Child("Fill");
  struct Case {
    float Value;
    float Place;
    float Length;
  };
  // Axis 1 is y. The fill's place goes evenly from -3.5 at value 0 to 2 at value 1, so 0.5 gives
  // -3.5 + 5.5 / 2 = -0.75. Its scale on that axis is the value itself, and 1.5 is treated as 1.
  // The other two axes keep what the template gave them.
  for (const Case& c : {Case{1.5f, 2, 1}, Case{0, -3.5f, 0}, Case{0.5f, -0.75f, 0.5f}}) {
    bar->SetValue(c.Value);
    EXPECT_EQ(fill->LocalPosition(), Vec3(1, c.Place, 3));
    EXPECT_EQ(fill->LocalScale(), Vec3(2, c.Length, 2));
  }
  bar->Disable();
  // A disabled bar ignores new values, so the scale stays at the last 0.5.
  bar->SetValue(1);
  EXPECT_EQ(fill->LocalScale().y, 0.5f);
  EXPECT_FALSE(fill->ActiveSelf() || bar->Owner().ActiveSelf());
  bar->Enable();
  EXPECT_TRUE(fill->ActiveInHierarchy());
}

TEST_F(ProgressTest, AProgressGlidesWithinASecond) {
  const Ref<FloatingProgress> progress = Make<FloatingProgress>(
      R"({"components": [{"type": "Slider", "fields": {"Value": 0.7}}, {"type": "FloatingProgress"}]})");
  const Ref<engine::Slider> slider = progress->Get<engine::Slider>();
  int ends = 0;
  progress->OnEndProgressFill.Add(this, "count", [&ends] { ++ends; });
  // The 0.7 from the template doesn't survive: a progress begins at 0.
  EXPECT_EQ(slider->Value(), 0);

  Run();
  progress->SetFloatingProgressValue(1);
  // At 0.02 seconds a frame, 25 frames are half of the one-second glide. The 49th gives 0.98, and
  // the end is reported within the next two.
  Run(25);
  EXPECT_NEAR(slider->Value(), 0.5f, 0.001f);
  Run(24);
  EXPECT_NEAR(slider->Value(), 0.98f, 0.001f);
  EXPECT_EQ(ends, 0);
  Run(2);
  EXPECT_EQ(ends, 1);
  const float shown = slider->Value();
  // A target this close isn't worth a glide: the end is reported at once and the slider doesn't
  // move.
  progress->SetFloatingProgressValue(shown - 0.015f);  // near enough
  EXPECT_EQ(ends, 2);
  EXPECT_EQ(slider->Value(), shown);

  progress->SetFloatingProgressValue(0);
  Run(5);
  // The glide to 0 is given up after five frames and must not report an end, so the count rises by
  // one and not by two.
  progress->SetFloatingProgressValue(shown);  // in place of the first glide
  Run(60);
  EXPECT_EQ(ends, 3);
  progress->SetProgressValue(0.25f);
  EXPECT_EQ(progress->FloatingProgressValue(), 0.25f);
}

TEST_F(ProgressTest, AProgressNeedsAWidgetThatCanShowIt) {
  const Ref<FloatingProgress> filled = Make<FloatingProgress>(
      R"({"components": [{"type": "SpriteWidget", "fields": {"Kind": "Filled"}}, {"type": "FloatingProgress"}]})");
  filled->SetProgressValue(0.5f);
  EXPECT_EQ(filled->Get<engine::SpriteWidget>()->FillAmount(), 0.5f);
  EXPECT_TRUE(TakeErrors().empty());

  const Ref<FloatingProgress> plain =
      Make<FloatingProgress>(R"({"components": [{"type": "SpriteWidget"}, {"type": "FloatingProgress"}]})");
  // The complaint comes when the widget is made. Later setters only log a warning, and both
  // getters answer -1.
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("there is nothing to progress here")));
  plain->SetProgressValue(1);
  plain->SetFloatingProgressValue(1);
  EXPECT_EQ(plain->ProgressValue(), -1);
  EXPECT_EQ(plain->FloatingProgressValue(), -1);
  EXPECT_THAT(TakeLog(), ElementsAre("warning!!! controller is null", "warning!!! there is nothing to float fill"));
}

TEST_F(ProgressTest, ABadgeCountsUpToItsLimit) {
  struct Case {
    int Most;
    int Count;
    const char* Text;
  };
  // A limit of 0 means no limit. The plus appears only above the limit, so 9 of 9 stays "9". A
  // count of 0 is still written, but the main object is hidden.
  for (const Case& c : {Case{9, 10, "9+"}, Case{9, 9, "9"}, Case{0, 120, "120"}, Case{0, 0, "0"}}) {
    const Ref<SmallNotificationView> badge = Make<SmallNotificationView>(
        R"({"components": [{"type": "SmallNotificationView", "fields": {
          "_countLabel": {"ref": "Count"}, "_MainObj": {"ref": "Main"}, "_maxCount": )" +
        std::to_string(c.Most) +
        R"(}}], "children": [{"name": "Main"}, {"name": "Count", "components": [{"type": "Label"}]}]})");
    badge->SetCount(c.Count);
    EXPECT_EQ(badge->Owner().Child("Count")->Get<engine::Label>()->Text(), c.Text);
    EXPECT_EQ(badge->Owner().Child("Main")->ActiveSelf(), c.Count > 0);
  }
  // With neither a label nor a main object, the badge shows and hides its own object.
  const Ref<SmallNotificationView> plain =
      Make<SmallNotificationView>(R"({"components": [{"type": "SmallNotificationView"}]})");
  plain->SetCount(0);
  EXPECT_FALSE(plain->Owner().ActiveSelf());
  plain->SetCount(1);
  EXPECT_TRUE(plain->Owner().ActiveSelf());
}

TEST_F(ProgressTest, ABadgeFadesInEachTimeItIsShown) {
  const Ref<SmallNotificationView> badge = Make<SmallNotificationView>(R"({"components": [{"type": "SpriteWidget"},
    {"type": "AlphaTween", "fields": {"From": 0, "To": 1, "Duration": 0.3}},
    {"type": "SmallNotificationView", "fields": {"_alphaTween": {"ref": ""}}}]})");
  // The second round checks that the fade starts again and reaches full alpha after the badge was
  // hidden; 0.5 seconds leave room for the fade of 0.3.
  for (const int count : {1, 2}) {
    badge->SetCount(0);
    badge->SetCount(count);
    RunSeconds(0.5f);
    EXPECT_EQ(badge->Owner().Get<engine::SpriteWidget>()->Alpha(), 1);
  }
}

}  // namespace
