/*
 * Checks where widgets end up: the root's scaling to the display, anchors between widgets, pivots,
 * bounds, and the grid, table and anchor components that place others. Many checks follow a setter
 * directly, without Run, because anchored widgets must be up to date within the same call; only
 * delayed work waits for a frame. Positions are in units of the root, 720 to the screen height by
 * default, and world values are converted with 2 / 720.
 */
#include "engine/ui/Anchor.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/UI.h"
#include "engine/ui/UIRoot.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

class LayoutTest : public test::ScreenTest {};

TEST_F(LayoutTest, TheScreenIsAsHighAsTheRootSaysAndWideEnoughOnNarrowDisplays) {
  EXPECT_EQ(Root->ActiveHeight(), 720);
  EXPECT_NEAR(Root->Owner().LocalScale().y, 2.0f / 720, 1e-7f);
  EXPECT_EQ(Screen->Width(), 1280);

  // A 4:3 display would show only 960 of the 1280 units at a height of 720, so the height rises to
  // 1280 * 768 / 1024 = 960.
  App::SetScreen(1024, 768);
  EXPECT_EQ(Root->ActiveHeight(), 960);  // 1280 units across
  EXPECT_NEAR(Screen->Width(), 1280, 0.01f);
  EXPECT_NEAR(Screen->Height(), 960, 0.01f);
}

TEST_F(LayoutTest, AnchoredSidesFollowTheirTargetWithinTheSameCall) {
  const Ref<Widget> frame = Add<Widget>("Frame", 0, 0, 400, 200);
  const Ref<Widget> inner = Add<Widget>("Inner", 0, 0, 50, 50);
  inner->AnchorTo(Ref<Object>(frame->Owner()), 10, 20, -30, -40);
  // x from -200+10 to 200-30, y from -100+20 to 100-40.
  EXPECT_EQ(inner->Width(), 360);
  EXPECT_EQ(inner->Height(), 140);
  EXPECT_EQ(inner->Owner().LocalPosition(), Vec3(-10, -10, 0));

  frame->SetWidth(600);
  EXPECT_EQ(inner->Width(), 560);
  frame->Owner().SetLocalPosition({100, 0, 0});
  // The centre moves along with the frame, from -10 to 90. One unit is 2 / 720 of the world, so
  // multiplying by 360 gets back to units.
  EXPECT_NEAR(inner->WorldCentre().x * 360, 90, 0.01f);

  // One anchored side moves the widget, both stretch it; a free one keeps its distance.
  inner->ClearAnchors();
  EXPECT_EQ(inner->Width(), 560);
  inner->SetSize(50, 50);
  // The 1 picks the frame's right side and 5 is the distance from it. The widget's centre thus
  // lies at 100 for the frame, 300 for half its width, 5, and 25 for half its own width.
  inner->SetAnchor(AnchorSide::Left, Ref<Object>(frame->Owner()), 1, 5);
  EXPECT_EQ(inner->Width(), 50);
  EXPECT_EQ(inner->Owner().LocalPosition().x, 100 + 300 + 5 + 25);
}

TEST_F(LayoutTest, ASizeThatCodeSetsStays) {
  const Ref<Widget> frame = Add<Widget>("Frame", 0, 0, 400, 200);
  const Ref<Widget> inner = Add<Widget>("Inner", 0, 0, 50, 50);
  inner->AnchorTo(Ref<Object>(frame->Owner()));
  // Setting the height of an anchored widget shifts its anchor distances instead of being undone.
  // It is now 100 lower than the frame, and stays so when the frame grows to 300.
  inner->SetHeight(100);
  EXPECT_EQ(inner->Width(), 400);
  EXPECT_EQ(inner->Height(), 100);
  frame->SetHeight(300);
  EXPECT_EQ(inner->Height(), 200);

  // A text below the upper side grows down.
  const Ref<Label> text = Add<Label>("Text", 0, 0, 50, 50);
  const Ref<Object> target(frame->Owner());
  text->SetOverflow(LabelOverflow::GrowHeight);
  text->SetAnchor(AnchorSide::Left, target);
  text->SetAnchor(AnchorSide::Right, target);
  // The frame is 300 high by now, so its upper side is at 150 and the text begins 10 below, at
  // 140, however many lines follow.
  text->SetAnchor(AnchorSide::Top, target, -10);
  const auto top = [&] { return text->Owner().LocalPosition().y + text->LocalRect().Top(); };
  text->SetText("one\ntwo");
  EXPECT_EQ(top(), 140);
  text->SetText("one\ntwo\nthree");
  EXPECT_EQ(top(), 140);
  // A frame this narrow forces more line breaks, so the width taken from the anchors has to reach
  // the text's height too.
  frame->SetWidth(30);
  EXPECT_GT(text->Height(), 3 * static_cast<int>(Font::Default()->LineHeight(24)));
  EXPECT_EQ(top(), 140);
}

TEST_F(LayoutTest, AWidgetIsNotAnchoredToItselfAndCirclesComeToRest) {
  const Ref<Widget> a = Add<Widget>("A", 0, 0, 100, 100);
  const Ref<Widget> b = Add<Widget>("B", 0, 0, 100, 100);
  // Refused, with a single line in the log.
  a->AnchorTo(Ref<Object>(a->Owner()));
  EXPECT_FALSE(a->IsAnchored());
  EXPECT_EQ(TakeLog().size(), 1u);
  // Each wants to be 10 wider than the other, which no size can satisfy. The test passes only if
  // Run comes back.
  a->AnchorTo(Ref<Object>(b->Owner()), 0, 0, 10);
  b->AnchorTo(Ref<Object>(a->Owner()), 0, 0, 10);
  Run(2);
  EXPECT_GT(a->Width(), 100);
}

TEST_F(LayoutTest, AnInactiveWidgetIsPlacedWhenItIsShown) {
  const Ref<Widget> frame = Add<Widget>("Frame", 0, 0, 400, 200);
  const Ref<Widget> inner = Add<Widget>("Inner", 0, 0, 50, 50);
  inner->Owner().SetActive(false);
  inner->AnchorTo(Ref<Object>(frame->Owner()));
  EXPECT_EQ(inner->Width(), 400);
  // Whatever happens while the widget is hidden, it must have caught up by the time SetActive
  // returns.
  frame->SetWidth(500);
  inner->Owner().SetActive(true);
  EXPECT_EQ(inner->Width(), 500);
}

TEST_F(LayoutTest, PivotAndAspect) {
  const Ref<Widget> widget = Add<Widget>("Widget", 0, 0, 200, 100);
  const Vec3 corner = widget->WorldCorners()[0];
  // Moving the pivot moves the object's position by half the size, (-100, 50), and leaves the
  // corners where they were.
  widget->SetPivot(WidgetPivot::TopLeft);
  EXPECT_EQ(widget->Owner().LocalPosition(), Vec3(-100, 50, 0));
  EXPECT_NEAR(Distance(widget->WorldCorners()[0], corner), 0, 1e-5f);
  widget->SetWidth(300);  // the pivot stays where it is
  EXPECT_EQ(widget->Owner().LocalPosition(), Vec3(-100, 50, 0));

  // The height follows from the width: 300 / 2 = 150, and later 100 / 2 = 50.
  widget->SetAspect(AspectMode::ByWidth, 2);
  EXPECT_EQ(widget->Height(), 150);
  widget->SetWidth(100);
  EXPECT_EQ(widget->Height(), 50);
}

TEST_F(LayoutTest, BoundsLeaveOutHiddenWidgetsAndWorkBelowAnInactiveRoot) {
  const Ref<Object> root = UI::AddChild(Ref<Object>(Screen->Owner()));
  const auto add = [&](float x, int width) {
    const Ref<Widget> widget = UI::AddWidget<Widget>(root, "Box");
    widget->SetSize(width, 20);
    widget->Owner().SetLocalPosition({x, 0, 0});
    return widget;
  };
  // The boxes reach from -50 to 50 and from 150 to 250, together 300 wide around 100.
  add(0, 100);
  const Ref<Widget> far = add(200, 100);
  EXPECT_EQ(UI::RelativeBounds(root).Size(), Vec3(300, 20, 0));
  EXPECT_EQ(UI::RelativeBounds(root).Centre, Vec3(100, 0, 0));
  EXPECT_NEAR(UI::AbsoluteBounds(root).Size().x, 300 * 2.0f / 720, 1e-5f);

  root->SetActive(false);
  // At scale zero all world positions fall onto one point, so the size of 300 can't be worked out
  // from them; it has to come from local positions.
  root->SetLocalScale({});  // as a popup that is about to grow
  EXPECT_EQ(UI::RelativeBounds(root).Size(), Vec3(300, 20, 0));
  far->Owner().SetActive(false);
  EXPECT_EQ(UI::RelativeBounds(root).Size(), Vec3(100, 20, 0));
  // The second argument counts hidden widgets as well.
  EXPECT_EQ(UI::RelativeBounds(root, true).Size(), Vec3(300, 20, 0));
}

// The children's positions in the order in which the arranger places them, which need not be their
// order under the parent.
std::vector<Vec2> Places(const Arranger& arranger) {
  std::vector<Vec2> places;
  for (const Ref<Object>& child : arranger.Children()) {
    places.emplace_back(child->LocalPosition());
  }
  return places;
}

TEST_F(LayoutTest, GridsSkipHiddenChildrenAndSort) {
  const Ref<Grid> grid = Add<Widget>("Grid", 0, 0, 0, 0)->Owner().Add<Grid>();
  const Ref<Object> parent(grid->Owner());
  for (const char* name : {"c", "a", "x", "b", "d"}) {
    UI::AddWidget<Widget>(parent, name);
  }
  grid->SetCellSize({100, 50});
  grid->SetMaxPerLine(2);
  // The hidden child takes no cell, so four children fill two lines of two.
  parent->Child("x")->SetActive(false);
  grid->Reposition();
  EXPECT_EQ(Places(*grid), (std::vector<Vec2>{{0, 0}, {100, 0}, {0, -50}, {100, -50}}));

  grid->Sort = [](Object& a, Object& b) { return a.Name() < b.Name(); };
  // The places are spread around the middle: half the 100 and half the 50 between cells to each
  // side.
  grid->SetPivot(WidgetPivot::Center);
  grid->Reposition();
  EXPECT_EQ(grid->Children().front()->Name(), "a");
  EXPECT_EQ(Places(*grid), (std::vector<Vec2>{{-50, 25}, {50, 25}, {-50, -25}, {50, -25}}));

  parent->Child("x")->SetActive(true);
  grid->SetPivot(WidgetPivot::TopLeft);
  // Zero sets no limit, so all five stand in one line. Sorted by name, "x" comes last, at 4 * 100.
  grid->SetMaxPerLine(0);
  // Only the next frame moves the children. Until then "x" stays where it was created, since it
  // was hidden each time before.
  grid->RepositionLater();
  EXPECT_EQ(parent->Child("x")->LocalPosition(), Vec3());
  Run();
  EXPECT_EQ(parent->Child("x")->LocalPosition(), Vec3(400, 0, 0));
}

TEST_F(LayoutTest, TablesGiveEachRowAndColumnTheSizeOfItsLargestChild) {
  const Ref<TableLayout> table = Add<Widget>("Table", 0, 0, 0, 0)->Owner().Add<TableLayout>();
  table->Get<Widget>()->SetEnabled(false);
  const std::pair<int, int> sizes[] = {{100, 20}, {40, 60}, {60, 30}, {80, 10}};
  for (const auto& [width, height] : sizes) {
    UI::AddWidget<Widget>(Ref<Object>(table->Owner()), "Cell")->SetSize(width, height);
  }
  table->SetColumns(2);
  // Padding counts on both sides of a cell: the first column is 100 + 2 * 5 wide, the first row 60
  // + 2 * 1 high. The second child, 40 by 60, thus has its centre at 110 + 5 + 20 = 135 and -(1 +
  // 30) = -31.
  table->SetPadding({5, 1});
  table->Reposition();
  // Columns 110 and 90 wide, rows 62 and 32 high; each child lies in the top left corner of its cell.
  EXPECT_EQ(Places(*table), (std::vector<Vec2>{{55, -11}, {135, -31}, {35, -78}, {155, -68}}));
}

TEST_F(LayoutTest, AnAnchorComponentHoldsASideOfItsContainer) {
  const Ref<Widget> badge = Add<Widget>("Badge", 0, 0, 20, 20);
  const Ref<Anchor> anchor = badge->Owner().Add<Anchor>();
  // Needed for the last check, where the badge must follow a container that changes later.
  anchor->SetRunsOnce(false);
  anchor->SetSide(WidgetPivot::TopRight);
  EXPECT_NEAR(badge->Owner().LocalPosition().x, 640, 0.01f);
  EXPECT_NEAR(badge->Owner().LocalPosition().y, 360, 0.01f);
  const Ref<Widget> frame = Add<Widget>("Frame", 100, 0, 200, 100);
  anchor->SetContainer(Ref<Object>(frame->Owner()));
  frame->SetWidth(300);
  Run();
  // The frame's centre at 100 plus half of its new width.
  EXPECT_NEAR(badge->Owner().LocalPosition().x, 250, 0.01f);
}

}  // namespace

}  // namespace engine
