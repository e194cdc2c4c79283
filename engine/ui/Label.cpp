/*
 * Turns a text with markup into lines of coloured quads. ReadText takes the markup out and keeps
 * the letters with their colours and their advances at size 1; Arrange chooses the font size,
 * breaks the lines and, depending on the overflow, sets the widget's size; Draw fetches the glyphs
 * from Ink and places them. A change of text, font, modifier or markup needs ReadText and then
 * Arrange, while size and line limits need just Arrange.
 */
#include "engine/ui/Label.h"

#include "engine/text/Unicode.h"
#include "engine/ui/FontFace.h"
#include "engine/ui/Ink.h"
#include "engine/ui/UIRoot.h"

namespace engine {

REGISTER(Label)

namespace {

// Shrinking stops here; a label whose own font size is smaller keeps that.
constexpr int SMALLEST = 8;

bool IsHex(std::string_view text) {
  return std::all_of(text.begin(), text.end(),
                     [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); });
}

char32_t ToUpper(char32_t letter) {
  if (letter < 0x80) {
    return letter >= 'a' && letter <= 'z' ? letter - 32 : letter;
  }
  std::string text;
  AppendCodePoint(text, letter);
  text = engine::ToUpper(text);
  std::size_t place = 0;
  // Where the upper case is longer than one code point, just the first is kept, as a letter has
  // room for one.
  return text.empty() ? letter : NextCodePoint(text, place);
}

}  // namespace

// Answers the length with both brackets, 8 for "[F2A93B]", or 0 when the bracket is ordinary text.
// The place must lie inside of the text.
std::size_t MarkupLength(std::string_view text, std::size_t place) {
  if (text[place] != '[') {
    return 0;
  }
  // Ten characters hold the longest tag: two brackets and eight digits.
  const std::size_t end = text.substr(place, 10).find(']');
  if (end == std::string_view::npos) {
    return 0;
  }
  const std::string_view inside = text.substr(place + 1, end - 1);
  const bool known =
      inside == "-" || inside == "s" || inside == "/s" || ((inside.size() == 6 || inside.size() == 8) && IsHex(inside));
  return known ? end + 1 : 0;
}

// ---- properties

void Label::SetText(std::string text) {
  if (text != _text) {
    _text = std::move(text);
    ReadText();
    Arrange();
  }
}

void Label::SetFont(const Ref<engine::Font>& font) {
  _font = font;
  // The letters carry advances of the old font, so a new layout alone would not do.
  ReadText();
  Arrange();
}

void Label::SetFontSize(int size) {
  _fontSize = size;
  Arrange();
}

void Label::SetOverflow(LabelOverflow overflow) {
  _overflow = overflow;
  Arrange();
}

void Label::SetModifier(LabelModifier modifier) {
  _modifier = modifier;
  ReadText();
  Arrange();
}

void Label::SetMaxLines(int lines) {
  _maxLines = lines;
  Arrange();
}

void Label::SetMarkupOn(bool on) {
  _markup = on;
  ReadText();
  Arrange();
}

void Label::SetSize(int width, int height) {
  const int before = _width;
  const int heightBefore = _height;
  Widget::SetSize(width, height);
  // Arrange sets the size itself, and the flag keeps that from starting another layout. With Free
  // overflow, a size given from outside gives way to that of the text.
  if (!_arranging && (_width != before || _height != heightBefore)) {
    Arrange();
  }
}

void Label::OnFieldsSet() {
  // Fields are filled without the setters, so letters and lines are made here.
  ReadText();
  Arrange();
  Widget::OnFieldsSet();
}

Ref<engine::Font> Label::UsedFont() const {
  return _font ? _font : engine::Font::Default();
}

std::string Label::PrintedText() const {
  std::string text;
  // Without markup and in the case that is shown, but including lines that the limit cuts off.
  for (const Letter& letter : _letters) {
    AppendCodePoint(text, letter.Code);
  }
  return text;
}

// ---- layout

void Label::ReadText() {
  _letters.clear();
  const Ref<engine::Font> font = UsedFont();
  // A stack: in "[FF0000]a[00FF00]b[-]c" the c is red again. A "[-]" too many does nothing.
  std::vector<std::uint32_t> colours;
  bool struck = false;
  for (std::size_t i = 0; i < _text.size();) {
    if (const std::size_t markup = _markup ? MarkupLength(_text, i) : 0) {
      const std::string_view inside = std::string_view(_text).substr(i + 1, markup - 2);
      if (inside == "-") {
        if (!colours.empty()) {
          colours.pop_back();
        }
      } else if (inside.back() == 's') {
        // Just "s" and "/s" end in this letter, which is no hex digit. Strikes don't nest: one
        // "[/s]" ends them.
        struck = inside.size() == 1;
      } else {
        // MarkupLength has let through nothing but 6 or 8 hex digits here.
        colours.push_back(engine::Colour::FromHex(inside)->Packed());
      }
      i += markup;
      continue;
    }
    const char32_t code = NextCodePoint(_text, i);
    if (!IsInvisible(code)) {
      const char32_t shown = _modifier == LabelModifier::UpperCase ? ToUpper(code) : code;
      // Colour 0 means none, so Draw takes the label's own. The advance is for size 1, so other
      // sizes need no new reading.
      _letters.push_back(
          {shown, colours.empty() ? 0 : colours.back(), struck, shown == '\n' ? 0 : font->Advance(shown, 1)});
    }
  }
}

// Breaks at blanks, else inside of a word. Answers whether all words stayed whole.
bool Label::BreakLines(int size, float width) {
  _lines.clear();
  // Lengths are compared at size 1: a width of 200 at size 20 allows 10. The small extra keeps a
  // text that fits exactly from breaking through rounding.
  const float limit = width / static_cast<float>(size) + 0.001f;
  bool whole = true;
  std::size_t first = 0;
  std::size_t blank = 0;  // behind the last one of this line, 0 = none
  float length = 0;
  float lengthAtBlank = 0;
  for (std::size_t i = 0; i < _letters.size(); ++i) {
    const Letter& letter = _letters[i];
    if (letter.Code == '\n') {
      _lines.push_back({first, i, length});
      first = i + 1;
      blank = 0;
      length = 0;
      continue;
    }
    if (letter.Code == ' ') {
      // A blank never starts a new line itself, so it may stick out on the right. The length
      // before it is kept, since a line that breaks here ends without it.
      lengthAtBlank = length;
      blank = i + 1;
    } else if (length + letter.Advance > limit && i > first) {
      if (blank > first) {
        _lines.push_back({first, blank - 1, lengthAtBlank});
        // What follows the blank moves to the next line. With advances of 1 and a limit of 5, "ab
        // cde" breaks at the e: the first line is "ab" with length 2, and 5 - (2 + 1) = 2 remains
        // for "cd".
        length -= lengthAtBlank + _letters[blank - 1].Advance;
        first = blank;
      } else {
        // Reached when the line has no blank. Its first letter stays even if it is too wide, so no
        // line is left empty.
        whole = false;
        _lines.push_back({first, i, length});
        length = 0;
        first = i;
      }
      blank = 0;
    }
    length += letter.Advance;
  }
  if (!_letters.empty()) {
    // A text that ends with a line break gets an empty last line; one without letters gets none.
    _lines.push_back({first, _letters.size(), length});
  }
  return whole;
}

void Label::Arrange() {
  constexpr float NO_LIMIT = 1e9f;
  const Ref<engine::Font> font = UsedFont();
  const auto measure = [&] {
    // Cut before measuring, so that hidden lines don't add to the size.
    if (_maxLines > 0 && static_cast<int>(_lines.size()) > _maxLines) {
      _lines.resize(static_cast<std::size_t>(_maxLines));
    }
    float width = 0;
    for (const Line& line : _lines) {
      width = std::max(width, line.Width);
    }
    // The small deduction keeps rounding errors from costing a unit: 40.004 becomes 40, not 41.
    _printedSize = {std::ceil(width * static_cast<float>(_printedFontSize) - 0.01f),
                    font->LineHeight(_printedFontSize) * static_cast<float>(_lines.size())};
  };
  // BreakLines divides by it, so it must not be 0.
  _printedFontSize = std::max(1, _fontSize);
  _arranging = true;
  switch (_overflow) {
    case LabelOverflow::Free:
      BreakLines(_printedFontSize, NO_LIMIT);
      measure();
      Widget::SetSize(static_cast<int>(_printedSize.x), static_cast<int>(_printedSize.y));
      break;
    case LabelOverflow::GrowHeight:
      BreakLines(_printedFontSize, static_cast<float>(_width));
      measure();
      Widget::SetSize(_width, static_cast<int>(_printedSize.y));
      break;
    case LabelOverflow::Shrink: {
      const auto fits = [&](bool wordsMayBreak) {
        // A single line isn't broken at the width; the comparison with the width below makes it
        // shrink instead.
        const bool areWordsWhole = BreakLines(_printedFontSize, _maxLines == 1 ? NO_LIMIT : static_cast<float>(_width));
        // Must be asked before measure cuts the surplus lines, or too long a text would seem
        // complete.
        const bool isComplete = _maxLines <= 1 || static_cast<int>(_lines.size()) <= _maxLines;
        measure();
        return (areWordsWhole || wordsMayBreak) && isComplete && _printedSize.x <= static_cast<float>(_width) &&
               _printedSize.y <= static_cast<float>(_height);
      };
      const auto shrink = [&](bool wordsMayBreak) {
        // Each pass starts at the full size and goes down by one: from 24 to 8 these are at most
        // 17 layouts.
        _printedFontSize = std::max(1, _fontSize);
        while (!fits(wordsMayBreak)) {
          if (_printedFontSize <= SMALLEST) {
            return false;
          }
          --_printedFontSize;
        }
        return true;
      };
      // A word that is too long at any size doesn't make the rest tiny.
      if (!shrink(false)) {
        // If this fails as well, the text stays at the last size tried and runs over the edge.
        shrink(true);
      }
      break;
    }
  }
  _arranging = false;
  MarkChanged();
}

// ---- drawing

std::shared_ptr<Image> Label::Picture() const {
  return _letters.empty() ? nullptr : Ink::Picture();
}

void Label::Draw(Quads& out) {
  const Ref<engine::Font> font = UsedFont();
  const float unit = UIRoot::List().empty() ? 1 : UIRoot::List().front()->PixelSize();  // units for a pixel
  // Glyphs are drawn in the pixels of the screen: size 30 at 0.5 units for a pixel asks for 60.
  const int pixels = std::clamp(static_cast<int>(std::lround(static_cast<float>(_printedFontSize) / unit)), 1, 300);
  const float size = static_cast<float>(_printedFontSize);
  const float lineHeight = font->LineHeight(_printedFontSize);
  const Rectangle place = LocalRect();
  const Vec2 pivot = PivotPlace(Pivot());
  // A share of the free width to the left of the line: the values 1, 2 and 3 give 0, 0.5 and 1.
  const float across = _alignment == LabelAlignment::Automatic ? pivot.x : static_cast<float>(_alignment) / 2 - 0.5f;
  // Spreads the free height by the pivot: a text 60 high in a box of 100 with a pivot of 0.5
  // starts 20 below the top.
  float top = place.Top() - (1 - pivot.y) * (place.height - _printedSize.y);
  const std::uint32_t own = _colour.Packed();
  out.OnPixels = true;
  for (const Line& line : _lines) {
    float pen = place.x + across * (place.width - line.Width * size);
    const float base = top - font->Ascent(_printedFontSize);
    for (std::size_t i = line.First; i < line.End; ++i) {
      const Letter& letter = _letters[i];
      std::uint32_t colour = own;
      if (letter.Colour != 0) {  // the label's own alpha goes on counting
        colour = (engine::Colour::FromPacked(letter.Colour) * engine::Colour(1, 1, 1, _colour.a)).Packed();
      }
      // Used up before Ink is asked for anything else, since a full picture drops its glyphs and
      // the reference with them.
      const Ink::Glyph& glyph = Ink::Letter(*font, letter.Code, pixels);
      if (glyph.Width > 0) {
        out.Add({pen + static_cast<float>(glyph.Left) * unit, base + static_cast<float>(glyph.Bottom) * unit,
                 static_cast<float>(glyph.Width) * unit, static_cast<float>(glyph.Height) * unit},
                Ink::Uv(glyph), glyph.HasColours ? engine::Colour(1, 1, 1, _colour.a).Packed() : colour);
      }
      if (letter.Struck) {
        // The middle of the box as a Uv without size: the whole bar takes its colour from one
        // solid spot. It is as wide as the advance, so the bars of neighbours join, also across
        // blanks.
        const Rectangle box = Ink::Uv(Ink::Shape("Box", 24));
        out.Add({pen, base + size * 0.27f, letter.Advance * size, std::max(unit, size / 14)},
                {box.x + box.width / 2, box.y + box.height / 2, 0, 0}, colour);
      }
      pen += letter.Advance * size;
    }
    top -= lineHeight;
  }
  if (_shadow.a > 0) {
    // After the last line, because the shadow is a copy of the corners collected so far.
    AddShadow(out, std::max(unit, size / 16));
  }
}

void Label::AddShadow(Quads& out, float distance) const {
  std::vector<Quads::Corner> shadow = out.Corners;
  for (Quads::Corner& corner : shadow) {
    corner.Position += Vec2(distance, -distance);
    // One colour for the whole shadow, whatever the markup says, fading with the label: 0.5 of a
    // label at 0.5 gives 0.25.
    corner.Colour = _shadow.WithAlpha(_shadow.a * _colour.a).Packed();
  }
  // Put before the letters, so that it is drawn first and lies beneath them.
  out.Corners.insert(out.Corners.begin(), shadow.begin(), shadow.end());
}

}  // namespace engine
