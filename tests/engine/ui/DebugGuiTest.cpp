/*
 * Runs debug drawing in whole frames: components draw in OnDebugGui, Run plays a frame, and the
 * tests then inspect the vertices in Batches or send finger events through InputQueue. They check
 * that drawings last only as long as they are drawn, that no style leaks from one component to the
 * next, and that buttons and the console swallow the touches they cover.
 */
#include "engine/ui/DebugGui.h"

#include "engine/input/Input.h"
#include "engine/ui/Touch.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

class GuiDrawer : public Component {
 public:
  int Clicks = 0;
  bool Boxed = false;

 protected:
  void OnDebugGui() override {
    DebugGui::BeginArea({100, 100, 300, 200});
    if (!Boxed) {
      DebugGui::Label("Title", {WidgetPivot::Center, Colour::White(), 20});
    }
    // Boxed swaps the title for a group with a box of its own behind it, which then comes first
    // among the vertices.
    DebugGui::BeginHorizontal(Boxed ? GuiSkin().Box : GuiStyle());
    DebugGui::Box("left");
    Clicks += DebugGui::Button("right", 100, 40) ? 1 : 0;
    DebugGui::EndHorizontal();
    DebugGui::EndArea();
  }

  COMPONENT(GuiDrawer, Component)
  FIELDS()
};
REGISTER(GuiDrawer)

class GreenGuiDrawer : public Component {
 protected:
  void OnDebugGui() override {
    // Lives until the callback returns; a component drawn afterwards must not turn green.
    const GuiLook green(4, {0, 1, 0, 1});
    DebugGui::Box("large");
  }

  COMPONENT(GreenGuiDrawer, Component)
  FIELDS()
};
REGISTER(GreenGuiDrawer)

namespace {

class DebugGuiTest : public test::ScreenTest {};

TEST_F(DebugGuiTest, ShowsWhatTheCallbacksDrawAndNothingLonger) {
  const Ref<GuiDrawer> drawer = Object::Create("Drawer")->Add<GuiDrawer>();
  Run();
  ASSERT_EQ(Batches::All().size(), 1u);
  // The button is the last box: 100 x 40 pixels right of the other one, below the title.
  const std::vector<Batch::Vertex>& corners = Batches::All()[0]->Vertices;
  Vec2 button;
  // Four vertices make a box, and corners 0 and 2 lie opposite each other. Positions run from -1
  // to 1 over 720 pixels of height, hence the 360.
  for (std::size_t i = 0; i + 3 < corners.size(); i += 4) {
    const Vec3 size = (corners[i + 2].Position - corners[i].Position) * 360;
    if (std::abs(size.x - 100) < 0.1f && std::abs(size.y - 40) < 0.1f) {
      // Half the sum of opposite corners is the centre, so 360 becomes 180; adding (640, 360)
      // moves the origin from the middle to the lower left. A sum of -2.3333 in x gives -420 + 640
      // = 220.
      button = Vec2((corners[i].Position + corners[i + 2].Position) * 180) + Vec2(640, 360);
    }
  }
  EXPECT_GT(button.x, 150);
  // Pixels count upwards while the area is placed from the top, so below the title means a smaller
  // y.
  EXPECT_LT(button.y, 720 - 120);
  InputQueue::FingerDown(0, button);
  Run();
  InputQueue::FingerUp(0, button);
  Run();
  EXPECT_EQ(drawer->Clicks, 1);
  drawer->SetEnabled(false);
  Run();
  EXPECT_TRUE(Batches::All().empty());

  // A group in the style of a box stands on one, with room around its content.
  drawer->Boxed = true;
  drawer->SetEnabled(true);
  Run();
  const std::vector<Batch::Vertex>& boxed = Batches::All()[0]->Vertices;
  // The first four vertices are the group's box, the next four the "left" box inside it.
  const Vec3 outer = (boxed[2].Position - boxed[0].Position) * 360;
  const Vec3 inner = (boxed[6].Position - boxed[4].Position) * 360;
  EXPECT_GT(outer.x, inner.x + 100);
  EXPECT_GT(outer.y, 40 + 10);
  EXPECT_LT(boxed[0].Position.x, boxed[4].Position.x);
  drawer->SetEnabled(false);
  Run();

  DebugConsole::Show(true);
  Log::Info("a line");
  Run(2);
  EXPECT_EQ(Batches::All().size(), 1u);
  DebugConsole::Show(false);
  Run();
  EXPECT_TRUE(Batches::All().empty());
}

TEST_F(DebugGuiTest, AComponentFindsNothingOfTheOneBefore) {
  const Ref<GuiDrawer> drawer = Object::Create("Drawer")->Add<GuiDrawer>();
  Run();
  // A copy, because the next Run draws everything anew.
  const std::vector<Batch::Vertex> alone = Batches::All()[0]->Vertices;
  drawer->SetEnabled(false);
  Object::Create("Green")->Add<GreenGuiDrawer>();
  Object::Create("Next")->Add<GuiDrawer>();
  Run();
  const std::vector<Batch::Vertex>& both = Batches::All()[0]->Vertices;
  ASSERT_GT(both.size(), alone.size());
  for (std::size_t i = 0; i < alone.size(); ++i) {
    // The second drawer comes last, so its vertices are the tail of the list and are compared from
    // there.
    const Batch::Vertex& vertex = both[both.size() - alone.size() + i];
    EXPECT_EQ(vertex.Position, alone[i].Position);
    EXPECT_EQ(vertex.Colour, alone[i].Colour);
  }
}

TEST_F(DebugGuiTest, AButtonAndTheConsoleKeepTouchesFromWhatLiesBelow) {
  const Ref<GuiDrawer> drawer = Object::Create("Drawer")->Add<GuiDrawer>();
  const Ref<Widget> below = Add<Widget>("Below", 0, 0, 1280, 720);
  below->Owner().Add<TouchArea>();
  int clicks = 0;
  Listener(Ref<Object>(below->Owner())).OnClick.Add(&*below, "count", [&] { ++clicks; });
  const auto tap = [](const Vec2& pixel) {
    InputQueue::FingerDown(0, pixel);
    Run();
    InputQueue::FingerUp(0, pixel);
    Run();
  };
  Run();
  const Vec2 button(220, 720 - 145);
  tap(button);
  EXPECT_EQ(drawer->Clicks, 1);
  EXPECT_EQ(clicks, 0);
  // Outside the debug drawing the same tap reaches the widget below.
  tap({900, 500});
  EXPECT_EQ(clicks, 1);

  DebugConsole::Show(true);
  Run();
  // The console covers this point now, so the count must stay at 1.
  tap({900, 500});
  tap({1220, 700});  // it closes
  EXPECT_FALSE(DebugConsole::IsShown());
  EXPECT_EQ(clicks, 1);
  Run();
  tap({900, 500});
  EXPECT_EQ(clicks, 2);

  // A finger needs a larger button where the pixels are smaller.
  App::SetScreen(2560, 1440);
  DebugConsole::Show(true);
  Run();
  // This is 200 pixels from the right edge and 50 from the top, against 60 and 20 on the smaller
  // screen.
  tap({2360, 1390});
  EXPECT_FALSE(DebugConsole::IsShown());
}

}  // namespace

}  // namespace engine
