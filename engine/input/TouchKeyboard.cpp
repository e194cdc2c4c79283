#include "engine/input/TouchKeyboard.h"

#include "engine/text/Unicode.h"
#include "engine/ui/FontFace.h"

namespace engine {

namespace {

std::shared_ptr<TouchKeyboard>& Open_() {
  static auto& open = *new std::shared_ptr<TouchKeyboard>();
  return open;
}

}  // namespace

std::shared_ptr<TouchKeyboard> TouchKeyboard::Open(std::string text, KeyboardType type, bool, bool multiline,
                                                   bool secure, bool, std::string placeholder) {
  if (const std::shared_ptr<TouchKeyboard> before = Open_()) {
    before->Cancel();
  }
  auto keyboard = std::make_shared<TouchKeyboard>();
  keyboard->_text = std::move(text);
  keyboard->_type = type;
  keyboard->_multiline = multiline;
  keyboard->_secure = secure;
  keyboard->_placeholder = std::move(placeholder);
  Open_() = keyboard;
  return keyboard;
}

std::shared_ptr<TouchKeyboard> TouchKeyboard::Current() {
  return Open_();
}

void TouchKeyboard::Submit() {
  _done = Active() || _done;
  Close();
}

void TouchKeyboard::Cancel() {
  _cancelled = Active() || _cancelled;
  Close();
}

void TouchKeyboard::Close() {
  if (Open_().get() == this) {
    Open_() = nullptr;
  }
}

std::string Keyboards::WithoutLast(const std::string& text) {
  std::size_t last = 0;
  for (std::size_t place = 0; place < text.size();) {
    const std::size_t start = place;
    last = IsInvisible(NextCodePoint(text, place)) ? last : start;
  }
  return text.substr(0, last);
}

void Keyboards::Type(const std::string& text) {
  const std::shared_ptr<TouchKeyboard> keyboard = Open_();
  for (const char c : text) {
    if (keyboard == nullptr || !keyboard->Active()) {
      return;
    }
    if (c == '\b') {
      keyboard->_text = WithoutLast(keyboard->_text);
    } else if (c == '\x1b') {
      keyboard->Cancel();
    } else if (c == '\n' || (c == '\v' && !keyboard->_multiline)) {
      keyboard->Submit();
    } else if (c == '\v') {
      keyboard->_text += '\n';
    } else if (c != '\t' && c != '\f') {
      keyboard->_text += c;
    }
  }
}

}  // namespace engine
