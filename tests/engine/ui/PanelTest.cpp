/*
 * Checks how panels gather their widgets into draw calls and keep the vertices up to date. A
 * change to a widget shows up in its draw call after the next Run, so the tests change something,
 * run a frame and read the vertices, colours or clip area back. Covered are sharing and splitting
 * of calls, changes of colour and place, the growing shared picture, moves between panels, drawing
 * order and clipping.
 */
#include "engine/ui/Panel.h"

#include "engine/render/WorldText.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Ink.h"
#include "engine/ui/Look.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

class PanelTest : public test::ScreenTest {
 protected:
  // The corners with an area.
  static std::size_t Seen(const Panel& panel) {
    // Vertices come in fours, one quad each. A quad whose opposite corners 0 and 2 coincide has no
    // area and isn't counted, so hidden widgets whose place in the buffer remains don't disturb
    // the result.
    std::size_t count = 0;
    for (const std::unique_ptr<DrawCall>& call : panel.DrawCalls()) {
      const std::vector<Batch::Vertex>& corners = call->Content().Vertices;
      for (std::size_t i = 0; i + 3 < corners.size(); i += 4) {
        count += corners[i].Position == corners[i + 2].Position ? 0 : 1;
      }
    }
    return count;
  }
  Ref<SpriteWidget> AddBox(float x) {
    const Ref<SpriteWidget> box = Add<SpriteWidget>("Box", x, 0, 20, 20);
    box->SetSpriteName("Circle");
    return box;
  }
};

TEST_F(PanelTest, WidgetsThatShareAPictureAreDrawnAtOnce) {
  const Ref<SpriteWidget> first = AddBox(0);
  const Ref<Texture> texture = Texture::Create(2, 2);
  const Ref<TextureWidget> own = Add<TextureWidget>("Texture", 50, 0, 20, 20);
  own->SetTexture(texture);
  AddBox(100);
  Look::Text(Ref<Object>(Screen->Owner()), "Text", {0, 0, 100, 30}, "abc");
  // Draw calls are only made when a frame runs.
  EXPECT_EQ(first->DrawCall(), nullptr);
  Run();
  // The texture stands between the first box and the second, so the boxes can't share a call. The
  // text uses the same picture as the sprites and joins the second box.
  ASSERT_EQ(Screen->DrawCalls().size(), 3u);
  EXPECT_EQ(Seen(*Screen), 1u + 1 + 1 + 3);
  // Once the texture lies above everything else, boxes and text are neighbours and fit into one
  // call.
  own->SetDepth(1);
  Run();
  EXPECT_EQ(Screen->DrawCalls().size(), 2u);
  EXPECT_EQ(first->DrawCall(), Screen->DrawCalls()[0].get());

  // The material of a draw call is its own, and lasts while others come and go.
  own->DrawCall()->OwnMaterial()->SetFloat("_Factor1", 3);
  AddBox(200);
  Run();
  EXPECT_EQ(own->DrawCall()->OwnMaterial()->GetFloat("_Factor1"), 3);
  // A texture that is gone goes on being shown.
  Destroy(texture);
  Run();
  EXPECT_EQ(Screen->DrawCalls().size(), 2u);
  // Without a texture the widget has nothing to draw and its call disappears.
  own->SetTexture(nullptr);
  Run();
  EXPECT_EQ(Screen->DrawCalls().size(), 1u);
}

TEST_F(PanelTest, ChangesReachTheCorners) {
  const Ref<SpriteWidget> box = AddBox(0);
  Run();
  const auto corner = [&] { return box->DrawCall()->Content().Vertices[0]; };
  const std::uint32_t revision = box->DrawCall()->Content().Revision;
  Run();
  // A frame without changes must leave the revision alone.
  EXPECT_EQ(box->DrawCall()->Content().Revision, revision);
  box->Owner().SetLocalPosition({36, 0, 0});
  box->SetColour({1, 0, 0, 0.5f});
  Run();
  // The box is 20 wide around 36, so its left side is at 26, converted to the world by 2 / 720.
  EXPECT_NEAR(corner().Position.x, 26 * 2.0f / 720, 1e-5f);
  // Alpha is in the highest byte and red in the lowest. The panel's alpha is multiplied in later,
  // which halves 0x80 to 0x40.
  EXPECT_EQ(corner().Colour, 0x800000FFu);
  Screen->SetAlpha(0.5f);
  Run();
  EXPECT_EQ(corner().Colour, 0x400000FFu);
  // Changed, hidden and shown again within a frame.
  box->SetColour({0, 1, 0, 1});
  box->Owner().SetActive(false);
  box->Owner().SetActive(true);
  Run();
  EXPECT_EQ(corner().Colour, 0x7F00FF00u);
  // Hiding must also win when the widget has just been updated in the same frame.
  box->UpdateNow();
  box->Owner().SetActive(false);
  Run();
  EXPECT_EQ(Seen(*Screen), 0u);
  EXPECT_EQ(box->DrawCall(), nullptr);
}

TEST_F(PanelTest, WidgetsFollowWhenANameInTheWorldMakesTheirPictureGrow) {
  const Ref<SpriteWidget> box = AddBox(0);
  Run();
  const auto height = [] { return static_cast<float>(Ink::Picture()->Height); };
  // The height in pixels at which the sprite lies in the shared picture. Texture coordinates are
  // fractions of the picture's height, so when that grows they must be written anew for this
  // product to stay the same.
  const auto top = [&] { return box->DrawCall()->Content().Vertices[2].Uv.y * height(); };
  const float topBefore = top();
  const float heightBefore = height();
  std::string letters;
  // 1024 different letters, enough to make the picture grow; the assertion below makes sure that
  // it did.
  for (char32_t letter = 0x100; letter < 0x500; ++letter) {
    AppendCodePoint(letters, letter);
  }
  Object::Create("Name")->Add<WorldText>()->SetText(letters);
  ASSERT_GT(height(), heightBefore);
  Run();
  EXPECT_NEAR(top(), topBefore, 0.01f);
}

TEST_F(PanelTest, WidgetsMoveBetweenPanelsAndOutliveThem) {
  const Ref<Panel> other = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "Other");
  const Ref<SpriteWidget> box = AddBox(0);
  Run();
  // A new parent below another panel is enough to change panels; the old one must drop the box in
  // the same frame.
  box->Owner().SetParent(Ref<Object>(other->Owner()));
  Run();
  EXPECT_EQ(Seen(*Screen), 0u);
  EXPECT_EQ(Seen(*other), 1u);
  EXPECT_EQ(box->Panel(), other);
  other->SetEnabled(false);  // then the next panel above draws them
  Run();
  EXPECT_EQ(Seen(*Screen), 1u);
  other->SetEnabled(true);
  Run();
  EXPECT_EQ(Seen(*other), 1u);
  Destroy(Ref<Object>(other->Owner()));
  Run();
  // The box went with the panel's object, and no batch may be left behind.
  EXPECT_TRUE(Batches::All().empty());
}

TEST_F(PanelTest, SiblingsAreDrawnInTheirOrder) {
  const Ref<SpriteWidget> first = AddBox(0);
  const Ref<SpriteWidget> second = AddBox(0);
  Run();
  EXPECT_EQ(first->DrawCall()->Widgets(), (std::vector<Widget*>{first.Get(), second.Get()}));
  // At equal depth the order of the siblings decides, so the first box is now drawn over the
  // second.
  first->Owner().MoveToLast();
  Run();
  EXPECT_EQ(first->DrawCall()->Widgets(), (std::vector<Widget*>{second.Get(), first.Get()}));
}

TEST_F(PanelTest, PanelsInsideOthersAreDrawnOverThem) {
  const Ref<Panel> window = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "Window");
  window->SetDepth(10);
  const Ref<Panel> list = UI::AddWidget<Panel>(Ref<Object>(window->Owner()), "List");
  const Ref<Panel> behind = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "Behind");
  behind->SetDepth(5);
  // The list sets no depth of its own and still comes after the window that holds it.
  EXPECT_EQ(Panel::All(), (std::vector<Panel*>{Screen.Get(), behind.Get(), window.Get(), list.Get()}));
  // The sorting layer counts before the depth: 5 in layer 1 comes after 10 in layer 0.
  behind->SetSortingLayer(1);
  EXPECT_EQ(Panel::All().back(), behind.Get());
}

TEST_F(PanelTest, OnlyWhatTheClipRegionShowsIsDrawn) {
  Screen->SetClips(true);
  // Centre and size: the region reaches from -50 to 50, and the outer box from 90 to 110.
  Screen->SetClipRegion({0, 0}, {100, 100});
  const Ref<SpriteWidget> inside = AddBox(0);
  const Ref<SpriteWidget> outside = AddBox(100);
  Run();
  EXPECT_EQ(Seen(*Screen), 1u);
  EXPECT_TRUE(inside->IsVisible());
  EXPECT_FALSE(outside->IsVisible());
  EXPECT_TRUE(inside->DrawCall()->Content().Clipped);
  // Now 50 to 150, which takes in the other box and leaves out the first.
  Screen->SetClipRegion({100, 0}, {100, 100});
  Run();
  EXPECT_TRUE(outside->IsVisible());
  EXPECT_EQ(Seen(*Screen), 1u);
  // A panel inside is clipped by both.
  const Ref<Panel> inner = UI::AddWidget<Panel>(Ref<Object>(Screen->Owner()), "Inner");
  inner->SetClips(true);
  inner->SetClipRegion({140, 0}, {40, 40});
  outside->Owner().SetParent(Ref<Object>(inner->Owner()));
  Run();
  EXPECT_EQ(Seen(*inner), 0u);  // 90 to 110 lies left of 120
  // Widened to 100 to 180, it overlaps the box, which is now drawn.
  inner->SetClipRegion({140, 0}, {80, 40});
  Run();
  EXPECT_EQ(Seen(*inner), 1u);
  // The area is what both regions share: the outer one ends at 150, before the inner one's 180.
  EXPECT_NEAR(outside->DrawCall()->Content().ClipArea.Right(), 150, 0.01f);
}

}  // namespace

}  // namespace engine
