#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

namespace engine {

NAMED_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)
NAMED_ENUM(TouchType, Direct, Indirect, Stylus)

// One finger in one frame. Pixels, origin bottom left.
struct Touch {
  int FingerId = 0;
  Vec2 Position;
  Vec2 RawPosition;
  Vec2 Movement;   // since the last frame
  float Time = 0;  // seconds since the last change
  int Taps = 1;
  TouchPhase Phase = TouchPhase::Began;
  TouchType Type = TouchType::Direct;
  float Pressure = 1;
  float Radius = 0;
  float AltitudeAngle = 1.5707963f;
  float AzimuthAngle = 0;
};

// A key is a place on the keyboard, not a letter. Printable ones have the code of the lower-case character that an
// American keyboard has there.
enum class Key : int {
  Backspace = 8,
  Tab = 9,
  Return = 13,
  Escape = 27,  // also the back key
  Space = 32,
  Delete = 127,
  Keypad0 = 256,  // to Keypad9 = 265
  KeypadPeriod = 266,
  KeypadDivide = 267,
  KeypadMultiply = 268,
  KeypadMinus = 269,
  KeypadPlus = 270,
  KeypadEnter = 271,
  Up = 273,
  Down = 274,
  Right = 275,
  Left = 276,
  Insert = 277,
  Home = 278,
  End = 279,
  PageUp = 280,
  PageDown = 281,
  F1 = 282,  // to F12 = 293
  RightShift = 303,
  LeftShift = 304,
  RightCtrl = 305,
  LeftCtrl = 306,
  RightAlt = 307,
  LeftAlt = 308,
  Mouse0 = 323,
  Mouse1 = 324,
  Mouse2 = 325,
};
constexpr Key KeyOf(char character) {
  return static_cast<Key>(character);
}

// Fingers, pointer and keys as they were when this frame began.
class Input {
 public:
  // In the order in which they went down. The left mouse button acts as finger 0; on a screen they count from 1.
  static const std::vector<Touch>& Touches();
  static int TouchCount() { return static_cast<int>(Touches().size()); }
  // Throws OutOfRange.
  static Touch GetTouch(int index);

  // The left mouse button or the first finger.
  static bool PointerDown();
  static bool PointerHeld();
  static bool PointerUp();
  static Vec2 PointerPosition();

  // Went down in this frame, is held, went up in this frame.
  static bool KeyDown(Key key);
  static bool KeyHeld(Key key);
  static bool KeyUp(Key key);

  // "Mouse X", "Mouse Y", "Mouse ScrollWheel", "Horizontal", "Vertical"; others read 0.
  static float Axis(std::string_view name);
  // All axes read 0 for the rest of this frame, and keys that are held move nothing until pressed anew.
  static void ResetAxes();

  // Text typed since the last frame, with '\b' for the erasing key, '\t' for tab, '\n' for return, '\f' and '\v' for
  // these with shift, and '\x1b' for escape.
  static const std::string& TypedText();
  // The word that an input method still forms. It is typed later, maybe as another one.
  static const std::string& UnfinishedText();
  // A widget takes the text: until it no longer does, the keys of the keyboard read as not pressed.
  static void SetWriting(bool writing);
  // Into a widget, or with the keyboard that covers the screen.
  static bool IsWriting();
};

// What the devices report, also for scripts and tests. It shows from the next frame on; a finger that goes down and up
// between two frames shows in two.
class InputQueue {
 public:
  static void FingerDown(int id, const Vec2& position, float pressure = 1);
  static void FingerMoved(int id, const Vec2& position, float pressure = 1);
  static void FingerUp(int id, const Vec2& position);
  static void FingerCancelled(int id);
  static void MouseMoved(const Vec2& position, const Vec2& movement);
  // Button 0 acts as a finger too, unless the cursor is locked.
  static void MouseButton(int button, bool down);
  static void Wheel(float steps);
  static void SetKey(Key key, bool down);
  static void Type(std::string_view text);
  static void SetUnfinished(std::string text);
  // Everything held is let go, as when the window loses the keyboard.
  static void ReleaseAll();
};

}  // namespace engine
