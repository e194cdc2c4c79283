#include "engine/input/SdlEvents.h"

#include <SDL.h>

#include <map>

#include "engine/core/App.h"
#include "engine/input/Input.h"

namespace engine {

namespace {

// A key is its place, whatever it prints: another language moves none, and lets go none that is held. The printable
// ones are named as an American keyboard prints them.
constexpr std::string_view PRINTABLE = "abcdefghijklmnopqrstuvwxyz1234567890\r\x1b\b\t -=[]\\#;'`,./";
constexpr std::array<std::pair<SDL_Scancode, Key>, 24> OTHERS{{
    {SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_INSERT, Key::Insert},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RCTRL, Key::RightCtrl},
    {SDL_SCANCODE_LCTRL, Key::LeftCtrl},
    {SDL_SCANCODE_RALT, Key::RightAlt},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_KP_0, Key::Keypad0},
    {SDL_SCANCODE_KP_PERIOD, Key::KeypadPeriod},
    {SDL_SCANCODE_KP_DIVIDE, Key::KeypadDivide},
    {SDL_SCANCODE_KP_MULTIPLY, Key::KeypadMultiply},
    {SDL_SCANCODE_KP_MINUS, Key::KeypadMinus},
    {SDL_SCANCODE_KP_PLUS, Key::KeypadPlus},
    {SDL_SCANCODE_KP_ENTER, Key::KeypadEnter},
}};

// None for keys that nobody asks for.
int CodeOf(SDL_Scancode place) {
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_SLASH) {
    return PRINTABLE[static_cast<std::size_t>(place - SDL_SCANCODE_A)];
  }
  if (place >= SDL_SCANCODE_F1 && place <= SDL_SCANCODE_F12) {
    return static_cast<int>(Key::F1) + place - SDL_SCANCODE_F1;
  }
  if (place >= SDL_SCANCODE_KP_1 && place <= SDL_SCANCODE_KP_9) {
    return static_cast<int>(Key::Keypad0) + 1 + place - SDL_SCANCODE_KP_1;
  }
  for (const auto& [other, key] : OTHERS) {
    if (other == place) {
      return static_cast<int>(key);
    }
  }
  return 0;
}

// The window counts from the top, maybe in points of several pixels.
struct Scale {
  float Across = 1;
  float Up = 1;

  explicit Scale(Uint32 windowId) {
    int width = 0;
    int height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) {
      SDL_GetWindowSize(window, &width, &height);
    }
    if (width > 0 && height > 0) {
      Across = static_cast<float>(App::ScreenWidth()) / static_cast<float>(width);
      Up = static_cast<float>(App::ScreenHeight()) / static_cast<float>(height);
    }
  }
  Vec2 Place(int x, int y) const {
    return {(static_cast<float>(x) + 0.5f) * Across,
            static_cast<float>(App::ScreenHeight()) - (static_cast<float>(y) + 0.5f) * Up};
  }
  Vec2 Movement(int x, int y) const { return {static_cast<float>(x) * Across, -static_cast<float>(y) * Up}; }
};

// Small numbers from 1 on, while a finger is down.
int FingerOf(SDL_FingerID finger, bool ends) {
  static auto& fingers = *new std::map<SDL_FingerID, int>();
  const auto known = fingers.find(finger);
  if (known != fingers.end()) {
    const int id = known->second;
    if (ends) {
      fingers.erase(known);
    }
    return id;
  }
  int id = 1;
  const auto isTaken = [&id](const auto& other) { return other.second == id; };
  while (std::any_of(fingers.begin(), fingers.end(), isTaken)) {
    ++id;
  }
  fingers[finger] = id;
  return id;
}

// What a key types that is no letter.
std::string_view ControlOf(const SDL_Keysym& key) {
  const bool shift = (key.mod & KMOD_SHIFT) != 0;
  switch (key.sym) {
    case SDLK_BACKSPACE:
      return "\b";
    case SDLK_TAB:
      return shift ? "\f" : "\t";
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return shift ? "\v" : "\n";
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return "\x1b";
    default:
      return {};
  }
}

// The last key's. It waits for the next key, or for the end of what the system reports: an input method tells the word
// that the key ends only after the key.
std::string_view control;

void TypeControl() {
  InputQueue::Type(std::exchange(control, {}));
}

// Not every desktop has a key of its own for it.
void SwitchFullScreen(Uint32 windowId) {
  SDL_Window* window = SDL_GetWindowFromID(windowId);
  const bool isFull = (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0;
  SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void HandleKey(const SDL_KeyboardEvent& event) {
  const bool down = event.type == SDL_KEYDOWN;
  if (down && event.repeat == 0 && event.keysym.scancode == SDL_SCANCODE_F11) {
    SwitchFullScreen(event.windowID);
  }
  const int key = CodeOf(event.keysym.scancode);
  if (key != 0) {
    InputQueue::SetKey(static_cast<Key>(key), down);
  }
  if (down) {
    TypeControl();
    control = ControlOf(event.keysym);
  }
}

void HandleWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
      int width = event.data1;
      int height = event.data2;
      SDL_GL_GetDrawableSize(SDL_GetWindowFromID(event.windowID), &width, &height);
      return App::SetScreen(width, height);
    }
    case SDL_WINDOWEVENT_MINIMIZED:
      return App::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
      return App::SetPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return App::SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      InputQueue::ReleaseAll();
      return App::SetFocused(false);
    default:
      return;
  }
}

void HandleFinger(const SDL_TouchFingerEvent& event) {
  const Vec2 position(event.x * static_cast<float>(App::ScreenWidth()),
                      (1 - event.y) * static_cast<float>(App::ScreenHeight()));
  const int id = FingerOf(event.fingerId, event.type == SDL_FINGERUP);
  if (event.type == SDL_FINGERDOWN) {
    InputQueue::FingerDown(id, position, event.pressure);
  } else if (event.type == SDL_FINGERUP) {
    InputQueue::FingerUp(id, position);
  } else {
    InputQueue::FingerMoved(id, position, event.pressure);
  }
}

int ButtonOf(Uint8 button) {
  return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : 2;
}

void HandleWord(const std::string& unfinished) {
  if (Input::UnfinishedText().empty() && !unfinished.empty()) {
    InputQueue::ReleaseAll();  // the input method may keep to itself that a key goes up
  }
  InputQueue::SetUnfinished(unfinished);
}

// Who clicks has written his word. Not every input method sees that by itself.
void EndWord() {
  if (!Input::UnfinishedText().empty()) {
    SDL_StopTextInput();
    SDL_StartTextInput();
  }
}

void Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      return App::Quit();
    case SDL_WINDOWEVENT:
      return HandleWindow(event.window);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return HandleKey(event.key);
    case SDL_TEXTEDITING:
      return HandleWord(event.edit.text);
    case SDL_TEXTINPUT:
      return InputQueue::Type(event.text.text);
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID) {
        const Scale scale(event.motion.windowID);
        InputQueue::MouseMoved(scale.Place(event.motion.x, event.motion.y),
                               scale.Movement(event.motion.xrel, event.motion.yrel));
      }
      return;
    case SDL_MOUSEBUTTONDOWN:
      EndWord();
      [[fallthrough]];
    case SDL_MOUSEBUTTONUP:
      if (event.button.which != SDL_TOUCH_MOUSEID) {
        InputQueue::MouseMoved(Scale(event.button.windowID).Place(event.button.x, event.button.y), {});
        InputQueue::MouseButton(ButtonOf(event.button.button), event.type == SDL_MOUSEBUTTONDOWN);
      }
      return;
    case SDL_MOUSEWHEEL:
      return InputQueue::Wheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION:
      return HandleFinger(event.tfinger);
    default:
      return;
  }
}

void ShowCursor() {
  if ((SDL_GetRelativeMouseMode() == SDL_TRUE) != App::CursorLocked()) {
    SDL_SetRelativeMouseMode(App::CursorLocked() ? SDL_TRUE : SDL_FALSE);
  }
  if ((SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE) != App::CursorVisible()) {
    SDL_ShowCursor(App::CursorVisible() ? SDL_ENABLE : SDL_DISABLE);
  }
}

// Otherwise an input method takes the letters that he plays with. What is pressed since the last frame counts already.
void TakeTextWhileWriting() {
  if ((SDL_IsTextInputActive() == SDL_TRUE) != Input::IsWriting()) {
    Input::IsWriting() ? SDL_StartTextInput() : SDL_StopTextInput();
    InputQueue::SetUnfinished({});
  }
}

}  // namespace

void PumpSdlEvents() {
  if (SDL_WasInit(SDL_INIT_VIDEO) == 0) {
    return;
  }
  TakeTextWhileWriting();
  SDL_Event event;
  while (SDL_PollEvent(&event) != 0) {
    Handle(event);
  }
  TypeControl();
  ShowCursor();
}

void PlaceInputMethod(const Rectangle& field) {
  if (SDL_Window* window = SDL_GetKeyboardFocus()) {
    const Scale scale(SDL_GetWindowID(window));
    const float top = static_cast<float>(App::ScreenHeight()) - field.Top();
    const SDL_Rect place{static_cast<int>(field.x / scale.Across), static_cast<int>(top / scale.Up),
                         static_cast<int>(field.width / scale.Across), static_cast<int>(field.height / scale.Up)};
    SDL_SetTextInputRect(&place);
  }
}

}  // namespace engine
