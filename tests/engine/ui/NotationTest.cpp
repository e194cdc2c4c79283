/*
 * Writes small templates, pictures and albums as assets, loads them and checks what the notation
 * turns into: wired fields and click handlers, error messages, rectangles on the screen and
 * pixels. The layout tests go through Show, which wraps the given keys into a screen, clones it
 * and runs frames so that sizes settle; RectOf then reads the result in units from the middle.
 * NotedView and its subclass exist to receive the wiring, and Pick records the calls that clicks
 * make.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"

namespace engine {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

NAMED_ENUM(NotedMetal, Iron, Gold)

class NotedView : public Component {
 public:
  // Lets the tests fill single members of a list entry through paths such as Lines[0].label.
  struct Line {
    int count = 0;
    Ref<Label> label;
    FIELDS(count, label)
  };
  void Pick(NotedMetal metal) { Picked.push_back(metal); }

  Ref<Label> Title;
  Ref<Button> Ok;
  std::vector<Ref<Widget>> Icons;
  std::vector<Line> Lines;
  OrderedMap<NotedMetal, Ref<Object>> Views;
  std::vector<NotedMetal> Picked;

  COMPONENT(NotedView, Component)
  FIELDS(Title, Ok, Icons, Lines, Views)
  METHODS(Pick)
};
REGISTER(NotedView)

class NotedOuterView : public NotedView {
  COMPONENT(NotedOuterView, NotedView)
  FIELDS()
};
REGISTER(NotedOuterView)

namespace {

class NotationTest : public test::EngineTest {
 protected:
  // The keys go inside the braces of the "Screen" object, so they must be valid JSON members
  // without outer braces. The display is set first, because the layout depends on it.
  Ref<Object> Show(const std::string& keys) {
    App::SetScreen(1280, 720);
    WriteAsset("Ui/Test.template", R"({"UIRoot": {}, "children": [{"name": "Screen", "Panel": {}, )" + keys + "}]}");
    _root = Clone(Assets::Load<Object>("Ui/Test"));
    Run(2);
    return Find("Screen");
  }
  Ref<Object> Find(std::string_view path) const { return test::Below(*_root, path); }
  // Left, bottom, width and height, from the middle of the screen.
  std::vector<int> RectOf(std::string_view path) const {
    // Corner 0 is the lower left one. It is brought from the world into the root's space and
    // rounded, which removes float noise; the object must have a widget.
    const Ref<Widget> widget = Find(path)->Get<Widget>();
    const Vec3 corner = _root->PointToLocal(widget->WorldCorners()[0]);
    return {static_cast<int>(std::lround(corner.x)), static_cast<int>(std::lround(corner.y)), widget->Width(),
            widget->Height()};
  }

 private:
  Ref<Object> _root;
};

TEST_F(NotationTest, FieldsAndHandlersAreWiredWhereTheirWidgetsStand) {
  // The argument "word" stands for the text of Caption, so whoever uses the part can set it
  // without knowing what is inside.
  WriteAsset("Ui/Parts/Key.template", R"({"class": "NotedView", "size": 40, "children": [
      {"name": "Caption", "text": "?", "field": "Title"}], "args": {"word": "Caption:text"}})");
  // One "field" can name several targets, separated by blanks. A plain name goes to the nearest
  // component above that fits; a class name or @ and an object name before the colon reach past it
  // to the outer view.
  const Ref<NotedView> outer = Show(R"json("class": "NotedOuterView", "fields": {"Lines": [{"count": 7}]}, "children": [
      {"part": "Key", "word": "Go", "field": "Ok Title Views[Gold]", "click": ["Pick(Gold)", "Pick(0)"]},
      {"name": "Inner", "class": "NotedView", "children": [
        {"name": "A", "text": "a", "field": "Icons NotedOuterView:Lines[0].label"},
        {"name": "B", "text": "b", "field": "Icons @Screen:Lines[2].label"}]}])json")
                                   ->Get<NotedView>();
  EXPECT_THAT(TakeLog(), IsEmpty());
  EXPECT_EQ(outer->Title->Text(), "Go") << "the file's own component comes before the part's, which has that field too";
  EXPECT_EQ(outer->Views.at(NotedMetal::Gold), Find("Key"));
  // Only entries 0 and 2 are named, so the list grows to three, and entry 0 keeps the count it got
  // from "fields".
  ASSERT_EQ(outer->Lines.size(), 3u);
  EXPECT_EQ(outer->Lines[0].count, 7);
  EXPECT_EQ(outer->Lines[0].label->Text() + outer->Lines[2].label->Text(), "ab");
  // The icons went to the inner view, which is nearer.
  EXPECT_THAT(outer->Icons, IsEmpty());
  EXPECT_THAT(Find("Inner")->Get<NotedView>()->Icons, ElementsAre(Find("A")->Get<Widget>(), Find("B")->Get<Widget>()));
  outer->Ok->OnClicked();
  // Both handlers ran, in the order written; the 0 was read as the first value of the enum.
  EXPECT_THAT(outer->Picked, ElementsAre(NotedMetal::Gold, NotedMetal::Iron));
}

TEST_F(NotationTest, WhatMatchesNothingIsAnError) {
  // Made to go wrong: there are two objects named X, and the two arguments refer to each other in
  // a circle.
  WriteAsset("Pair.template", R"({"children": [{"name": "A", "children": [{"name": "X"}]},
      {"name": "B", "children": [{"name": "X"}]}], "args": {"ping": ":pong", "pong": ":ping"}})");
  const std::pair<const char*, const char*> cases[] = {{R"("@C": {})", "no C below"},
                                                       {R"("@X": {})", "both"},
                                                       {R"("name": "A/X")", "no slash"},
                                                       {R"("field": "_none")", "has _none"},
                                                       {R"("click": "Jump")", "has Jump"},
                                                       {R"("colour": "Mauve")", "wrong type"},
                                                       {R"("style": "Gothic")", "no style"},
                                                       {R"("children": [{"part": "Nil"}])", "no part"},
                                                       {R"("ping": 1)", "circle"},
                                                       {R"("size": "fit")", "only texts"},
                                                       {R"("class": "NotedView", "field": "Ok")", "needs a Button"}};
  // Each case adds its keys to a copy of the pair and must log exactly one error containing the
  // given words.
  for (const auto& [keys, error] : cases) {
    TemplateReader::ReadTemplate(std::string(R"({"template": "Pair", )") + keys + "}", "T");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(error))) << keys;
  }
  // The longer path says which X is meant. It changes the one that is there, so the number of
  // children stays at two.
  const auto root = TemplateReader::ReadTemplate(R"({"template": "Pair", "@B/X": {"tag": "Hit"}})", "T");
  EXPECT_EQ(root->Child("B/X")->Tag(), "Hit");
  EXPECT_EQ(root->ChildCount(), 2);
}

TEST_F(NotationTest, RowsAndDocksFollowTheScreenAndWhatIsHidden) {
  Show(R"("children": [
      {"name": "Corner", "dock": "BottomRight", "size": [100, 50], "margin": 10},
      {"name": "Bar", "dock": "Top", "size": ["fill", 60], "row": 10, "padding": 5, "children": [
        {"name": "A", "size": [100, "fill"]}, {"name": "B", "size": ["fill", 20]}, {"name": "C", "size": 30}]},
      {"name": "Note", "column": 4, "size": [200, "fit"], "children": [
        {"part": "Text", "text": "Words enough for more than one line"}, {"name": "Below", "size": 10}]}])");
  // The right edge is at 640, so the left side lies at 640 - 10 - 100 = 530, and the bottom at
  // -360 + 10.
  EXPECT_THAT(RectOf("Corner"), ElementsAre(530, -350, 100, 50));
  EXPECT_THAT(RectOf("A"), ElementsAre(-635, 305, 100, 50));
  // What is left of the bar goes to B: 1280 less 2 * 5 padding, 100 and 30 for its neighbours and
  // two gaps of 10 make 1120. It starts at -635 + 100 + 10, centred in the height.
  EXPECT_THAT(RectOf("B"), ElementsAre(-525, 320, 1120, 20));
  EXPECT_GT(RectOf("Text")[3], 40);
  // The fitted height is the text, a gap of 4 and the 10 of Below.
  EXPECT_EQ(RectOf("Note")[3], RectOf("Text")[3] + 14);
  App::SetScreen(1560, 720);
  Find("A")->SetActive(false);
  Run(2);
  EXPECT_THAT(RectOf("Corner"), ElementsAre(670, -350, 100, 50));
  // With A hidden its width and its gap both go to B: 1560 - 10 - 30 - 10 = 1510.
  EXPECT_THAT(RectOf("B"), ElementsAre(-775, 320, 1510, 20));
  EXPECT_THAT(RectOf("C"), ElementsAre(745, 315, 30, 30));
}

TEST_F(NotationTest, CellsBeginInTheCornerOfTheirListAndFillTheirPlace) {
  WriteAsset("Cells/One.template", R"({"part": "Cell"})");
  WriteAsset("Cells/Two.template", R"({"part": "Cell"})");
  Show(R"("children": [{"part": "List", "size": [400, 300], "cellHeight": 50, "children": [{"folder": "Cells"}]}])");
  // The list spans -200 to 200 and has its top at 150. A cell is 50 high with 4 left free on each
  // side: the left is -196, the bottom 150 - 50 + 4 = 104, the size 392 by 42.
  EXPECT_THAT(RectOf("One"), ElementsAre(-196, 104, 392, 42));
  EXPECT_THAT(RectOf("Two"), ElementsAre(-196, 54, 392, 42));
  const Ref<Grid> grid = Find("Content")->Get<Grid>();
  // A cell added by code takes the third place, another 50 further down.
  Clone(Assets::Load<Object>("Cells/One"), Find("Content"));
  grid->Reposition();
  EXPECT_THAT(RectOf("One(Clone)"), ElementsAre(-196, 4, 392, 42));
}

TEST_F(NotationTest, CellsOfARowStandBelowEachOtherOnceThatHasRoom) {
  Show(R"("children": [{"part": "List", "size": "fill", "cellWidth": 300, "cellHeight": 400, "columns": 0,
      "@Content": {"Grid": {"Direction": "Vertical", "Wraps": true}}, "children": [
        {"name": "A", "size": "fill"}, {"name": "B", "size": "fill"}, {"name": "C", "size": "fill"},
        {"name": "D", "size": "fill"}, {"name": "E", "size": "fill"}]}])");
  // Two cells of 400 don't fit into a height of 720, so there is one row, stretched to the full
  // height, and B follows A 300 to the right.
  EXPECT_THAT(RectOf("B"), ElementsAre(-340, -360, 300, 720));
  App::SetScreen(1024, 768);
  Run(2);
  // The screen is now 1280 by 960 units and holds two rows of 480. Five cells then need three
  // columns of 1280 / 3, and B stands below A.
  EXPECT_THAT(RectOf("B"), ElementsAre(-640, -480, 426, 480));
  EXPECT_THAT(RectOf("C"), ElementsAre(-213, 0, 426, 480));
}

TEST_F(NotationTest, APictureIsDrawnFromSprites) {
  WriteAsset("P.picture", R"({"size": [64, 32], "layers": [{"sprite": "Circle", "colour": "FF0000", "at": [16, 0]}]})");
  const Image& image = *Assets::Load<Texture>("P")->Pixels();
  // The four bytes of a pixel in the middle row, red first and alpha last.
  const auto pixel = [&](int x) {
    return std::vector(&image.Pixels[(16 * 64 + x) * 4], &image.Pixels[(16 * 64 + x + 1) * 4]);
  };
  // The circle sits 16 to the right of the middle, so its centre is at 32 + 16 = 48.
  EXPECT_THAT(pixel(48), ElementsAre(255, 0, 0, 255));
  EXPECT_EQ(pixel(16)[3], 0);
}

TEST_F(NotationTest, AnAlbumStandsForTheFilesThatItsFolderLacks) {
  WriteAsset("Marks/Cross.picture", R"({"size": [8, 8]})");
  // A name is matched against the patterns, and "$" stands for that name. The outer size holds
  // where a pattern gives none.
  WriteAsset("Marks.album", R"({"size": [32, 32], "pictures": {
    "Big*": {"size": [64, 64]}, "C*": {"layers": [{"sprite": "$"}]}}})");
  // The real file wins over the pattern "C*", which would have given 32.
  EXPECT_EQ(Assets::Load<Texture>("Marks/Cross")->Pixels()->Width, 8);
  EXPECT_EQ(Assets::Load<Texture>("Marks/BigOne")->Pixels()->Width, 64);
  const Ref<Texture> circle = Assets::Load<Texture>("Marks/Circle");
  // The middle pixel is opaque, so the sprite named Circle was drawn.
  EXPECT_EQ(circle->Pixels()->Pixels[(16 * 32 + 16) * 4 + 3], 255);
  // Another spelling in case finds the same texture, not a second copy.
  EXPECT_EQ(Assets::Load<Texture>("marks/circle"), circle);
  // No pattern fits this name.
  EXPECT_FALSE(Assets::Load<Texture>("Marks/Star"));
}

}  // namespace

}  // namespace engine
