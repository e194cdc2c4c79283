#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/input/TouchKeyboard.h"

namespace GameUI {

// Has the player type a text on the keyboard that covers the screen. Ends with the scene.
class NativeKeyboard : public engine::Component {
 public:
  using KeyboardProcessed = std::function<void(const std::string& text, bool wasCanceled)>;

  static NativeKeyboard& Instance();
  // The handler hears once that keyboard is closed.
  void Open(std::string text, std::string textPlaceHolder, engine::KeyboardType type, bool multiline,
            KeyboardProcessed onProcessedHandler);

 private:
  engine::Routine WaitFor(std::shared_ptr<engine::TouchKeyboard> keyboard, KeyboardProcessed handler);

  std::shared_ptr<engine::TouchKeyboard> _keyboard;  // opened last

  COMPONENT(NativeKeyboard, engine::Component)
  FIELDS()
};

}  // namespace GameUI
