#include "engine/input/Input.h"

#include <deque>
#include <functional>
#include <map>
#include <set>

#include "engine/core/App.h"
#include "engine/core/Error.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/input/SdlEvents.h"
#include "engine/input/TouchKeyboard.h"

namespace engine {

namespace {

constexpr int MOUSE_FINGER = 0;
constexpr float MOUSE_SPEED = 0.05f;  // of an axis, for a pixel
constexpr float DOUBLE_TAP_SECONDS = 0.3f;
constexpr float DOUBLE_TAP_PIXELS = 40;

// Something a device reported. Target tells which finger or key it is about: one that has already gone down or up in
// this frame waits for the next, so that no press is ever lost.
struct Report {
  int Target;
  bool Switches;
  std::function<void()> Apply;
};

struct KeyState {
  bool Held = false;
  bool HeldAtLast = false;  // with what still waits
  int DownFrame = -1;
  int UpFrame = -1;
  bool MovesNothing = false;  // since the axes were reset
};

struct Tap {
  Vec2 Position;
  float Time = -1;
  int Count = 0;
};

struct State {
  std::deque<Report> Queue;
  std::vector<Touch> Touches;
  std::map<int, KeyState> Keys;
  Vec2 Pointer;
  Vec2 PointerAtLast;  // with what still waits
  Vec2 Movement;
  float Wheel = 0;
  std::string Typed;
  std::string TypedNext;
  std::string Unfinished;
  int AxesResetFrame = -1;
  bool Writing = false;       // into a widget
  bool KeysWereText = false;  // when they were sampled last
  Tap LastTap;
};
State& Now() {
  static auto& state = *new State();
  return state;
}

constexpr int FINGERS = 10000;  // Report::Target of finger 0, beyond all keys
constexpr int NOTHING = -1;

Touch* FindTouch(int id) {
  std::vector<Touch>& touches = Now().Touches;
  const auto found = std::find_if(touches.begin(), touches.end(), [id](const Touch& t) {
    return t.FingerId == id && t.Phase != TouchPhase::Ended && t.Phase != TouchPhase::Cancelled;
  });
  return found == touches.end() ? nullptr : &*found;
}

void Begin(int id, const Vec2& position, float pressure) {
  if (FindTouch(id) != nullptr) {
    return;
  }
  Tap& tap = Now().LastTap;
  const float now = Time::UnscaledNow();
  const bool again =
      tap.Time >= 0 && now - tap.Time <= DOUBLE_TAP_SECONDS && Distance(tap.Position, position) <= DOUBLE_TAP_PIXELS;
  tap = {position, now, again ? tap.Count + 1 : 1};
  Touch touch;
  touch.FingerId = id;
  touch.Position = touch.RawPosition = position;
  touch.Pressure = pressure;
  touch.Taps = tap.Count;
  Now().Touches.push_back(touch);
}

void Move(int id, const Vec2& position, float pressure) {
  if (Touch* touch = FindTouch(id)) {
    touch->Movement += position - touch->Position;
    touch->Position = touch->RawPosition = position;
    touch->Pressure = pressure;
    if (touch->Phase == TouchPhase::Stationary && touch->Movement.SquaredLength() > 0) {
      touch->Phase = TouchPhase::Moved;
    }
  }
}

void Finish(int id, TouchPhase phase) {
  if (Touch* touch = FindTouch(id)) {
    touch->Phase = phase;
  }
}

void Switch(int key, bool down) {
  KeyState& state = Now().Keys[key];
  if (state.Held != down) {
    state.Held = down;
    (down ? state.DownFrame : state.UpFrame) = Time::FrameCount();
    state.MovesNothing = false;
  }
}

void Sample() {
  PumpSdlEvents();
  State& state = Now();
  state.KeysWereText = Input::IsWriting();
  std::erase_if(state.Touches, [](const Touch& touch) {
    return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled;
  });
  for (Touch& touch : state.Touches) {
    touch.Phase = TouchPhase::Stationary;
    touch.Movement = {};
    touch.Time = Time::UnscaledFrame();
  }
  state.Movement = {};
  state.Wheel = 0;
  state.Typed = std::exchange(state.TypedNext, {});

  std::set<int> switched;
  std::deque<Report> later;
  for (Report& report : std::exchange(state.Queue, {})) {
    if (switched.contains(report.Target)) {
      later.push_back(std::move(report));
      continue;
    }
    report.Apply();
    if (report.Switches) {
      switched.insert(report.Target);
    }
  }
  state.Queue.insert(state.Queue.begin(), std::make_move_iterator(later.begin()), std::make_move_iterator(later.end()));
  Keyboards::Type(state.Typed);
}

const FrameHook HOOK(Frame::Stage::Input, Sample);

void Add(int target, bool switches, std::function<void()> apply) {
  Now().Queue.push_back({target, switches, std::move(apply)});
}

// One report, so that key and finger change in the same frame.
void AddButton(int button, bool down, TouchPhase end) {
  const int key = static_cast<int>(Key::Mouse0) + button;
  const bool acts = button == 0;
  Now().Keys[key].HeldAtLast = down;
  Add(acts ? FINGERS + MOUSE_FINGER : key, true, [=, position = Now().PointerAtLast] {
    Switch(key, down);
    if (acts && !down) {
      Finish(MOUSE_FINGER, end);
    } else if (acts && !App::CursorLocked()) {
      Begin(MOUSE_FINGER, position, 1);
    }
  });
}

// Who writes a text doesn't walk about, and the key that ends it does nothing else.
const KeyState& StateOf(Key key) {
  static const KeyState none;
  const auto found = Now().Keys.find(static_cast<int>(key));
  const bool writes = (Now().Writing || Now().KeysWereText) && key < Key::Mouse0;
  return found == Now().Keys.end() || writes ? none : found->second;
}

float Direction(std::initializer_list<Key> positive, std::initializer_list<Key> negative) {
  const auto pressed = [](Key key) { return StateOf(key).Held && !StateOf(key).MovesNothing; };
  return static_cast<float>(std::any_of(positive.begin(), positive.end(), pressed)) -
         static_cast<float>(std::any_of(negative.begin(), negative.end(), pressed));
}

}  // namespace

const std::vector<Touch>& Input::Touches() {
  return Now().Touches;
}

Touch Input::GetTouch(int index) {
  if (index < 0 || index >= TouchCount()) {
    throw OutOfRange("There is no such touch");
  }
  return Now().Touches[static_cast<std::size_t>(index)];
}

bool Input::PointerDown() {
  return !Now().Touches.empty() && Now().Touches.front().Phase == TouchPhase::Began;
}

bool Input::PointerHeld() {
  return !Now().Touches.empty() && !PointerUp() && Now().Touches.front().Phase != TouchPhase::Cancelled;
}

bool Input::PointerUp() {
  return !Now().Touches.empty() && Now().Touches.front().Phase == TouchPhase::Ended;
}

Vec2 Input::PointerPosition() {
  return Now().Touches.empty() ? Now().Pointer : Now().Touches.front().Position;
}

bool Input::KeyDown(Key key) {
  return StateOf(key).DownFrame == Time::FrameCount();
}
bool Input::KeyHeld(Key key) {
  return StateOf(key).Held;
}
bool Input::KeyUp(Key key) {
  return StateOf(key).UpFrame == Time::FrameCount();
}

float Input::Axis(std::string_view name) {
  if (Now().AxesResetFrame == Time::FrameCount()) {
    return 0;
  }
  if (name == "Mouse X") {
    return Now().Movement.x * MOUSE_SPEED;
  }
  if (name == "Mouse Y") {
    return Now().Movement.y * MOUSE_SPEED;
  }
  if (name == "Mouse ScrollWheel") {
    return Now().Wheel;
  }
  if (name == "Horizontal") {
    return Direction({KeyOf('d'), Key::Right}, {KeyOf('a'), Key::Left});
  }
  if (name == "Vertical") {
    return Direction({KeyOf('w'), Key::Up}, {KeyOf('s'), Key::Down});
  }
  return 0;
}

void Input::ResetAxes() {
  Now().AxesResetFrame = Time::FrameCount();
  for (auto& [key, state] : Now().Keys) {
    state.MovesNothing = state.Held;
  }
}

const std::string& Input::TypedText() {
  return Now().Typed;
}

const std::string& Input::UnfinishedText() {
  return Now().Unfinished;
}

void Input::SetWriting(bool writing) {
  Now().Writing = writing;
}

bool Input::IsWriting() {
  return Now().Writing || TouchKeyboard::Current() != nullptr;
}

void InputQueue::FingerDown(int id, const Vec2& position, float pressure) {
  Add(FINGERS + id, true, [=] { Begin(id, position, pressure); });
}

void InputQueue::FingerMoved(int id, const Vec2& position, float pressure) {
  Add(FINGERS + id, false, [=] { Move(id, position, pressure); });
}

void InputQueue::FingerUp(int id, const Vec2& position) {
  Add(FINGERS + id, true, [=] {
    Move(id, position, 0);
    Finish(id, TouchPhase::Ended);
  });
}

void InputQueue::FingerCancelled(int id) {
  Add(FINGERS + id, true, [=] { Finish(id, TouchPhase::Cancelled); });
}

void InputQueue::MouseMoved(const Vec2& position, const Vec2& movement) {
  Now().PointerAtLast = position;
  Add(NOTHING, false, [=] {
    Now().Pointer = position;
    Now().Movement += movement;
  });
  FingerMoved(MOUSE_FINGER, position);
}

void InputQueue::MouseButton(int button, bool down) {
  AddButton(button, down, TouchPhase::Ended);
}

void InputQueue::Wheel(float steps) {
  Add(NOTHING, false, [=] { Now().Wheel += steps; });
}

void InputQueue::SetKey(Key key, bool down) {
  const int code = static_cast<int>(key);
  // One that is held is reported again and again, and each report would put off the next by a frame.
  if (std::exchange(Now().Keys[code].HeldAtLast, down) != down) {
    Add(code, true, [=] { Switch(code, down); });
  }
}

void InputQueue::Type(std::string_view text) {
  Now().TypedNext += text;
}

void InputQueue::SetUnfinished(std::string text) {
  Now().Unfinished = std::move(text);
}

void InputQueue::ReleaseAll() {
  for (const auto& [key, state] : Now().Keys) {
    if (const int button = key - static_cast<int>(Key::Mouse0); state.HeldAtLast) {
      // The player didn't let go of the button, so that is no click.
      button < 0 ? SetKey(static_cast<Key>(key), false) : AddButton(button, false, TouchPhase::Cancelled);
    }
  }
  for (const Touch& touch : Now().Touches) {
    FingerCancelled(touch.FingerId);
  }
}

}  // namespace engine
