/*
 * Checks the list, sprite and scrolling helpers against small hand-made screens. The first fixture
 * writes a list of rows as a line of text, where a minus marks a hidden row, so that reuse,
 * cloning and hiding can be compared as strings. The second fixture puts rows of known height into
 * a clipped scroll view and reads how far the content has moved, after Run has given a glide the
 * time to arrive. Both kinds of test depend on the order of the children.
 */
#include "ui/framework/widgets/GUIHelper.h"

#include <sstream>

#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "tests/engine/ui/Screen.h"

namespace {

using engine::Object;
using engine::Ref;
using engine::UI;
using engine::Vec3;
using engine::Widget;
using engine::WidgetPivot;
using testing::ElementsAre;
using testing::IsEmpty;

// Shows the record with its number.
class Row : public engine::Component, public GUIHelper::IGUIListItem, public GUIHelper::IGUIListItemWithPlaceLabel {
 public:
  int RequestID() const override { return Record; }
  // Refill and Clean append while FillPlaceLabel overwrites, so a row that is refilled twice, or
  // both refilled and cleaned, shows it in its text.
  void Refill() override { Text += "refilled"; }
  void Clean() override { Text += "clean"; }
  void FillPlaceLabel(int place) override { Text = std::to_string(place); }

  int Record = 0;
  std::string Text;

  COMPONENT(Row, engine::Component)
  FIELDS()
};
REGISTER(Row)

class GUIHelperTest : public test::ScreenTest {
 protected:
  GUIHelperTest() : List(Object::CreateChild(Screen->Owner(), "List")) {}

  // "a b -c": three rows, the last one hidden.
  void AddRows(const std::string& names) {
    std::istringstream words(names);
    for (std::string name; words >> name;) {
      // Reading a word from the stream doesn't yield an empty one, so the first character is there
      // to be looked at.
      const bool shown = name[0] != '-';
      const Ref<Object> row = Object::CreateChild(List, name.substr(shown ? 0 : 1));
      row->Add<Row>();
      row->SetActive(shown);
    }
  }
  std::string Rows() const {
    std::vector<std::string> names;
    for (int i = 0; i < List->ChildCount(); ++i) {
      // Looks at the row's own flag, so a hidden parent would make no difference.
      names.push_back((List->Child(i)->ActiveSelf() ? "" : "-") + List->Child(i)->Name());
    }
    return engine::Join(names, " ");
  }

  Ref<Object> List;
};

TEST_F(GUIHelperTest, FillsAListWithTheViewsThatAreThereAndClones) {
  struct Case {
    const char* Before;
    int Count;
    bool Reuse;
    const char* After;  // views that the handler got bear its index
  };
  // With reuse, views are taken from the start and the rest is hidden; without it, shown views are
  // left alone and only hidden ones are taken. What is still lacking is cloned from the first
  // view, which may bear its new name already: hence "a0(Clone)4". Clones stand behind the old
  // views with the highest index first. An empty list has nothing to clone and stays empty.
  const Case cases[] = {
      {"", 3, true, ""},
      {"a -b", 0, true, "-a -b"},
      {"a b c d e", 2, true, "a0 b1 -c -d -e"},
      {"a -b", 5, true, "a0 b1 a0(Clone)4 a0(Clone)3 a0(Clone)2"},
      {"a b c", 2, false, "a b c a(Clone)1 a(Clone)0"},
      {"a -b c -d -e", 2, false, "a b0 c d1 -e"},
      {"a -b c", 2, false, "a b0 c a(Clone)1"},
  };
  for (const Case& c : cases) {
    // A new list for each case, so the views of the case before aren't counted.
    List = Object::CreateChild(Screen->Owner(), "List");
    AddRows(c.Before);
    GUIHelper::FillComplicatedGUIList<Row>(List, c.Count, c.Reuse, [](int index, const Ref<Row>& row) {
      // A view must be switched on before the handler gets it, also one that was hidden or has
      // just been cloned.
      EXPECT_TRUE(row->Owner().ActiveSelf());
      row->Owner().SetName(row->Name() + std::to_string(index));
    });
    EXPECT_EQ(Rows(), c.After) << c.Before << ", " << c.Count;
  }
}

TEST_F(GUIHelperTest, FillsAListWithAViewForEachKey) {
  AddRows("a b");
  const engine::OrderedMap<std::string, int> records{{"x", 1}, {"y", 2}, {"z", 3}};
  // Three keys for two rows: the third view is a clone, and the handler gets the key in place of
  // an index.
  GUIHelper::FillComplicatedGUIList<Row>(
      List, records, true, [](const std::string& key, const Ref<Row>& row) { row->Owner().SetName(key); });
  EXPECT_EQ(Rows(), "x y z");
  // A null handler is accepted. The first view is shown for the one record and keeps its name; the
  // other two are hidden.
  GUIHelper::FillComplicatedGUIList<Row>(List, std::map<int, int>{{5, 0}}, true, nullptr);
  EXPECT_EQ(Rows(), "x -y -z");
  GUIHelper::HideItems<Row>(List);
  EXPECT_EQ(Rows(), "-x -y -z");
}

class Controller : public GUIHelper::IScrollListController<Row, int> {
 public:
  bool CompareItems(const Ref<Row>& view, const int& record) override { return view->Record == record; }
  // Only notes the record and makes no view, so the list keeps its two rows throughout.
  void AddSingleViewItem(const int& record) override { Added.push_back(record); }
  std::vector<int> Added;
};

TEST_F(GUIHelperTest, BringsViewsInLineWithTheRecords) {
  for (const bool byId : {false, true}) {
    List = Object::CreateChild(Screen->Owner(), "List");
    AddRows("two three");
    // Taken while both rows are shown, in the order of the children: "two" and then "three".
    const std::vector<Ref<Row>> views = List->GetAllInDescendants<Row>();
    views[0]->Record = 2;
    views[1]->Record = 3;
    Controller controller;
    if (byId) {
      // The keys are out of order on purpose: the records must come in the order of insertion, as
      // a sorted map would add 1 before 4.
      GUIHelper::UpdateGUIList(engine::OrderedMap<int, int>{{4, 4}, {2, 2}, {1, 1}}, views, controller);
    } else {
      GUIHelper::UpdateGUIList(std::vector<int>{4, 2, 1}, views, controller);
    }
    // Record 2 has a view, which is refilled. No record matches the view of 3, so it is cleaned
    // and hidden. Records 4 and 1 have no view and go to the controller.
    EXPECT_EQ(Rows(), "two -three");
    EXPECT_EQ(views[0]->Text, "refilled");
    EXPECT_EQ(views[1]->Text, "clean");
    EXPECT_THAT(controller.Added, ElementsAre(4, 1));

    // A copy, because GetInactiveItems drops the active views from the very vector it is given.
    std::vector<Ref<Row>> hidden = views;
    GUIHelper::GetInactiveItems(hidden);
    EXPECT_THAT(hidden, ElementsAre(views[1]));
  }
}

TEST_F(GUIHelperTest, NumbersThePlacesAlsoOfOtherChildren) {
  const Ref<engine::TableLayout> table = List->Add<engine::TableLayout>();
  AddRows("a -hidden b");
  Object::CreateChild(List, "Line")->MoveToFirst();
  // Capitals sort below small letters, so "Line" comes last in this descending order. The hidden
  // row would come first if it counted, and "b" would then be 2.
  table->Sort = [](Object& a, Object& b) { return a.Name() > b.Name(); };  // b a Line
  GUIHelper::UpdatePlacesLabels<Row>(table);
  EXPECT_EQ(List->Child("b")->Get<Row>()->Text, "1");
  EXPECT_EQ(List->Child("a")->Get<Row>()->Text, "2");
  EXPECT_EQ(List->Child("hidden")->Get<Row>()->Text, "");
}

TEST_F(GUIHelperTest, FitsASpriteByItsLongerSide) {
  const auto sprite = Add<engine::SpriteWidget>("Sprite", 0, 0, 10, 10);
  GUIHelper::SetAndFitSprite(sprite, "Rifle", {99.9f, 30});  // 128 x 64
  // The width is the longer side, so it takes the 99.9 of the box, cut to 99. The height follows
  // the proportions: 99 * 64 / 128 = 49.5, cut to 49. It may exceed the 30 of the box.
  EXPECT_EQ(sprite->LocalSize(), engine::Vec2(99, 49));
  GUIHelper::SetAndFitSprite(sprite, "Circle", {100, 40.5f});  // a square counts as high
  // Both sides come from the height of the box, 40.5 cut to 40, and not from its width of 100.
  EXPECT_EQ(sprite->LocalSize(), engine::Vec2(40, 40));
}

// ---- scrolling: a region of 200 x 100 around the middle of the screen, over rows of 30 whose origins are their tops

class GUIHelperScrollTest : public test::ScreenTest {
 protected:
  GUIHelperScrollTest() : Frame(UI::AddWidget<engine::Panel>(Screen->Owner(), "List")) {
    Frame->SetClips(true);
    Frame->SetClipRegion({}, {200, 100});
    View = Frame->Owner().Add<engine::ScrollView>();
    View->SetContentPivot(WidgetPivot::Top);
  }
  // Starts at the top each time, so a second call lays its rows over the earlier ones.
  void AddRows(int count) {
    for (int i = 0; i < count; ++i) {
      const Ref<Widget> row = UI::AddWidget<Widget>(Frame->Owner(), "Row");
      row->SetPivot(WidgetPivot::Top);
      row->SetSize(180, 30);
      row->Owner().SetLocalPosition({0, -30.0f * static_cast<float>(i), 0});
    }
    // The view has to be reset after the rows are there, since its place depends on the bounds of
    // the content.
    View->ResetPosition();
  }
  Ref<Object> Row(int index) const { return Frame->Owner().Child(index); }
  // How far the list was scrolled up; 50 shows its beginning.
  float Height() const { return Frame->Owner().LocalPosition().y; }

  Ref<engine::Panel> Frame;
  Ref<engine::ScrollView> View;
};

TEST_F(GUIHelperScrollTest, AnItemGlidesToTheLowerEdge) {
  AddRows(10);  // down to -300
  EXPECT_EQ(Height(), 50);
  // Leftover momentum would work against the glide, so it must be gone as soon as the glide
  // begins.
  View->SetMomentum({0, 9, 0});
  GUIHelper::ScrollItemToBottom(View, Frame, Row(4), 15, true);
  EXPECT_EQ(View->Momentum(), Vec3());
  EXPECT_EQ(Height(), 50);  // not at once
  Run(100);
  // The lower edge of the region is 50 below the middle, so a row that ends at -150 needs the
  // content at 150 - 50 = 100.
  EXPECT_NEAR(Height(), 100, 0.01f);  // the row ends at -150
  EXPECT_NEAR(Frame->LocalRect().y, -150, 0.01f);

  GUIHelper::ScrollItemToBottom(View, Frame, Row(9), 15, true);
  Run(100);
  EXPECT_NEAR(Height(), 250, 0.01f);

  // The first row can't lie there: the content goes back to its bounds.
  GUIHelper::ScrollItemToBottom(View, Frame, Row(0), 15, true);
  Run(200);
  EXPECT_NEAR(Height(), 50, 0.01f);

  GUIHelper::ScrollItemToBottom(View, Frame, Row(9), 15, false);
  Run(100);
  EXPECT_NEAR(Height(), 50, 0.01f);  // reset on arrival
}

TEST_F(GUIHelperScrollTest, GlidesOnlyToWhatIsNotSeen) {
  AddRows(10);
  // Brings the row's origin, at -120, to the middle of the region. When only horizontal movement
  // is allowed, y keeps its present value of 50.
  EXPECT_NEAR(GUIHelper::GetSpringPosition(Row(4), View, Frame).y, 120, 0.01f);
  View->SetMovement(engine::ScrollMovement::Horizontal);
  EXPECT_NEAR(GUIHelper::GetSpringPosition(Row(4), View, Frame).y, 50, 0.01f);
  View->SetMovement(engine::ScrollMovement::Vertical);

  GUIHelper::SpringToVertical(Row(3), View, Frame, 20);  // its first ten units are seen
  Run(100);
  EXPECT_EQ(Height(), 50);
  GUIHelper::SpringTo(Row(8), View, Frame, 20);  // the width fits
  Run(100);
  EXPECT_EQ(Height(), 50);
  // The row begins at -240, below the -100 where the view ends, so its origin is brought to the
  // middle. The view then shows -190 to -290.
  GUIHelper::SpringToVertical(Row(8), View, Frame, 20);
  Run(100);
  EXPECT_NEAR(Height(), 240, 0.01f);
  // What was seen at first isn't any more.
  EXPECT_FALSE(GUIHelper::IsItemVisibleInPanel(Row(0), Frame));
  EXPECT_TRUE(GUIHelper::IsItemVisibleInPanel(Row(8), Frame));
  GUIHelper::SpringToVertical(Row(0), View, Frame, 20);
  Run(100);
  // The origin of the first row is brought to the middle as well, though this leaves the upper
  // half of the region empty: here the content isn't put back to its beginning at 50.
  EXPECT_NEAR(Height(), 0, 0.01f);
}

TEST_F(GUIHelperScrollTest, ContentFitsWithItsSoftEdges) {
  AddRows(2);  // 180 x 60
  EXPECT_TRUE(GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(View, Frame));
  Frame->SetClipSoftness({10, 20});
  EXPECT_TRUE(GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(View, Frame));
  // Softness counts on both sides once soft clipping is on: 180 + 2 * 10 = 200 and 60 + 2 * 20 =
  // 100. An exact match isn't a fit; with 9 and 19 the sums are 198 and 98, which is.
  Frame->SetSoftClip(true);  // 200 x 100 are needed
  EXPECT_FALSE(GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(View, Frame));
  EXPECT_FALSE(GUIHelper::DoesScrollViewFitHorizontallyInPanelClipping(View, Frame));
  Frame->SetClipSoftness({9, 19});
  EXPECT_TRUE(GUIHelper::DoesScrollViewFitVerticallyInPanelClipping(View, Frame));
  EXPECT_TRUE(GUIHelper::DoesScrollViewFitHorizontallyInPanelClipping(View, Frame));
}

TEST_F(GUIHelperScrollTest, ShortContentIsResetToTheMiddle) {
  AddRows(2);
  GUIHelper::CustomResetScrollViewPosition(View, Frame);
  // The 60 units of content reach from 0 to -60, so their middle at -30 is raised by 30.
  EXPECT_NEAR(Height(), 30, 0.01f);
  AddRows(8);  // over the first two, down to -240
  GUIHelper::CustomResetScrollViewPosition(View, Frame);
  // Content of 240 doesn't fit into 100, so it begins at the upper edge.
  EXPECT_NEAR(Height(), 50, 0.01f);
  View->SetMovement(engine::ScrollMovement::Horizontal);
  GUIHelper::CustomResetScrollViewPosition(View, Frame);
  EXPECT_EQ(View->ContentPivot(), WidgetPivot::Center);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  View->SetMovement(engine::ScrollMovement::Unrestricted);
  GUIHelper::CustomResetScrollViewPosition(View, Frame);
  EXPECT_THAT(TakeErrors(), ElementsAre("[GUIHelper.CustomResetScrollViewPosition] Unsupported scroll view movement "
                                        "type: Unrestricted"));
}

}  // namespace
