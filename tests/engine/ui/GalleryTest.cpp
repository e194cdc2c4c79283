/*
 * Plays through a complete scene by device events alone: finger and typing events go into
 * InputQueue, Run passes the frames that handle them, and the widgets' state is read afterwards. A
 * single long test goes from text input over scrolling, dragging and pressing to choosing a
 * language, so each step must leave no finger down for the next.
 */
#include "engine/assets/Assets.h"
#include "engine/input/Input.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Look.h"
#include "engine/ui/Touch.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "tests/support/galleries/Galleries.h"

namespace engine {

namespace {

// Plays with the gallery as somebody at the screen would, by what the devices report.
class GalleryTest : public test::EngineTest {
 protected:
  // The screen size and the galleries have to be set before the scene is loaded by its name.
  GalleryTest() {
    GameLayers::SetUp();
    App::SetScreen(1280, 720);
    test::UseGalleries();
    Scenes::Load("Gallery");
    Run(3);
  }
  static Ref<Object> Find(std::string_view name) { return Object::FindByName(name); }
  static void Tap(const Vec2& pixel) {
    InputQueue::FingerDown(0, pixel);
    Run();
    InputQueue::FingerUp(0, pixel);
    Run(2);
  }
  static void Drag(const Vec2& from, const Vec2& way) {
    InputQueue::FingerDown(0, from);
    // Moves in five equal steps, a frame before each: 90 pixels go as 18 at a time.
    for (int i = 1; i <= 5; ++i) {
      Run();
      InputQueue::FingerMoved(0, from + way * (static_cast<float>(i) / 5));
    }
    Run(10);  // it rests before it is lifted
    InputQueue::FingerUp(0, from + way);
    Run(2);
  }
};

TEST_F(GalleryTest, EverythingAnswersToTheFingerAndTheKeys) {
  Tap(test::PixelOf(*Find("Input")));
  InputQueue::Type("Мир 1");
  Run();
  // The backspace removes the 1 before the exclamation mark is added.
  InputQueue::Type("\b!");
  Run();
  EXPECT_EQ(Find("Input")->Get<TextInput>()->Value(), "Мир !");

  const Ref<ScrollView> list = Find("List")->GetInDescendants<ScrollView>();
  const float before = list->Panel()->LocalRect().Top();
  Drag(test::PixelOf(*Find("Row3")), {0, 90});
  // Top moves against the finger: 90 up makes it about 90 less, with 15 to spare.
  EXPECT_NEAR(list->Panel()->LocalRect().Top(), before - 90, 15);

  const Ref<Object> item = Find("Item");
  const Vec3 start = item->LocalPosition();
  Drag(test::PixelOf(*item), {30, 60});
  EXPECT_NEAR(item->LocalPosition().y, start.y + 60, 0.1f);

  const Ref<Object> button = Find("Add");
  InputQueue::FingerDown(0, test::PixelOf(*button));
  Run();
  EXPECT_EQ(button->Get<Button>()->State(), ButtonState::Pressed);
  // Switched off while held, the button must let go at once and not wait for the finger.
  button->SetActive(false);
  EXPECT_EQ(button->Get<Button>()->State(), ButtonState::Normal);
  InputQueue::FingerUp(0, {10, 10});
  Run(2);

  Tap(test::PixelOf(*Find("Choice")));
  ASSERT_TRUE(Find("Russian"));
  Tap(test::PixelOf(*Find("Russian")));
  // Picking the entry changes the language, and the title follows without being touched.
  EXPECT_EQ(Find("Title")->Get<Label>()->Text(), "Доброе утро!");
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace

}  // namespace engine
