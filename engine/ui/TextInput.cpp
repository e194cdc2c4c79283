#include "engine/ui/TextInput.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Touch.h"

namespace engine {

REGISTER(TextInput)

namespace {
Ref<TextInput> focused;
}  // namespace

Ref<TextInput> TextInput::Focused() {
  return focused;
}

bool TextInput::HasFocus() const {
  return focused == this;
}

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
  if (_value.empty() && !HasFocus()) {
    _label->SetColour(Theme::TEXT_DIM);
    _label->SetText(_placeholder);
    return;
  }
  std::string text = _value;
  if (_kind == InputKind::Password) {
    text.clear();
    for (std::size_t place = 0; place < _value.size();) {
      NextCodePoint(_value, place);
      text += "•";
    }
  }
  _label->SetColour(_textColour);
  _label->SetText(text + (_caretShown ? "|" : ""));
}

// ---- focus and keys

void TextInput::Focus() {
  _focusedByClick = Touches::IsClicking();
  if (HasFocus()) {
    return;
  }
  if (focused) {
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
  std::size_t last = 0;
  for (std::size_t place = 0; place < _value.size();) {
    last = place;
    NextCodePoint(_value, place);
  }
  SetValue(_value.substr(0, last));
}

void TextInput::Submit() {
  RemoveFocus();
  OnSubmit();
}

void TextInput::OnFrame() {
  if (!HasFocus()) {
    return;
  }
  const bool caret = std::fmod(Time::UnscaledNow(), 1.0f) < 0.6f;
  if (caret != _caretShown) {
    _caretShown = caret;
    Show();
  }
  if (TouchKeyboard::Current() != nullptr) {
    return;  // that one gets the keys
  }
  std::string typed;
  for (const char c : std::string(Input::TypedText())) {
    if (c != '\b' && c != '\n' && c != '\x1b') {
      typed += c;
      continue;
    }
    Type(std::exchange(typed, {}));
    if (c == '\b') {
      EraseLast();
      continue;
    }
    c == '\n' ? Submit() : RemoveFocus();
    return;
  }
  if (!typed.empty()) {
    Type(typed);
  }
}

void TextInput::OnDisabled() {
  RemoveFocus();
  Component::OnDisabled();
}

void TextInput::OnFieldsSet() {
  Component::OnFieldsSet();
  Show();
}

}  // namespace engine
