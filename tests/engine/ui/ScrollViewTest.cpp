/*
 * Checks how a list follows fingers, the wheel, springs and scroll bars, and where it comes to
 * rest. The fixture puts a clipping panel and the scroll view on one object; the tests fill it,
 * send touches, let frames pass with Run and read the place back through Top. A scroll moves the
 * object one way and the clip region the other, so the region stays put on the screen. Where a
 * test calls ResetPosition, the content is there first, since that call places the list by it.
 */
#include "engine/ui/ScrollView.h"

#include "engine/input/Input.h"
#include "engine/ui/Look.h"
#include "engine/ui/Touch.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

// A region of 200 x 100 units in the middle of the screen.
class ScrollViewTest : public test::ScreenTest {
 protected:
  ScrollViewTest() {
    const Ref<Panel> panel = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "List");
    panel->SetClips(true);
    panel->SetClipRegion({}, {200, 100});
    List = panel->Owner().Add<ScrollView>();
    Frame = panel;
  }
  // Row i is centred at -30 * i, so the rows touch without gaps and reach from 15 down to 15 - 30
  // * count.
  void AddRows(int count) {
    for (int i = 0; i < count; ++i) {
      const Ref<Widget> row = UI::AddWidget<Widget>(Ref<Object>(List->Owner()), "Row");
      row->SetSize(180, 30);
      row->Owner().SetLocalPosition({0, -30.0f * static_cast<float>(i), 0});
      row->Owner().Add<TouchArea>();
      row->Owner().Add<DragScrollItem>();
    }
  }
  // The upper edge of the region in the list's own units. It falls as the content goes up: from
  // 15, a scroll by 40 gives -25.
  float Top() const { return Frame->LocalRect().Top(); }
  Ref<ScrollView> List;
  Ref<Panel> Frame;
};

// With the top at 15 a region of 100 has its centre at -35, so the object must move to 35 to hold
// it in the middle of the screen.
TEST_F(ScrollViewTest, ResetPutsTheContentAtItsPivotAndKeepsTheRegionInPlace) {
  AddRows(10);  // 15 to -285
  EXPECT_EQ(List->ContentBounds().Size(), Vec3(180, 300, 0));
  List->SetMomentum({0, 5, 0});
  List->ResetPosition();
  EXPECT_EQ(Top(), 15);
  EXPECT_EQ(List->Owner().LocalPosition(), Vec3(0, 35, 0));
  EXPECT_NEAR(Frame->WorldCentre().y, 0, 1e-5f);
  EXPECT_EQ(List->Momentum(), Vec3());
  List->SetContentPivot(WidgetPivot::Bottom);
  List->ResetPosition();
  EXPECT_EQ(Frame->LocalRect().y, -285);

  // A soft edge of 10 needs that much more room above the first row.
  Frame->SetSoftClip(true);
  Frame->SetClipSoftness({4, 10});
  List->SetContentPivot(WidgetPivot::Top);
  List->ResetPosition();
  EXPECT_EQ(Top(), 25);
}

TEST_F(ScrollViewTest, ShortContentStaysAtItsPivot) {
  AddRows(2);  // 60 high
  List->ResetPosition();
  EXPECT_EQ(Top(), 15);
  EXPECT_FALSE(List->RestrictWithinBounds(true));
  List->ScrollBy({0, 50, 0});
  EXPECT_EQ(Top(), 15);
}

// The first tap meets a gliding list and is used up by stopping it; the second finds it at rest
// and buys.
TEST_F(ScrollViewTest, ATapThatStopsAFlungListMeansNoMore) {
  AddRows(40);
  List->ResetPosition();
  int bought = 0;
  for (const Ref<DragScrollItem>& row : List->GetAllInDescendants<DragScrollItem>()) {
    const Ref<Widget> price = UI::AddWidget<Widget>(Ref<Object>(row->Owner()), "Price");
    price->SetSize(60, 30);
    price->Owner().Add<TouchArea>();
    Listener(price->Owner()).OnClick.Add(&*List, "buy", [&] { ++bought; });
  }
  const auto tap = [] {
    Touches::Down(0, Pixel(0, 0));
    Run();
    Touches::Up(0, Pixel(0, 0));
  };
  List->SetMomentum({0, 20, 0});
  Run(3);
  const float place = Top();
  tap();
  Run(3);
  // The glide must have covered more than 40 units, or the tap would have had nothing to stop.
  EXPECT_LT(place, 15 - 40);
  EXPECT_EQ(Top(), place);
  EXPECT_EQ(bought, 0);
  tap();
  EXPECT_EQ(bought, 1);
}

// A popup that he has answered uncovers it, and he goes on at once.
TEST_F(ScrollViewTest, WhereNoSecondTapCountsAFingerStillScrolls) {
  // After IgnoreSecondTap the round with 0 is a tap that must not count, while the round with 40
  // is a drag that must still take Top from 15 to -25.
  AddRows(10);
  List->ResetPosition();
  int clicks = 0;
  Touches::OnAnyClick().Add(&*List, "count", [&](const Ref<Object>&) { ++clicks; });
  Touches::Down(0, Pixel(0, 0));
  Touches::Up(0, Pixel(0, 0));
  Touches::IgnoreSecondTap();
  for (const float way : {0.0f, 40.0f}) {
    Touches::Down(0, Pixel(0, 0));
    Touches::Move(0, Pixel(0, way));
    EXPECT_NEAR(Top(), 15 - way, 0.01f);
    Touches::Up(0, Pixel(0, way));
  }
  EXPECT_EQ(clicks, 1);
}

// Switching the object off has to drop the momentum, or the list would glide on when it is shown
// again.
TEST_F(ScrollViewTest, AListThatWasClosedWhileItGlidedRestsWhenItIsOpenedAgain) {
  AddRows(40);
  List->ResetPosition();
  List->SetMomentum({0, 20, 0});
  Run(3);
  const float place = Top();
  List->Owner().SetActive(false);
  Run();
  List->Owner().SetActive(true);
  EXPECT_FALSE(List->IsFlung()) << "a tap would only stop it";
  Run(3);
  EXPECT_EQ(Top(), place);
}

TEST_F(ScrollViewTest, DraggingARowScrollsAndASpringBringsItBack) {
  AddRows(10);
  List->ResetPosition();
  int starts = 0;
  List->OnDragStart.Add(&*List, "count", [&] { ++starts; });
  Touches::Down(0, Pixel(0, 0));
  Touches::Move(0, Pixel(50, 40));
  EXPECT_NEAR(Top(), 15 - 40, 0.01f);
  EXPECT_NEAR(List->Owner().LocalPosition().x, 0, 1e-5f);  // up and down only
  EXPECT_EQ(starts, 1);
  Run();
  Touches::Move(0, Pixel(50, -60));
  Touches::Move(0, Pixel(50, -80));  // beyond the first row: half the way
  // A list that followed the finger all the way would have its top at 15 + 80 = 95 now.
  const float pulled = Top();
  EXPECT_GT(pulled, 15 + 50);
  EXPECT_LT(pulled, 15 + 80);
  Touches::Up(0, Pixel(50, -80));
  Run(60);
  EXPECT_NEAR(Top(), 15, 0.01f);
  EXPECT_NEAR(Frame->WorldCentre().y, 0, 1e-5f);
}

// The tap comes while the list is still on its way back. On a cut-off row it would otherwise
// scroll to that row, which must not win over the return to 15.
TEST_F(ScrollViewTest, ATapDoesNotKeepAPulledListFromComingBack) {
  AddRows(10);
  List->ResetPosition();
  for (const float y : {0.0f, -40.0f}) {  // on a row that is seen whole, and on one that is cut off
    Touches::Down(0, Pixel(0, 40));
    Touches::Move(0, Pixel(0, 0));
    Touches::Move(0, Pixel(0, -40));
    Touches::Up(0, Pixel(0, -40));
    Run(3);
    EXPECT_GT(Top(), 15 + 10);
    Touches::Down(0, Pixel(0, y));
    Run();
    Touches::Up(0, Pixel(0, y));
    Run(60);
    EXPECT_NEAR(Top(), 15, 0.6f) << y;
  }
}

TEST_F(ScrollViewTest, ATapLeavesAListThatRestsWhereItIs) {
  AddRows(10);
  List->ResetPosition();
  // The first row now reaches up to 8 instead of 15, so a list that was fitted to its content
  // again would move by 7.
  List->Owner().Child(0)->Get<Widget>()->SetSize(180, 16);  // its place was measured with the old size
  Touches::Down(0, Pixel(0, 0));
  Run();
  Touches::Up(0, Pixel(0, 0));
  Run(60);
  EXPECT_EQ(Top(), 15);
}

// The region shows 15 to -85 and the fourth row lies from -75 to -105. After the scroll by 20 the
// middle of the screen is at -55, within the third row, so the second tap moves nothing.
TEST_F(ScrollViewTest, ATapOnARowThatIsCutOffBringsAllOfItIntoView) {
  AddRows(10);
  List->ResetPosition();
  Touches::Down(0, Pixel(0, -45));  // the fourth row, of which the lowest 20 units are hidden
  Touches::Up(0, Pixel(0, -45));
  Run(60);
  EXPECT_NEAR(Top(), 15 - 20, 0.6f);
  Touches::Down(0, Pixel(0, 0));  // one that is seen whole
  Touches::Up(0, Pixel(0, 0));
  Run(60);
  EXPECT_NEAR(Top(), 15 - 20, 0.6f);
}

// Three rows of 90 units remain and fit the region of 100, so the list belongs at 15. A scroll
// still under way to the lost row would end elsewhere.
TEST_F(ScrollViewTest, ATapOnARowThatThenGoesAwayLeavesTheListInItsPlace) {
  AddRows(5);
  List->ResetPosition();
  Touches::Down(0, Pixel(0, -45));
  Touches::Up(0, Pixel(0, -45));
  for (int i = 0; i < 2; ++i) {
    DestroyNow(*List->Owner().Children().back());
  }
  List->RestrictWithinBounds(true);
  Run(60);
  EXPECT_NEAR(Top(), 15, 0.01f);
}

TEST_F(ScrollViewTest, WhenTheScreenGrowsNoGapOpensBehindTheLastRow) {
  AddRows(10);
  Run();
  List->ScrollBy({0, 500, 0});
  // The centre stays, so the lower edge goes down by 30, and the list has to make up for that by
  // itself.
  Frame->SetClipRegion(Frame->ClipCentre(), {200, 160});
  App::SetScreen(1024, 768);
  Run(3);
  EXPECT_FALSE(List->RestrictWithinBounds(true)) << "It is in its place already";
}

TEST_F(ScrollViewTest, MomentumCarriesOnAndFades) {
  AddRows(100);
  List->ResetPosition();
  int moves = 0;
  List->OnMomentumMove.Add(&*List, "count", [&] { ++moves; });
  Touches::Down(0, Pixel(0, 0));
  // The frames between the moves give the 75 units a duration, and so the list a speed to go on
  // with.
  for (int i = 1; i <= 5; ++i) {
    Touches::Move(0, Pixel(0, 15.0f * static_cast<float>(i)));
    Run();
  }
  Touches::Up(0, Pixel(0, 75));
  const float released = Top();
  Run(10);
  EXPECT_LT(Top(), released - 50);
  EXPECT_EQ(moves, 10);
  Run(400);
  EXPECT_EQ(List->Momentum(), Vec3());
  EXPECT_GT(Top(), released - 500) << "it slows down long before the end of the list";
  EXPECT_FALSE(List->RestrictWithinBounds(true));
}

// The wheel needs something touchable under the mouse. Over plain rows it does nothing; over the
// surface one notch moves the list by 80 and counts as the start of a drag.
TEST_F(ScrollViewTest, TheWheelMovesWhatADragWould) {
  for (int i = 0; i < 10; ++i) {  // nothing in the rows takes touches
    const Ref<Widget> row = UI::AddWidget<Widget>(Ref<Object>(List->Owner()), "Plain");
    row->SetSize(180, 30);
    row->Owner().SetLocalPosition({0, -30.0f * static_cast<float>(i), 0});
  }
  List->ResetPosition();
  const float top = Top();
  int starts = 0;
  List->OnDragStart.Add(&*List, "count", [&] { ++starts; });
  const auto turn = [] {
    InputQueue::MouseMoved(Pixel(0, 0), {});
    InputQueue::Wheel(-1);
    Run(2);
  };
  turn();
  EXPECT_EQ(Top(), top);
  const Ref<Widget> surface = Add<Widget>("Surface", 0, 0, 200, 100);
  surface->Owner().Add<TouchArea>();
  // The surface is a child of the screen and not of the list, so it has to be told which view it
  // scrolls.
  surface->Owner().Add<DragScrollItem>()->SetView(List);
  turn();
  EXPECT_EQ(Top(), top - 80);
  EXPECT_EQ(starts, 1);

  Touches::Down(0, Pixel(0, 0));
  Touches::Up(0, Pixel(0, 0));
  Touches::IgnoreSecondTap();
  turn();
  EXPECT_EQ(starts, 2) << "it isn't a tap";
}

TEST_F(ScrollViewTest, ASpringTellsOnceWhenItArrives) {
  const Ref<PanelSpring> spring = PanelSpring::Begin(Ref<Object>(List->Owner()), {0, 100, 0}, 10);
  int arrived = 0;
  // The handler empties the very event that is calling it, which the event has to bear.
  spring->OnFinished.Add(&*spring, "count", [&] {
    ++arrived;
    spring->OnFinished.Clear();
  });
  Run(100);
  EXPECT_EQ(arrived, 1);
  EXPECT_EQ(List->Owner().LocalPosition(), Vec3(0, 100, 0));
  EXPECT_EQ(Frame->ClipCentre(), Vec2(0, -100));
  PanelSpring::Begin(Ref<Object>(List->Owner()), {}, 10);
  List->StopSpring();
  Run(5);
  EXPECT_EQ(List->Owner().LocalPosition(), Vec3(0, 100, 0));
}

// The region shows 100 of the 400 units, hence 0.25. The other 300 are the way to go, so 150 of
// them make 0.5.
TEST_F(ScrollViewTest, ScrollBarsShowAndMoveTheList) {
  const Ref<ScrollView> list = Look::List(Ref<Object>(Screen->Owner()), "Bars", {-100, -56, 200, 112});
  const Ref<Object> content = list->Owner().Child("Content");
  const Ref<Widget> tall = UI::AddWidget<Widget>(content, "Tall");
  tall->SetPivot(WidgetPivot::TopLeft);
  tall->SetSize(100, 400);
  tall->Owner().SetLocalPosition({});
  list->ResetPosition();
  const Ref<ScrollBar> bar = list->Owner().Parent()->Child("Bar")->Get<ScrollBar>();
  EXPECT_NEAR(bar->VisiblePart(), 0.25f, 0.001f);
  EXPECT_EQ(bar->Value(), 0);
  list->ScrollBy({0, 150, 0});
  EXPECT_NEAR(bar->Value(), 0.5f, 0.001f);
  bar->SetValue(1);
  EXPECT_NEAR(list->Panel()->LocalRect().y, list->ContentBounds().Lowest().y, 0.01f);
}

}  // namespace

}  // namespace engine
