/*
 * Opens the touch keyboard and looks once a frame whether it is still active, so Open returns at
 * once and the result comes later through the handler.
 */
#include "ui/framework/widgets/NativeKeyboard.h"

namespace GameUI {

REGISTER(NativeKeyboard)

NativeKeyboard& NativeKeyboard::Instance() {
  static engine::Ref<NativeKeyboard> instance;
  // The component ends with its scene and the reference then tests as empty, so the next call
  // creates a new one.
  if (!instance) {
    instance = engine::Object::Create("NativeKeyboard")->Add<NativeKeyboard>();
  }
  return *instance;
}

void NativeKeyboard::Open(std::string text, std::string textPlaceHolder, engine::KeyboardType type, bool multiline,
                          KeyboardProcessed onProcessedHandler) {
  _keyboard =
      engine::TouchKeyboard::Open(std::move(text), type, false, multiline, false, false, std::move(textPlaceHolder));
  StartRoutine(WaitFor(_keyboard, std::move(onProcessedHandler)));
}

engine::Routine NativeKeyboard::WaitFor(std::shared_ptr<engine::TouchKeyboard> keyboard, KeyboardProcessed handler) {
  while (keyboard->Active()) {
    co_await engine::NextFrame();
  }
  // The handler may be empty; it is called for a cancelled input too, with the flag set.
  if (handler) {
    handler(_keyboard->Text(), _keyboard->WasCancelled());
  }
}

}  // namespace GameUI
