/*
 * Opens touch keyboards from code and checks the screen that appears for them. InputQueue supplies
 * the letters, Run lets the screen take them in, and the handle that Open returned tells whether
 * the entry was done or cancelled. Parts are looked up anew each time, because the screen comes
 * and goes with the entry.
 */
#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/ui/Look.h"
#include "engine/ui/Touch.h"
#include "tests/engine/ui/Screen.h"
#include "tests/support/Templates.h"

namespace engine {

namespace {

class KeyboardScreenTest : public test::ScreenTest {
 protected:
  static Ref<Object> Part(const std::string& name) {
    const Ref<Object> screen = Object::FindByName("Keyboard");
    return screen ? screen->Child(name) : nullptr;
  }
  // The part must be there, since the result of the lookup is dereferenced unchecked.
  static void Click(const std::string& name) { test::Click(*Part(name)); }
};

TEST_F(KeyboardScreenTest, ShowsWhatIsTypedUntilItIsTakenOrNot) {
  // The button fills the whole 1280 by 720 screen, so a click that fell through the keyboard would
  // raise the count.
  const Ref<Button> below = Look::PushButton(Ref<Object>(Screen->Owner()), "Below", {-640, -360, 1280, 720}, "");
  int clicks = 0;
  below->OnClick.Add(&*below, "count", [&] { ++clicks; });

  const auto message = TouchKeyboard::Open("Hi", KeyboardType::Default, false, true, false, false, "Write...");
  Run();
  EXPECT_EQ(Part("Placeholder")->Get<Label>()->Text(), "Write...");
  InputQueue::Type(" all");
  Run();
  EXPECT_EQ(Part("Text")->Get<TextInput>()->Value(), "Hi all");
  Click("Shade");
  EXPECT_TRUE(message->Active());
  InputQueue::SetUnfinished("ways");
  Run(2);
  EXPECT_THAT(Part("Text/Text")->Get<Label>()->Text(), testing::StartsWith("Hi allways"));
  InputQueue::SetUnfinished("");
  Click("Tick");
  EXPECT_TRUE(message->Done());
  Run();
  EXPECT_FALSE(Part("Text"));
  EXPECT_FALSE(TextInput::Focused());

  const auto word = TouchKeyboard::Open("", KeyboardType::Default, false, false, true);
  InputQueue::Type("key");
  Run();
  // Three letters typed, three bullets shown.
  EXPECT_THAT(Part("Text/Text")->Get<Label>()->Text(), testing::StartsWith("•••"));
  Click("Cross");
  EXPECT_TRUE(word->WasCancelled());
  EXPECT_EQ(clicks, 0);

  // With the screen goes the text that nobody could see any more.
  const auto lost = TouchKeyboard::Open("");
  Run();
  ASSERT_TRUE(Part("Text"));
  Root->Owner().SetActive(false);
  EXPECT_TRUE(lost->WasCancelled());
  Run();
}

}  // namespace

}  // namespace engine
