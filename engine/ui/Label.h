#pragma once

#include "engine/ui/Font.h"
#include "engine/ui/Widget.h"

namespace engine {

// Shrink: the letters get smaller until the text fits. GrowHeight: lines are broken at the width, the height follows.
// Free: the size follows the text.
NAMED_ENUM(LabelOverflow, Shrink, GrowHeight, Free)
NAMED_ENUM(LabelModifier, None, UpperCase)
// Automatic: as the pivot says.
NAMED_ENUM(LabelAlignment, Automatic, Left, Center, Right)

// The bytes of the markup that starts at a place of the text; 0 = it is text.
std::size_t MarkupLength(std::string_view text, std::size_t place);

// Shows text. Markup: [RRGGBB] or [RRGGBBAA] starts a colour, [-] ends it, [s]...[/s] strikes through; any other
// bracket is text.
class Label : public Widget {
 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  // None = the default font.
  const Ref<engine::Font>& Font() const { return _font; }
  void SetFont(const Ref<engine::Font>& font);
  int FontSize() const { return _fontSize; }
  void SetFontSize(int size);
  LabelOverflow Overflow() const { return _overflow; }
  void SetOverflow(LabelOverflow overflow);
  LabelModifier Modifier() const { return _modifier; }
  void SetModifier(LabelModifier modifier);
  LabelAlignment Alignment() const { return _alignment; }
  // 0 = no limit.
  int MaxLines() const { return _maxLines; }
  void SetMaxLines(int lines);
  bool MarkupOn() const { return _markup; }
  void SetMarkupOn(bool on);

  // What the text covers, in whole units.
  int PrintedWidth() const { return static_cast<int>(PrintedSize().x); }
  int PrintedHeight() const { return static_cast<int>(PrintedSize().y); }
  Vec2 PrintedSize() const { return _printedSize; }
  // As it is shown: modified and without markup.
  std::string PrintedText() const;
  // The size of the letters after shrinking.
  int PrintedFontSize() const { return _printedFontSize; }

  void SetSize(int width, int height) override;

 protected:
  void Draw(Quads& out) override;
  std::shared_ptr<Image> Picture() const override;
  void OnFieldsSet() override;

 private:
  struct Letter {
    char32_t Code;
    std::uint32_t Colour;  // of the markup; 0 = the label's own
    bool Struck;
    float Advance;  // for a size of 1, as the widths below
  };
  struct Line {
    std::size_t First;
    std::size_t End;
    float Width;
  };
  Ref<engine::Font> UsedFont() const;
  void Arrange();
  void ReadText();
  void AddShadow(Quads& out, float distance) const;
  bool BreakLines(int size, float width);

  std::string _text;
  Ref<engine::Font> _font;
  int _fontSize = 24;
  LabelOverflow _overflow = LabelOverflow::Shrink;
  LabelModifier _modifier = LabelModifier::None;
  LabelAlignment _alignment = LabelAlignment::Automatic;
  int _maxLines = 0;
  bool _markup = true;
  engine::Colour _shadow{0, 0, 0, 0};  // of a second print a little lower

  std::vector<Letter> _letters;
  std::vector<Line> _lines;
  int _printedFontSize = 24;
  Vec2 _printedSize;
  bool _arranging = false;

  COMPONENT(Label, Widget)
  FIELDS(FIELD_AS(_text, "Text"), FIELD_AS(_font, "Font"), FIELD_AS(_fontSize, "FontSize"),
         FIELD_AS(_overflow, "Overflow"), FIELD_AS(_modifier, "Modifier"), FIELD_AS(_alignment, "Alignment"),
         FIELD_AS(_maxLines, "MaxLines"), FIELD_AS(_markup, "MarkupOn"), FIELD_AS(_shadow, "Shadow"))
};

}  // namespace engine
