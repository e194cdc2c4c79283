/*
 * Edits a value with the typed text of each frame and shows it on a label, with a placeholder,
 * dots for a password and a blinking caret. One focus is shared by all fields: the field that has
 * it takes the typed text in OnFrame, splits it at control characters and sends the pieces through
 * Type or EraseLast to SetValue. Changes of the value, the look or the focus end in Show, which
 * fills the label.
 */
#include "engine/ui/TextInput.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/SdlEvents.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/render/Camera.h"
#include "engine/text/Unicode.h"
#include "engine/ui/EventCamera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Touch.h"

namespace engine {

REGISTER(TextInput)

namespace {
Ref<TextInput> focused;
std::string unfinished;  // as that one shows it

void PlaceInputMethodAt(const Widget& field) {
  for (const Ref<EventCamera>& events : EventCamera::FromTop()) {
    if (events->Owner().Root() == field.Owner().Root()) {  // each interface has its own
      const std::array<Vec3, 4> corners = field.WorldCorners();
      const Vec2 low(events->Camera()->WorldToScreen(corners[0]));
      const Vec2 size = Vec2(events->Camera()->WorldToScreen(corners[2])) - low;
      return PlaceInputMethod({low.x, low.y, size.x, size.y});
    }
  }
}

}  // namespace

Ref<TextInput> TextInput::Focused() {
  return focused;
}

bool TextInput::HasFocus() const {
  return focused == this;
}

// The cut comes before the comparison, so typing into a full field is no change: with a limit of
// 3, "abc" plus "d" is cut back to "abc" and OnChange stays silent. The label is filled before
// OnChange runs.
void TextInput::SetValue(std::string text, bool notify) {
  if (_characterLimit > 0) {
    text = Cut16(text, static_cast<std::size_t>(_characterLimit));
  }
  if (text == _value) {
    Show();
    return;
  }
  _value = std::move(text);
  Show();
  if (notify) {
    OnChange();
  }
}

void TextInput::SetPlaceholder(std::string text) {
  _placeholder = std::move(text);
  Show();
}

void TextInput::SetCharacterLimit(int limit) {
  _characterLimit = limit;
  SetValue(_value);
}

void TextInput::SetKind(InputKind kind) {
  _kind = kind;
  Show();
}

void TextInput::SetLabel(const Ref<engine::Label>& label) {
  _label = label;
  Show();
}

void TextInput::SetTextColour(const Colour& colour) {
  _textColour = colour;
  Show();
}

void TextInput::Show() {
  if (!_label) {
    return;
  }
  _label->SetMarkupOn(false);
  _room = _label->Width();
  if (_value.empty() && !HasFocus()) {
    _label->SetColour(Theme::TEXT_DIM);
    _label->SetText(_placeholder);
    return;
  }
  std::string text = _value + (HasFocus() ? unfinished : "");
  if (_kind == InputKind::Password) {
    const std::string secret = std::exchange(text, {});
    for (std::size_t place = 0; place < secret.size();) {
      NextCodePoint(secret, place);
      text += "•";
    }
  }
  _label->SetColour(_textColour);
  _label->SetText(PartOf(text) + (_caretShown ? "|" : ""));
}

std::string TextInput::PartOf(const std::string& text) const {
  if (_label->MaxLines() != 1) {
    return text;
  }
  const Ref<Font> font = _label->Font() ? _label->Font() : Font::Default();
  const auto widthOf = [&](char32_t letter) {
    return font->Advance(letter, 1) * static_cast<float>(_label->FontSize());
  };
  // Entry i belongs to the first i letters: where they end in bytes and how wide they are. The
  // leading 0 covers the empty text, and cutting only at these ends never splits a letter's bytes.
  std::vector<std::size_t> ends{0};
  std::vector<float> widths{0};  // up to these
  for (std::size_t place = 0; place < text.size();) {
    const char32_t letter = NextCodePoint(text, place);
    ends.push_back(place);
    widths.push_back(widths.back() + widthOf(letter));
  }
  const float room = std::max(0.0f, static_cast<float>(_room) - (HasFocus() ? widthOf('|') : 0));
  if (HasFocus()) {
    // Drops as few letters from the start as will do. Five letters of 10 and a room of 25: the
    // first width of at least 50 - 25 is 30, so three go and two stay.
    const auto first = std::ranges::lower_bound(widths, widths.back() - room);
    return text.substr(ends[static_cast<std::size_t>(first - widths.begin())]);
  }
  // The same five letters keep the first two. Room is never negative, so the 0 at the front always
  // fits.
  const auto last = std::ranges::upper_bound(widths, room) - 1;
  return text.substr(0, ends[static_cast<std::size_t>(last - widths.begin())]);
}

// ---- focus and keys

void TextInput::Focus() {
  // Noted even when the field already has the focus, since this click still reaches OnOtherClicked
  // after it.
  _focusedByClick = Touches::IsClicking();
  if (HasFocus()) {
    return;
  }
  if (focused) {
    // Must come before the lines below, as it clears the shared focus and switches writing off.
    focused->RemoveFocus();
  }
  focused = Ref<TextInput>(this);
  _caretShown = true;
  Input::SetWriting(true);
  Touches::OnAnyClick().Add(this, &TextInput::OnOtherClicked);
  Show();
}

void TextInput::RemoveFocus() {
  if (HasFocus()) {
    focused = nullptr;
    _caretShown = false;
    Input::SetWriting(false);
    Touches::OnAnyClick().Remove(this, &TextInput::OnOtherClicked);
    Show();
  }
}

void TextInput::OnOtherClicked(Ref<Object> object) {
  // The flag holds for one click only: the one that gave the focus, perhaps on a button elsewhere,
  // is let pass, and the next one beside the field ends the writing.
  if (!std::exchange(_focusedByClick, false) && !(object == &Owner())) {
    RemoveFocus();
  }
}

void TextInput::Type(std::string_view text) {
  std::string value = _value;
  for (const char c : text) {
    const bool fits = _kind != InputKind::Number || (c >= '0' && c <= '9') || c == '.' || c == '-';
    if (static_cast<unsigned char>(c) >= ' ' && fits) {
      value += c;
    }
  }
  SetValue(std::move(value));
}

void TextInput::EraseLast() {
  SetValue(Keyboards::WithoutLast(_value));
}

void TextInput::Submit() {
  // The focus goes first, so a handler of OnSubmit can give it to another field and that one keeps
  // it.
  RemoveFocus();
  OnSubmit();
}

void TextInput::OnFrame() {
  if (_label && _label->Width() != _room) {
    Show();
  }
  if (!HasFocus()) {
    return;
  }
  const bool caret = std::fmod(Time::UnscaledNow(), 1.0f) < 0.6f;
  if (caret != _caretShown || unfinished != Input::UnfinishedText()) {
    _caretShown = caret;
    unfinished = Input::UnfinishedText();
    Show();
    if (_label) {
      PlaceInputMethodAt(*_label);
    }
  }
  if (TouchKeyboard::Current() != nullptr) {
    return;  // that one gets the keys
  }
  // A field that gets the focus meanwhile goes on with the rest; it must not take all once more.
  static int taken = -1;
  if (std::exchange(taken, Time::FrameCount()) != Time::FrameCount()) {
    Take(Input::TypedText());
  }
}

// Works off the text up to the first control character, then hands on the rest: "ab\tc" writes
// "ab" here and "c" into the next field. After an escape, or a return that leaves no field
// focused, the rest is dropped.
void TextInput::Take(std::string typed) {
  const std::size_t end = std::min(typed.find_first_of("\b\t\f\n\x1b"), typed.size());
  if (end > 0) {
    Type(typed.substr(0, end));
  }
  if (end == typed.size()) {
    return;
  }
  const std::string rest = typed.substr(end + 1);
  switch (typed[end]) {
    case '\b':
      EraseLast();
      return Take(rest);
    case '\t':
    case '\f': {
      const Ref<TextInput> next = Neighbour(typed[end] == '\t');
      next->Focus();
      return next->Take(rest);
    }
    case '\n':
      Submit();
      if (focused) {
        focused->Take(rest);
      }
      return;
    default:
      return RemoveFocus();
  }
}

// Of the same panel, as they stand in the hierarchy; after the last comes the first.
Ref<TextInput> TextInput::Neighbour(bool after) {
  const Ref<Panel> panel = GetInParents<Panel>();
  auto fields = panel ? panel->GetAllInDescendants<TextInput>() : std::vector<Ref<TextInput>>();
  if (!after) {
    std::ranges::reverse(fields);
  }
  const auto own = std::find(fields.begin(), fields.end(), this);
  return own == fields.end() ? Ref<TextInput>(this) : own + 1 == fields.end() ? fields.front() : own[1];
}

void TextInput::OnEnabled() {
  Component::OnEnabled();
  if (_focusesWhenShown) {
    Focus();
  }
}

void TextInput::OnDisabled() {
  // Otherwise the shared focus would stay on a disabled field, with writing still switched on.
  RemoveFocus();
  Component::OnDisabled();
}

void TextInput::OnFieldsSet() {
  Component::OnFieldsSet();
  Show();
}

}  // namespace engine
