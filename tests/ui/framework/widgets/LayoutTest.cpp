/*
 * Checks the helpers that place and size widgets: a centring grid, a fitter, an edge attacher,
 * anchors, the safe area and a stretched background. Each test builds a small tree with known
 * sizes, triggers the layout by a direct call, by running frames or by an application event, and
 * compares positions and sizes worked out by hand. Unless stated otherwise, a widget's position is
 * its middle, so its edges lie half a size away.
 */
#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "tests/ui/framework/widgets/Live.h"
#include "ui/framework/widgets/BoundAttacher.h"
#include "ui/framework/widgets/CenteredUIGrid.h"
#include "ui/framework/widgets/ContentSizeFitter.h"
#include "ui/framework/widgets/ScreenSafeAreaController.h"
#include "ui/framework/widgets/UIBackgroundStretch.h"
#include "ui/framework/widgets/UIWidgetAnchors.h"

namespace {

using engine::AnchorSide;
using engine::Object;
using engine::Ref;
using engine::Widget;
using GameUI::Additional::UIWidgetAnchors;
using GameUI::Helper::BoundAttacher;
using testing::ElementsAre;
using testing::IsEmpty;

class WidgetLayoutTest : public test::WidgetTest {};

TEST_F(WidgetLayoutTest, EachRowOfAGridIsCentred) {
  const Ref<CenteredUIGrid> grid =
      Make<CenteredUIGrid>(R"({"components": [{"type": "CenteredUIGrid", "fields": {"cellSize": [100, 50]}}]})");
  // The hidden child comes first, so it would shift all the others if the grid gave it a cell. It
  // must also stay where it was put.
  const Ref<Object> hidden = Object::CreateChild(grid->Owner());
  hidden->SetActive(false);
  hidden->SetLocalPosition({7, 7, 7});
  const auto places = [&grid] {
    std::string text;
    // Starts at 1 to pass over the hidden child.
    for (int i = 1; i < grid->Owner().ChildCount(); ++i) {
      const engine::Vec3 at = grid->Owner().Child(i)->LocalPosition();
      text += Format("{0},{1} ", at.x, at.y);
    }
    return text;
  };
  // A row of n cells puts cell i at (i - (n - 1) / 2) * 100. Five children make a full row of
  // three and a row of two: -100, 0, 100 and then -50, 50 one cell height lower.
  const char* expected[] = {"0,0 ",
                            "-50,0 50,0 ",
                            "-100,0 0,0 100,0 ",
                            "-100,0 0,0 100,0 0,-50 ",
                            "-100,0 0,0 100,0 -50,-50 50,-50 ",
                            "-100,0 0,0 100,0 -100,-50 0,-50 100,-50 "};
  for (const char* now : expected) {
    // Each turn adds one child to those already there, so line n of the table belongs to n
    // children.
    Object::CreateChild(grid->Owner());
    grid->Reposition();
    EXPECT_EQ(places(), now);
  }
  EXPECT_EQ(hidden->LocalPosition().x, 7);
}

TEST_F(WidgetLayoutTest, AWidgetGetsTheHeightOfTheContent) {
  const Ref<ContentSizeFitter> fitter = Make<ContentSizeFitter>(
      R"({"components": [{"type": "ContentSizeFitter", "fields": {"widgetToFit": {"ref": "Frame"}, "offset": 20}}],
        "children": [{"name": "Frame", "active": false, "components": [{"type": "Widget", "fields": {"Width": 70, "Height": 5}}]},
                     {"name": "Text", "components": [{"type": "Widget", "fields": {"Width": 50, "Height": 100}}]}]})");
  const Ref<Widget> frame = fitter->Owner().Child("Frame")->Get<Widget>();
  const Ref<Object> text = fitter->Owner().Child("Text");
  text->SetLocalScale({1, 1.337f, 1});
  // Called by its name, so the name under which the method is registered is checked too.
  engine::CallByName(fitter->Owner(), "Fit");
  // The text is 100 * 1.337 = 133.7 high; with the offset of 20 this makes 153.7, cut to 153. The
  // width of 70 is left alone.
  EXPECT_EQ(frame->LocalSize(), engine::Vec2(70, 153));
  EXPECT_NEAR(fitter->difference().y, 33.7f, 0.001f);

  text->SetLocalScale({1, 2, 1});
  int calls = 0;
  // The height changes only when the frame ends: it is still 153 right after the call and 2 * 100
  // + 20 = 220 after a frame. The callback comes once.
  fitter->FitOnFrameEnd([&calls] { ++calls; });
  EXPECT_EQ(frame->Height(), 153);
  Run();
  EXPECT_EQ(frame->Height(), 220);
  EXPECT_EQ(calls, 1);

  // Without a widget to fit, both calls report an error, and the callback isn't called, so the
  // count stays at 1.
  engine::DestroyNow(frame);
  fitter->Fit();
  fitter->FitOnFrameEnd([&calls] { ++calls; });
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre("unassigned widget to fit", "unassigned widget to fit"));
  EXPECT_EQ(calls, 1);
}

TEST_F(WidgetLayoutTest, AnObjectSticksToASideOfAnotherWidget) {
  struct Case {
    const char* Side;
    float X;
    float Y;
  };
  // A widget of 40 x 30 beside one of 200 x 100 around (50, 20).
  const Case cases[] = {{"HorizontalUpChange", 50, 70 + 15},
                        {"HorizontalDownChange", 50, -30 - 15},
                        {"VerticaLeftChange", 150 - 20, 20},
                        {"VerticalRightChange", -50 + 20, 20}};
  for (const Case& c : cases) {
    // Format reads single braces as places to fill, so those of the JSON are doubled and only {0}
    // is replaced.
    const Ref<Widget> frame = Make<Widget>(Format(
        R"({{"components": [{{"type": "Widget"}}], "children": [
          {{"name": "Other", "position": [50, 20, 0], "components": [{{"type": "Widget", "fields": {{"Width": 200}}}}]}},
          {{"name": "This", "components": [{{"type": "Widget", "fields": {{"Width": 40, "Height": 30}}}},
            {{"type": "GameUI.Helper.BoundAttacher", "fields": {{
              "_type": "{0}", "_forSnapTransform": {{"ref": "../Other"}}, "_updateType": "Update"}}}}]}}]}})",
        c.Side));
    const Ref<Object> object = frame->Owner().Child("This");
    Run();
    EXPECT_NEAR(object->LocalPosition().x, c.X, 0.01f) << c.Side;
    EXPECT_NEAR(object->LocalPosition().y, c.Y, 0.01f) << c.Side;
    frame->Owner().Child("Other")->Get<Widget>()->SetSize(220, 140);
    Run(10);  // rests, less than a unit from its place
    // The new size moves the left and right edges by 10 and the upper and lower ones by 20. A Y of
    // 20 marks the cases at the left and right, an X of 50 those above and below; the sign tells
    // which way the edge went.
    EXPECT_NEAR(object->LocalPosition().x, c.X + (c.Y == 20 ? (c.X > 0 ? 10 : -10) : 0), 0.5f) << c.Side;
    EXPECT_NEAR(object->LocalPosition().y, c.Y + (c.X == 50 ? (c.Y > 0 ? 20 : -20) : 0), 0.5f) << c.Side;
  }
}

TEST_F(WidgetLayoutTest, SidesAreAnchoredWhereTheyAreUsed) {
  const Ref<Widget> target = Add<Widget>("Target", 100, 0, 200, 100);
  const Ref<Widget> widget = Add<Widget>("Widget", 0, 0, 60, 40);
  // An anchor left over from before, on the one side that isn't used below: resizing has to clear
  // it.
  widget->SetAnchor(AnchorSide::Top, target->Owner());
  UIWidgetAnchors anchors(widget, UIWidgetAnchors::Side{true, 10}, UIWidgetAnchors::Side{true, -30},
                          UIWidgetAnchors::Side{true, 5}, UIWidgetAnchors::Side{false, 99});
  anchors.ResizeByGameObject(target->Owner());
  // The target reaches from 0 to 200. The left edge goes to 0 + 10 and the right one to 200 - 30,
  // so the width is 160 and the middle is at 90. The lower edge is at -50 + 5 = -45.
  EXPECT_EQ(widget->Width(), 160);
  EXPECT_NEAR(widget->Owner().LocalPosition().x, 90, 0.01f);
  EXPECT_NEAR(widget->Owner().LocalPosition().y - static_cast<float>(widget->Height()) / 2, -45, 0.01f);
  EXPECT_FALSE(widget->Anchor(AnchorSide::Top).Target);

  UIWidgetAnchors all(widget, UIWidgetAnchors::Side{true}, UIWidgetAnchors::Side{true}, UIWidgetAnchors::Side{true},
                      UIWidgetAnchors::Side{true});
  // The size comes from the panel above the target, here the whole screen, and not from the
  // target's own 200 x 100.
  all.ResizeByParentsPanel(target->Owner());
  EXPECT_EQ(widget->LocalSize(), engine::Vec2(1280, 720));
}

TEST_F(WidgetLayoutTest, TheSafeAreaIsLaidOutAnewAfterAPause) {
  // Set before the controller is made, as it reads the area at once and logs it.
  engine::App::SetSafeArea({40, 0, 1200, 700});
  const Ref<ScreenSafeAreaController> controller = Make<ScreenSafeAreaController>(
      R"({"components": [{"type": "Widget"}, {"type": "ScreenSafeAreaController", "fields": {"_safeAreaWidget": {"ref": ""}}}]})");
  EXPECT_THAT(TakeLog(), ElementsAre("[ScreenSafeAreaController.Process] position=(40.00, 0.00), size=(1200.00, "
                                     "700.00), center=(640.00, 350.00), min=(40.00, 0.00), max=(1240.00, 700.00)"));
  Run(5);
  EXPECT_EQ(TakeLog().size(), 1u);  // once more

  const Ref<Widget> frame = controller->Get<Widget>();
  // These offsets leave 1280 - 40 - 40 = 1200 by 720 - 20 = 700, the size of the safe area. The
  // wrong scale is there to be put right on resuming.
  frame->AnchorTo(Screen->Owner(), 40, 0, -40, -20);
  controller->Owner().SetLocalScale({2, 2, 2});
  engine::App::SetPaused(true);
  EXPECT_THAT(TakeLog(), IsEmpty());
  engine::App::SetPaused(false);
  EXPECT_EQ(TakeLog().size(), 1u);
  EXPECT_EQ(controller->Owner().LocalScale(), engine::Vec3::One());
  EXPECT_EQ(frame->LocalSize(), engine::Vec2(1200, 700));

  // A destroyed controller must no longer react to the pause events of the application.
  engine::DestroyNow(controller->Owner());
  engine::App::SetPaused(true);
  engine::App::SetPaused(false);
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(WidgetLayoutTest, ABackgroundCoversWideScreens) {
  // The screen must be wide before the background is made: no frame is run, so the width is worked
  // out while it is being made. It ends up 8 units wider than the screen.
  engine::App::SetScreen(1600, 720);
  const Ref<Widget> background = Make<engine::TextureWidget>(
      R"({"components": [{"type": "TextureWidget", "fields": {"Width": 1280, "Height": 720}},
        {"type": "UIBackgroundStretch", "fields": {"_mainBackgroundTex": {"ref": ""}}}]})");
  EXPECT_EQ(background->Width(), 1608);
}

}  // namespace
