/*
 * Loads the scene "Widgets" and works it with a finger put into the input queue, then reads labels
 * and positions from the objects by their paths. One test taps through choices and toggles, the
 * other follows the scroll position of a chat while messages arrive. Frames must run between the
 * touches, since the queue is filled from outside and the scene answers during a frame.
 */
#include "engine/input/Input.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "tests/support/galleries/Galleries.h"
#include "ui/framework/widgets/BaseScrollPanelWithAutoScroll.h"
#include "ui/framework/widgets/UIToggle.h"

namespace {

using engine::Object;
using engine::Ref;
using engine::Vec2;

// Plays with the scene "Widgets" as somebody at the screen would.
class WidgetsGalleryTest : public test::EngineTest {
 protected:
  WidgetsGalleryTest() {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    test::UseGalleries();
    engine::Scenes::Load("Widgets");
    RunSeconds(2);
  }
  static Ref<Object> Find(std::string_view path) { return Object::FindByName("Widgets")->Child(path); }
  // The finger rests for one frame before it is lifted. The pixel is worked out from the object
  // both times, so the release follows it if the press has moved it.
  static void Tap(std::string_view path) {
    engine::InputQueue::FingerDown(0, test::PixelOf(*Find(path)));
    Run();
    engine::InputQueue::FingerUp(0, test::PixelOf(*Find(path)));
    Run(2);
  }
  static std::string Text(std::string_view path) { return Find(path)->Get<engine::Label>()->Text(); }
};

TEST_F(WidgetsGalleryTest, ChoicesAnswerToTheFinger) {
  for (int i = 0; i < 3; ++i) {
    Tap("Choices/Level/Right");
  }
  EXPECT_EQ(Text("Choices/Level/Value"), "Level 10");
  // The badge goes with the level: 10 is shown as "9+", and at 0 the badge is hidden.
  EXPECT_EQ(Text("Choices/News/Badge/Count"), "9+");
  for (int i = 0; i < 3; ++i) {
    Tap("Choices/Level/Right");  // round to the other end
  }
  EXPECT_EQ(Text("Choices/Level/Value"), "Level 0");
  EXPECT_FALSE(Find("Choices/News/Badge")->ActiveSelf());

  const auto& modes = *Find("Choices/Modes")->Get<GameUI::Additional::ComplexUIToggle>();
  Tap("Choices/Modes/C");
  // A second tap on the toggle that is on must not switch it off.
  Tap("Choices/Modes/C");
  EXPECT_FALSE(modes[1]->State());
  EXPECT_TRUE(modes[2]->State());
  EXPECT_TRUE(TakeErrors().empty());
}

TEST_F(WidgetsGalleryTest, TheChatFollowsWhoeverReadsItsEnd) {
  const auto chat = Find("Talk/Chat")->Get<GameUI::BaseScrollPanelWithAutoScroll>();
  // Above 0 when the content reaches below the lower edge of the view, about 0 when the chat
  // stands at its end.
  const auto hidden = [&chat] {  // units below the view
    return chat->ScrollViewPanel()->LocalRect().y - chat->ScrollView()->ContentBounds().Lowest().y;
  };
  EXPECT_NEAR(hidden(), 0, 1);
  Tap("Talk/Friend");
  RunSeconds(1);
  EXPECT_NEAR(hidden(), 0, 1);

  const Vec2 finger = test::PixelOf(*Find("Talk/Chat"));
  engine::InputQueue::FingerDown(0, finger);
  for (int i = 1; i <= 9; ++i) {
    Run();
    // The finger goes down 10 pixels a frame, 90 in all, and pulls the older messages into view.
    engine::InputQueue::FingerMoved(0, finger - Vec2(0, 10.0f * static_cast<float>(i)));
  }
  Run(20);  // it rests before it is lifted
  engine::InputQueue::FingerUp(0, finger - Vec2(0, 90));
  RunSeconds(1);
  EXPECT_NEAR(hidden(), 90, 15);
  Tap("Talk/Friend");
  RunSeconds(1);
  // The reader has left the end, so a friend's message makes the hidden part longer instead of
  // scrolling. An own message brings the chat back to the end.
  EXPECT_GT(hidden(), 100);
  Tap("Talk/Own");
  RunSeconds(1);
  EXPECT_NEAR(hidden(), 0, 1);
}

}  // namespace
