#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Error.h"
#include "engine/input/Input.h"

namespace client {

struct StepFailed : engine::Error {
  using Error::Error;
};

// Plays as a person does, through the engine's input. Each step runs the frames that it takes, and throws StepFailed
// when it can't be done. Things are told as Sight says; ways are pixels, to the right and up; seconds are the game's.
class AutoPlayer {
 public:
  // How long it waits for what it wants to touch or see.
  static constexpr float PATIENCE = 10;

  explicit AutoPlayer(std::function<void()> runFrame) : _runFrame(std::move(runFrame)) {}

  // ---- fingers; they fail on what stays hidden, covered or disabled
  void Tap(std::string_view what);
  void Drag(std::string_view what, const engine::Vec2& way, float seconds = 0.3f);
  // A finger stays there, beside any others, until it is lifted.
  void Press(std::string_view what);
  void Slide(std::string_view what, const engine::Vec2& way, float seconds = 0.3f);
  void Lift(std::string_view what);
  // Takes the shortest way through results, news and offers, until the lobby has been free for a moment.
  void GoToLobby(float seconds = 12 * PATIENCE);
  // Drags the list that holds it until it is in view.
  void ScrollTo(std::string_view what);

  // ---- keyboard and mouse; keys are "w", "space", "escape", "shift", "up", "mouse0" and so on, several with blanks
  void Type(std::string_view text);
  void Hold(std::string_view keys, float seconds = 0);
  void SetKeys(std::string_view keys, bool down);
  void MoveMouse(const engine::Vec2& way, float seconds = 0.2f);

  // ---- eyes
  static bool Sees(std::string_view what);
  // Whether a finger would reach it now.
  static bool CanTap(std::string_view what);
  // All its texts, once it is seen.
  std::string Read(std::string_view what);
  void Wait(float seconds);
  void WaitFor(std::string_view what, float seconds = PATIENCE);
  void WaitForText(std::string_view what, const std::string& text);
  void WaitUntilGone(std::string_view what, float seconds = PATIENCE);
  void WaitForScene(std::string_view name, float seconds = 6 * PATIENCE);
  // The description ends the message "Waited in vain until ...".
  void WaitUntil(const std::function<bool()>& holds, std::string_view description, float seconds = PATIENCE);
  // As PNG. Needs no display; takes a frame.
  void Screenshot(const std::string& file);

 private:
  struct Finger {
    int Id;
    engine::Vec2 Pixel;
  };
  void RunFrames(int count);
  bool Await(const std::function<bool()>& holds, float seconds);
  engine::Vec2 Reach(std::string_view what);
  Finger& FingerOn(std::string_view what);
  // Calls the function in each frame with the part of the whole that falls to it.
  void Spread(float seconds, const std::function<void(float)>& step);

  std::function<void()> _runFrame;
  std::map<std::string, Finger, std::less<>> _fingers;
  int _lastFinger = 0;
};

}  // namespace client
