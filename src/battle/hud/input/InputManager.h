#pragma once

#include "engine/core/Object.h"
#include "engine/core/OrderedMap.h"
#include "engine/input/Input.h"

// A finger on the screen, and where it went down.
class TouchInstance {
 public:
  TouchInstance() = default;
  explicit TouchInstance(const engine::Touch& began);

  engine::Vec2 StartPosition() const { return _startPosition; }
  // What it went down on; may be none.
  const engine::Ref<engine::Object>& Pressed() const { return _pressed; }
  // An empty report until the finger has moved or rested.
  const engine::Touch& Touch() const { return _touch; }
  void Update(const engine::Touch& touch) { _touch = touch; }

 private:
  engine::Vec2 _startPosition;
  engine::Ref<engine::Object> _pressed;
  engine::Touch _touch;
};

// Remembers the fingers, so that looking and moving can tell theirs by where they began.
class InputManager : public engine::Component {
 public:
  // By finger id, oldest first.
  const engine::OrderedMap<int, TouchInstance>& Touches() const { return _touches; }

  void UpdateTouches();
  // A finger that is down now counts again once it was lifted.
  void ClearTouches() { _touches.clear(); }

 private:
  void TryAddTouch(const engine::Touch& touch);
  void TryUpdateTouch(const engine::Touch& touch);

  engine::OrderedMap<int, TouchInstance> _touches;

  COMPONENT(InputManager, engine::Component)
  FIELDS()
};

// Marks an object that takes the input of a desktop. The game itself doesn't use it: DeskControls does the job.
class PCBattleInputController : public engine::Component {
  COMPONENT(PCBattleInputController, engine::Component)
  FIELDS()
};
