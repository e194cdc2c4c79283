/*
 * Checks sliders, sprites, the atlas, popup lists and localised labels as they are built by Look
 * and used by a player. Values are set in code or by touches, and the tests read back the state,
 * the events told and, for filled sprites, the corners that are drawn. Tests that write assets do
 * so before the atlas or the translations are loaded, because what is loaded already would not
 * show them.
 */
#include <limits>

#include "engine/localisation/Localisation.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Look.h"
#include "engine/ui/Shapes.h"
#include "engine/ui/Touch.h"
#include "tests/engine/ui/Screen.h"
#include "tests/support/Templates.h"

namespace engine {

namespace {

class WidgetsTest : public test::ScreenTest {
 protected:
  WidgetsTest() : Parent(Screen->Owner()) {}
  Ref<Object> Parent;
};

TEST_F(WidgetsTest, ASliderTellsEveryChange) {
  const Ref<Slider> slider = Look::Bar(Parent, "Slider", {-100, -10, 200, 20});
  std::vector<float> told;
  slider->OnChange.Add(&*slider, "note", [&] { told.push_back(slider->Value()); });
  slider->SetValue(0.5f);
  slider->SetValue(0.5f);
  slider->SetValue(7);
  slider->SetValue(std::numeric_limits<float>::quiet_NaN());
  slider->SetSilently(0.25f);
  // The repeated 0.5 is no change, 7 is cut to 1, what is not a number becomes 0, and the silent
  // one is left out.
  EXPECT_EQ(told, (std::vector<float>{0.5f, 1, 0}));
  EXPECT_EQ(slider->Foreground()->Width(), 50);
  EXPECT_NEAR(slider->Foreground()->WorldCorners()[0].x, -100 * 2.0f / 720, 1e-5f);

  Touches::Down(0, Pixel(50, 0));
  // The bar runs from -100 to 100, so 50 lies at 150 of 200.
  EXPECT_NEAR(slider->Value(), 0.75f, 0.001f);
  slider->SetSteps(3);
  // Three steps allow 0, 0.5 and 1. The finger is at 0.45, which goes to the nearest.
  Touches::Move(0, Pixel(-10, 0));
  EXPECT_EQ(slider->Value(), 0.5f);
  Touches::Up(0, Pixel(-10, 0));
}

TEST_F(WidgetsTest, AFilledSpriteCoversItsPart) {
  const Ref<SpriteWidget> sprite = Look::Icon(Parent, "Sprite", {0, 0, 100, 100}, "Circle");
  sprite->SetKind(PictureKind::Filled);
  // The round sweeps turn by an angle, and in a square the area does not grow evenly with it.
  // These amounts end on a diagonal or a middle line, where both agree: 0.375 of a full turn is
  // 135 degrees, or three eighths of the square. Another amount might need another expected area.
  const std::pair<FillSweep, float> cases[] = {{FillSweep::Horizontal, 0.3f},
                                               {FillSweep::Vertical, 0.3f},
                                               {FillSweep::QuarterCircle, 0.5f},
                                               {FillSweep::HalfCircle, 0.5f},
                                               {FillSweep::FullCircle, 0.375f}};
  for (const auto& [direction, amount] : cases) {
    sprite->SetDirection(direction);
    sprite->SetFillAmount(amount);
    Run();
    const std::vector<Batch::Vertex>& corners = sprite->DrawCall()->Content().Vertices;
    float area = 0;
    // Four corners make one piece, measured as two triangles that share its first corner.
    for (std::size_t i = 0; i + 3 < corners.size(); i += 4) {
      for (const std::size_t k : {1u, 2u}) {
        const Vec3 a = corners[i + k].Position - corners[i].Position;
        const Vec3 b = corners[i + k + 1].Position - corners[i].Position;
        area += std::abs(a.x * b.y - a.y * b.x) / 2;
      }
    }
    // One world unit is 360 units of the screen, so an area takes that factor twice.
    EXPECT_NEAR(area * 360 * 360, 10000 * amount, 1) << NameOf(direction);
  }
}

TEST_F(WidgetsTest, UnknownSpritesDrawNothingAndKeepTheirName) {
  const Ref<SpriteWidget> sprite = Look::Icon(Parent, "Sprite", {0, 0, 100, 100}, "Coin");
  sprite->TakeNaturalSize();
  EXPECT_EQ(sprite->Width(), 64);
  sprite->SetSpriteName("NobodyDrewThis");
  EXPECT_EQ(sprite->Sprite(), nullptr);
  EXPECT_EQ(sprite->SpriteName(), "NobodyDrewThis");
  sprite->TakeNaturalSize();
  // There is no natural size to take, so the 64 of the coin remains.
  EXPECT_EQ(sprite->Width(), 64);
  Run();
  EXPECT_TRUE(Batches::All().empty());
}

TEST_F(WidgetsTest, TheContentNamesDefaultShapes) {
  WriteAsset("Atlases/Default.data", R"({"type": "Atlas", "fields": {"Sprites": [
      {"Name": "Old*", "Shape": "Coin"}, {"Name": "OldGun*", "Shape": "Rifle", "Tint": "FF0000"}]}})");
  DestroyNow(Atlas::Default(), true);  // it is made anew
  const Ref<Atlas> atlas = Atlas::Default();
  EXPECT_EQ(atlas->Sprite("OldMoney")->Shape, "Coin");
  // Both patterns fit this name, and the longer one wins although it stands second.
  EXPECT_EQ(atlas->Sprite("OldGun7")->Shape, "Rifle");
  EXPECT_EQ(atlas->Sprite("OldGun7")->Tint, Colour(1, 0, 0));
  // Asking twice must give the same sprite and not a new one for each call.
  EXPECT_EQ(atlas->Sprite("Older"), atlas->Sprite("Older"));
  EXPECT_EQ(atlas->Sprite("Gun"), nullptr);
}

TEST_F(WidgetsTest, ASpriteCanBeTheOutlineOfAModel) {
  WriteAsset("Guns/Long.template", R"({"MeshRenderer": {"Size": [0.1, 0.1, 1]}})");
  WriteAsset("Atlases/Default.data", R"({"type": "Atlas", "fields": {"Sprites": [
      {"Name": "Sign_*", "Model": "Guns/*", "Size": [90, 30]}]}})");
  DestroyNow(Atlas::Default(), true);  // it is made anew
  // What the star stands for in the name is put into the path of the model, here "Guns/Short".
  EXPECT_EQ(Atlas::Default()->Sprite("Sign_Short"), nullptr) << "there is no such model";
  const AtlasSprite* sprite = Atlas::Default()->Sprite("Sign_Long");
  ASSERT_NE(sprite, nullptr);
  EXPECT_EQ(sprite->Width, 90);
  const GlyphBitmap drawn = DrawShape(*FindShape(sprite->Shape), 30);
  const auto at = [&drawn](int x, int y) { return drawn.Coverage[static_cast<std::size_t>(y * drawn.Width + x)]; };
  // The model is ten times as long as it is high. At 90 wide it is 9 high, around row 15, so row
  // 25 below stays empty.
  EXPECT_EQ(at(5, 15), 255) << "it is seen from the side, as wide as it fits";
  EXPECT_EQ(at(45, 25), 0);
}

TEST_F(WidgetsTest, APopupListOpensAndCloses) {
  const Ref<PopupList> list = Look::Choice(Parent, "List", {-100, 0, 200, 36});
  int changes = 0;
  list->OnChange.Add(&*list, "count", [&] { ++changes; });
  for (const char* text : {"Easy", "Normal", "Hard"}) {
    list->Add(text);
  }
  // With false the choice is made without telling anyone.
  list->Select("Easy", false);
  EXPECT_EQ(changes, 0);
  test::Click(list->Owner());
  Run();
  ASSERT_TRUE(list->IsOpen());
  for (const Ref<Button>& item : list->Owner().GetAllInDescendants<Button>()) {
    if (item->Name() == "Hard") {
      test::Click(item->Owner());
      // The click closes the list, so the search ends here and doesn't go on to rows that may be
      // gone.
      break;
    }
  }
  EXPECT_EQ(list->Selected(), "Hard");
  EXPECT_EQ(list->Label()->Text(), "Hard");
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(list->IsOpen());
  list->Open();
  Touches::Down(0, Pixel(500, 300));
  Touches::Up(0, Pixel(500, 300));
  EXPECT_FALSE(list->IsOpen());
}

TEST_F(WidgetsTest, AnOpenListFitsFingersAndTheScreen) {
  constexpr int HALF = 360;
  // The first and last places leave 10 units between the button of 36 and the edge of the screen.
  // Thirty rows of at least 60 are far higher than the 720 there are, so that list has to scroll.
  for (const int place : {-HALF + 10, -150, 0, HALF - 46}) {
    for (const int count : {4, 30}) {
      SCOPED_TRACE(testing::Message() << count << " rows, from the button at " << place);
      const Ref<PopupList> list = Look::Choice(Parent, "List", {-100, static_cast<float>(place), 200, 36});
      for (int i = 1; i <= count; ++i) {
        list->Add(std::to_string(i));
      }
      list->Open();
      Run();
      const Ref<ScrollView> view = list->Owner().GetInDescendants<ScrollView>();
      const auto frame = view->Owner().Parent()->Get<Widget>()->WorldCorners();
      EXPECT_GE(frame[0].y * HALF, -HALF);
      EXPECT_LE(frame[2].y * HALF, HALF);
      const Ref<Button> last = view->GetAllInDescendants<Button>().back();
      EXPECT_GE(last->Get<Widget>()->Height(), 60);
      // This is more than any of the lists is long; the next call brings it back to its end, where
      // the last row can be tapped.
      view->ScrollBy({0, 10000, 0});
      view->RestrictWithinBounds(true);
      Run();
      const Vec2 pixel = test::PixelOf(last->Owner());
      Touches::Down(0, pixel);
      Touches::Up(0, pixel);
      EXPECT_EQ(list->Selected(), std::to_string(count));
      // The list of this round would otherwise lie in the way of the next one.
      DestroyNow(Ref<Object>(list->Owner()));
    }
  }
}

TEST_F(WidgetsTest, LocalisedLabelsFollowTheLanguage) {
  WriteAsset("Localisation/Test.json",
             R"({"languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"}],
                 "terms": {"Test/Hello": ["Hello {[NAME]}, {[OTHER]}", "Привет {[NAME]}, {[OTHER]}"],
                           "Test/World": ["world", "мир"]}})");
  Localisation::Reload();
  Localisation::SetLanguage("English");
  const Ref<Label> label = Look::Text(Parent, "Label", {0, 0, 200, 30}, "own");
  const Ref<Object> object(label->Owner());
  const Ref<LocalisedLabel> localised = object->Add<LocalisedLabel>();
  // Without a term the label keeps its own text.
  EXPECT_EQ(label->Text(), "own");
  localised->SetTerm("Test/Hello");
  EXPECT_EQ(label->Text(), "Hello {[NAME]}, {[OTHER]}");
  const Ref<LocalisedParams> params = object->Add<LocalisedParams>();
  // The last argument says that the value is a term itself, so it changes with the language too. A
  // placeholder without a value stays as it is written.
  params->Set("NAME", "Test/World", true);
  EXPECT_EQ(label->Text(), "Hello world, {[OTHER]}");
  // Names of parameters are told apart by case, so this fills nothing.
  params->Set("name", "x");
  EXPECT_EQ(label->Text(), "Hello world, {[OTHER]}");
  Localisation::SetLanguage("Russian");
  EXPECT_EQ(label->Text(), "Привет мир, {[OTHER]}");
  // A term that has no translation is shown as it stands.
  localised->SetTerm("[Clan] of nobody");
  EXPECT_EQ(label->Text(), "[Clan] of nobody");
  // While it is disabled, neither a new language nor a new term may overwrite the label.
  localised->SetEnabled(false);
  label->SetText("mine");
  Localisation::SetLanguage("English");
  localised->SetTerm("Test/World");
  EXPECT_EQ(label->Text(), "mine");
}

}  // namespace

}  // namespace engine
