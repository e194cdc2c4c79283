#pragma once

#include <memory>
#include <string>

#include "engine/reflect/Enum.h"

namespace engine {

NAMED_ENUM(KeyboardType, Default, Latin, Digits, Phone, Address)

// The keyboard that covers the screen while a text is entered. Return takes the text; with shift it breaks the line
// where several are allowed. One is open at a time: opening another cancels it, and each opener watches its own.
class TouchKeyboard {
 public:
  static std::shared_ptr<TouchKeyboard> Open(std::string text, KeyboardType type = KeyboardType::Default,
                                             bool autocorrection = false, bool multiline = false, bool secure = false,
                                             bool alert = false, std::string placeholder = {});
  // None when nobody types.
  static std::shared_ptr<TouchKeyboard> Current();

  const std::string& Text() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }
  bool Done() const { return _done; }
  bool WasCancelled() const { return _cancelled; }
  bool Active() const { return !_done && !_cancelled; }
  bool Secure() const { return _secure; }
  const std::string& Placeholder() const { return _placeholder; }

  void Submit();
  void Cancel();

 private:
  friend class Keyboards;
  void Close();

  std::string _text;
  std::string _placeholder;
  KeyboardType _type = KeyboardType::Default;
  bool _multiline = false;
  bool _secure = false;
  bool _done = false;
  bool _cancelled = false;
};

// Where the typed text goes.
class Keyboards {
 public:
  static void Type(const std::string& text);
  // As the erasing key leaves it. What nobody sees, such as the colour of an emoji, goes with the letter before it.
  static std::string WithoutLast(const std::string& text);
};

}  // namespace engine
