/*
 * Checks typing into text fields: how keys move the focus, submit or erase, and what the label
 * shows of the value. Text goes through InputQueue and reaches the focused field when a frame
 * runs, while Type and EraseLast act on a field directly. The three fields share one focus, so the
 * order of the keys decides which of them gets a letter.
 */
#include "engine/ui/TextInput.h"

#include "engine/input/Input.h"
#include "engine/ui/Look.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

// The fields of one screen.
class TextInputTest : public test::ScreenTest {
 protected:
  Ref<TextInput> AddField(const std::string& name, float y) {
    return Look::Input(Ref<Object>(Screen->Owner()), name, {-100, y, 200, 40}, "Enter...");
  }

  // These are made after the base constructor, which has to set Screen first. Creation and height
  // both give the order First, Second, Third.
  Ref<TextInput> First = AddField("First", 100);
  Ref<TextInput> Second = AddField("Second", 0);
  Ref<TextInput> Third = AddField("Third", -100);
};

TEST_F(TextInputTest, TabGoesOnAndBackReturnSubmitsAndEscapeEnds) {
  std::vector<std::string> submitted;
  for (const Ref<TextInput>& field : {First, Second}) {
    field->OnSubmit.Add(&*field, "note", [&submitted, field] { submitted.push_back(field->Value()); });
  }
  First->Focus();
  InputQueue::Type("Wolves\tWLG\bF");
  Run();
  EXPECT_EQ(First->Value(), "Wolves");
  EXPECT_EQ(Second->Value(), "WLF");
  EXPECT_TRUE(Second->HasFocus());
  // A tab goes on and a form feed goes back, and both wrap around: after Third comes First, and
  // before First comes Third.
  for (const auto& [key, next] :
       {std::pair("\t", Third), {"\t", First}, {"\f", Third}, {"\f", Second}, {"\f", First}}) {
    InputQueue::Type(key);
    Run();
    EXPECT_TRUE(next->HasFocus());
  }

  Third->Owner().SetActive(false);
  Second->Owner().SetActive(false);
  // With the others switched off the tab stays on First, which takes the exclamation mark. The
  // line end submits and drops the focus, so the x goes nowhere.
  InputQueue::Type("\t!\nx");
  Run(2);
  EXPECT_EQ(submitted, (std::vector<std::string>{"Wolves!"}));
  EXPECT_FALSE(TextInput::Focused());

  First->Focus();
  // Escape keeps what was typed but submits nothing. The escape code ends before the x because
  // that is no hexadecimal digit; a letter from a to f would become part of it.
  InputQueue::Type("?\x1bx");
  Run();
  EXPECT_EQ(First->Value(), "Wolves!?");
  EXPECT_FALSE(First->HasFocus());
  EXPECT_EQ(submitted.size(), 1u);
}

TEST_F(TextInputTest, AnUnfinishedWordShowsButIsNoValue) {
  First->SetValue("Xin ");
  First->Focus();
  InputQueue::SetUnfinished("cha");
  Run();
  // Only the beginning is compared, which leaves room for what a focused field may show behind its
  // text.
  EXPECT_THAT(First->Label()->Text(), testing::StartsWith("Xin cha"));
  EXPECT_EQ(First->Value(), "Xin ");
  InputQueue::SetUnfinished("");
  InputQueue::Type("chào");
  Run();
  EXPECT_THAT(First->Label()->Text(), testing::StartsWith("Xin chào"));
  EXPECT_EQ(First->Value(), "Xin chào");
}

TEST_F(TextInputTest, EachPressErasesOneThatIsSeen) {
  // A skin, a colour, and a joined pair, which is drawn as two.
  First->SetValue("ok👍\U0001F3FB❤\uFE0F👨\u200D👩");
  // The joined pair goes in two steps: first the woman, then the man together with the joiner that
  // was left behind him.
  for (const char* rest : {"ok👍\U0001F3FB❤\uFE0F👨\u200D", "ok👍\U0001F3FB❤\uFE0F", "ok👍\U0001F3FB", "ok", "o"}) {
    First->EraseLast();
    EXPECT_EQ(First->Value(), rest);
  }
}

// A focused field shows the end of the line, here the narrow letters, and one without focus its
// beginning. The font must not shrink in either case.
TEST_F(TextInputTest, ALongLineKeepsItsSizeAndShowsWhereOneWrites) {
  const Ref<Label>& label = First->Label();
  const auto widthOf = [&](char32_t letter) {
    return Font::Default()->Advance(letter, 1) * static_cast<float>(label->FontSize());
  };
  const float room = static_cast<float>(label->Width());
  First->Focus();
  First->Type(std::string(40, 'W') + std::string(80, 'i'));
  EXPECT_EQ(label->PrintedFontSize(), label->FontSize());
  EXPECT_LE(label->PrintedWidth(), room);
  EXPECT_GT(label->PrintedWidth(), room - widthOf('i') - 1) << "it is full of the narrow letters at its end";

  First->RemoveFocus();
  EXPECT_TRUE(First->Value().starts_with(label->Text()));
  EXPECT_EQ(label->PrintedFontSize(), label->FontSize());
  EXPECT_NEAR(label->PrintedWidth(), std::floor(room / widthOf('W')) * widthOf('W'), 1.1f) << "the wide ones";
}

}  // namespace

}  // namespace engine
