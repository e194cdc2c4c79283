#pragma once

#include "engine/math/Vectors.h"
#include "engine/reflect/CallList.h"
#include "engine/ui/TouchArea.h"

namespace engine {

// Hears the touches of its object. Code subscribes to the events, templates fill the call lists; a method that takes
// an argument gets that of the event.
//
// Without it, each component of a touched object is called that has a method of one of these names: OnPress(bool),
// OnClick, OnDoubleClick, OnDragStart, OnDrag(Vec2), OnDragEnd.
class TouchListener : public Component {
 public:
  Event<bool> OnPress;
  Event<> OnClick;
  Event<> OnDoubleClick;
  Event<> OnDragStart;
  Event<Vec2> OnDrag;  // the movement in pixels
  Event<> OnDragEnd;

  // All handlers that code added.
  void Clear();

 private:
  friend class TouchSender;
  CallList _press;
  CallList _release;
  CallList _click;
  CallList _doubleClick;
  CallList _dragStart;
  CallList _drag;
  CallList _dragEnd;

  COMPONENT(TouchListener, Component)
  FIELDS(FIELD_AS(_press, "OnPress"), FIELD_AS(_release, "OnRelease"), FIELD_AS(_click, "OnClick"),
         FIELD_AS(_doubleClick, "OnDoubleClick"), FIELD_AS(_dragStart, "OnDragStart"), FIELD_AS(_drag, "OnDrag"),
         FIELD_AS(_dragEnd, "OnDragEnd"))
};

// The listener of an object, made at the first call.
TouchListener& Listener(const Ref<Object>& object);

// The fingers on the widgets. The topmost touch area takes a touch, and keeps it until it is released.
class Touches {
 public:
  // For every finger that comes down, every click, both also on nothing, and for every start of a drag.
  static Event<Ref<Object>>& OnAnyPress();
  static Event<Ref<Object>>& OnAnyClick();
  static Event<Ref<Object>>& OnAnyDragStart();
  // In pixels, while an event of a touch runs; else that of the last one.
  static Vec2 TouchPosition();
  // The same place in the plane of an object.
  static Vec3 WorldPosition(const Object& plane);
  // The topmost touch area at a point of the screen, in pixels; one object can be left out with all below it.
  static Ref<Object> ObjectAt(const Vec2& pixel, const Ref<Object>& without = nullptr);
  // What a finger went down on; none when that was nothing, or has gone.
  static Ref<Object> PressedBy(int id);
  // From the first finger that comes down on it until the last has left it.
  static bool IsPressed(const Ref<Object>& object);
  // The button, field or slider that a finger came down on last; none when that was something else, or has gone.
  static Ref<Object> LastControl();
  // While an object hears its click.
  static bool IsClicking();
  // What stands where a finger came down last is new to the player. For so long no tap counts there, nor while he taps
  // on, up to a second: somebody in a hurry means what stood there before.
  static void IgnoreSecondTap(float seconds = 0.35f);
  static void HearSecondTap() { IgnoreSecondTap(0); }

  // Touches as the input module or a test gives them; phases in order, one id for each finger.
  static void Down(int id, const Vec2& pixel);
  static void Move(int id, const Vec2& pixel);
  static void Up(int id, const Vec2& pixel);
  // Without a click.
  static void Cancel(int id);

 private:
  static void Release(int id, const Vec2& pixel, bool clicks);
};

}  // namespace engine
