/*
 * Checks how a label fits its text to its size, or its size to the text, and how it strips markup,
 * blanks and emoji modifiers before printing. Expected sizes are computed from the default font's
 * own advances and line height, so they hold for whatever font that is. The last test puts a text
 * input on the same label and follows what it accepts, reports and shows.
 */
#include "engine/ui/Label.h"

#include "engine/ui/FontFace.h"
#include "engine/ui/TextInput.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

class LabelTest : public test::ScreenTest {
 protected:
  LabelTest() : Shown(Add<Label>("Label", 0, 0, 200, 40)) {
    Shown->SetFontSize(20);
    LineHeight = static_cast<int>(Font::Default()->LineHeight(20));
  }
  // Adds up the advances at size 20 and rounds up to whole units. The 0.01 taken off first absorbs
  // float noise: 50.005 gives 50, while 50.02 gives 51. It goes byte by byte, so it only suits
  // ASCII text.
  int WidthOf(std::string_view text) const {
    float width = 0;
    for (const char c : text) {
      width += Font::Default()->Advance(static_cast<char32_t>(c), 20);
    }
    return static_cast<int>(std::ceil(width - 0.01f));
  }
  Ref<Label> Shown;
  int LineHeight;
};

TEST_F(LabelTest, AFreeLabelIsAsLargeAsItsText) {
  // With the pivot on the left, the label must grow to the right and leave its left edge alone.
  Shown->SetPivot(WidgetPivot::Left);
  const float left = Shown->WorldCorners()[0].x;
  Shown->SetOverflow(LabelOverflow::Free);
  Shown->SetText("Hello world");
  EXPECT_EQ(Shown->Width(), WidthOf("Hello world"));
  EXPECT_EQ(Shown->Height(), LineHeight);
  EXPECT_NEAR(Shown->WorldCorners()[0].x, left, 1e-5f);
  Shown->SetText("Hello\nworld");
  EXPECT_EQ(Shown->PrintedWidth(), std::max(WidthOf("Hello"), WidthOf("world")));
  EXPECT_EQ(Shown->Height(), 2 * LineHeight);
  Shown->SetText("");
  EXPECT_EQ(Shown->PrintedWidth(), 0);
}

TEST_F(LabelTest, AGrowingLabelBreaksItsLines) {
  Shown->SetOverflow(LabelOverflow::GrowHeight);
  // Wide enough for two of the four words, hence two lines; at the width of one word it takes
  // four.
  Shown->SetSize(WidthOf("aaa bbb"), 10);
  Shown->SetText("aaa bbb ccc ddd");
  EXPECT_EQ(Shown->Width(), WidthOf("aaa bbb"));
  EXPECT_EQ(Shown->Height(), 2 * LineHeight);
  Shown->SetWidth(WidthOf("bbb"));
  EXPECT_EQ(Shown->Height(), 4 * LineHeight);
  Shown->SetText("bbbbbb");  // no blank: within the word
  EXPECT_EQ(Shown->Height(), 2 * LineHeight);
  Shown->SetMaxLines(1);
  EXPECT_EQ(Shown->Height(), LineHeight);
}

TEST_F(LabelTest, AShrinkingLabelKeepsItsSize) {
  Shown->SetSize(WidthOf("Hello world"), LineHeight);
  Shown->SetText("Hello world");
  EXPECT_EQ(Shown->PrintedFontSize(), 20);
  // Neither side may grow now, so the longer text has to be printed in smaller letters.
  Shown->SetText("Hello world, hello moon");
  EXPECT_EQ(Shown->Height(), LineHeight);
  EXPECT_LT(Shown->PrintedFontSize(), 20);
  EXPECT_LE(Shown->PrintedWidth(), Shown->Width());
  EXPECT_LE(Shown->PrintedHeight(), Shown->Height());
  // With enough width the letters return to full size: shrinking leaves no trace in the size that
  // was set.
  Shown->SetSize(600, LineHeight);
  EXPECT_EQ(Shown->PrintedFontSize(), 20);
}

TEST_F(LabelTest, AWordIsBrokenOnlyWhenItIsTooLongForTheSmallestLetters) {
  Shown->SetMaxLines(0);
  Shown->SetSize(WidthOf("Hello"), 5 * LineHeight);
  // Eight letters fit the width of "Hello" after some shrinking, so the word stays whole.
  Shown->SetText("Hello world, " + std::string(8, 'o'));
  EXPECT_LT(Shown->PrintedFontSize(), 20);
  // Sixteen letters would need less than the smallest size. The word is broken instead, and then
  // nothing has to shrink.
  Shown->SetText("Hello " + std::string(16, 'o'));
  EXPECT_EQ(Shown->PrintedFontSize(), 20);
  Shown->SetMaxLines(2);  // all of it counts for more than its size
  EXPECT_LT(Shown->PrintedFontSize(), 20);
  // At size 20 no line holds "He llo", which is "Hello" plus a blank, so three lines would be
  // needed. Slightly smaller letters make do with the two allowed.
  Shown->SetText("He llo He");
  EXPECT_LT(Shown->PrintedFontSize(), 20);
  EXPECT_GT(Shown->PrintedFontSize(), 14);
}

TEST_F(LabelTest, MarkupAndWhatOnlyLooksLikeIt) {
  // Source and printed text. Only known tags and six or eight hex digits count as markup; a
  // closing tag with nothing open vanishes, and other brackets are printed as they stand.
  const std::pair<const char*, const char*> cases[] = {
      {"[FF0000]red[-] and [00ff0080]green[-]", "red and green"},
      {"[FF0000]never closed", "never closed"},
      {"[s]10[/s] 5[-]", "10 5"},
      {"[CLAN] name [12] [FF00] [GGGGGG]", "[CLAN] name [12] [FF00] [GGGGGG]"},
      {"open [", "open ["},
  };
  for (const auto& [text, printed] : cases) {
    Shown->SetText(text);
    EXPECT_EQ(Shown->PrintedText(), printed);
  }
  const std::string name = "[FF0000]Evil[-] [OK]";
  // The escaped name keeps its brackets in print although it stands inside real markup.
  Shown->SetText("[00FF00]" + UI::EscapeMarkup(name) + "[-]!");
  EXPECT_EQ(Shown->PrintedText(), name + "!");
  Shown->SetMarkupOn(false);
  Shown->SetText("[s]x[/s]");
  EXPECT_EQ(Shown->PrintedText(), "[s]x[/s]");
  Shown->SetMarkupOn(true);
  Shown->SetModifier(LabelModifier::UpperCase);
  Shown->SetText("[ff0000]Привет[-], you");
  EXPECT_EQ(Shown->PrintedText(), "ПРИВЕТ, YOU");
}

TEST_F(LabelTest, NoTextOfOthersBeginsALineOfItsOwn) {
  // Puts forty copies of the blanks between two texts, enough to push the second onto a line of
  // its own if they were kept.
  const auto gap = [](const std::string& blanks) {
    std::string text = "hi";
    for (int i = 0; i < 40; ++i) {
      text += blanks;
    }
    return text + "Bob: no";
  };
  for (const char* blanks :
       {" ", "\n", "\u00A0", "\u2003\u2009", "\u2800", " \u200B", "\u00A0\u2060\u200D", " \uFE0F", "\U000E0041"}) {
    Shown->SetText(UI::EscapeMarkup(gap(blanks)));
    // The limit is 12 bytes: 2 for "hi", 3 for a single wide blank and 7 for the rest. So at most
    // one such blank may survive of the forty.
    EXPECT_LE(Shown->PrintedText().size(), std::string("hi\u2800Bob: no").size()) << blanks;
  }
  // Joiners, variation selectors and single no-break spaces inside real words, emoji and numbers
  // must come through unchanged.
  for (const char* kept : {"می\u200Cخواهم رفت", "👨\u200D👩 👍🏻 ❤️", "10\u00A0000 €", "क्\u200Dष", "a b"}) {
    EXPECT_EQ(UI::EscapeMarkup(kept), kept);
  }
}

TEST_F(LabelTest, EmojiHaveColoursAndWhatChangesThemIsNotDrawn) {
  FontFace face("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  EXPECT_TRUE(face.Draw(U'A', 18).Colours.empty());
  for (const char32_t emoji : {0x1F44D, 0x1F525, 0x1F64F, 0x1F602, 0x2764, 0x2B50}) {
    const GlyphBitmap drawn = face.Draw(emoji, 18);
    EXPECT_FALSE(drawn.Colours.empty()) << static_cast<int>(emoji);
    EXPECT_NEAR(drawn.Height, 21, 2);
    EXPECT_GT(face.Advance(emoji), 0.4f);
  }
  // The skin tone and the variation selector after the heart are left out of the printed text.
  Shown->SetText("👍🏻❤️");
  EXPECT_EQ(Shown->PrintedText(), "👍❤");
}

TEST_F(LabelTest, AnInputShowsAPlaceholderAndLimitsWhatIsTyped) {
  const Ref<TextInput> input = Shown->Owner().Add<TextInput>();
  int changes = 0;
  input->OnChange.Add(&*input, "count", [&] { ++changes; });
  input->SetLabel(Shown);
  input->SetPlaceholder("Name...");
  EXPECT_EQ(Shown->Text(), "Name...");
  EXPECT_EQ(input->Value(), "");
  input->SetCharacterLimit(5);
  input->Focus();
  // The tab is dropped and the limit counts letters, not bytes: five Cyrillic letters take ten
  // bytes in UTF-8.
  input->Type("Имя\tигрока");
  EXPECT_EQ(input->Value(), "Имяиг");
  input->EraseLast();
  EXPECT_EQ(input->Value(), "Имяи");
  // One change for the typing as a whole and one for the erased letter.
  EXPECT_EQ(changes, 2);
  // Passing false sets the value without telling the listeners.
  input->SetValue("x", false);
  EXPECT_EQ(changes, 2);
  input->RemoveFocus();
  EXPECT_EQ(Shown->Text(), "x");
  input->SetKind(InputKind::Password);
  EXPECT_EQ(Shown->Text(), "•");
  input->SetKind(InputKind::Number);
  input->SetValue("");
  // A number takes the leading minus and the digits and drops the letter.
  input->Type("-1a2");
  EXPECT_EQ(input->Value(), "-12");
}

}  // namespace

}  // namespace engine
