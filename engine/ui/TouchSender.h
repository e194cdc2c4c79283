/*
 * Passes a touch event to the active components of one object. Each event method hands Send a
 * name, an argument and a function: a TouchListener gets the function, which raises its event and
 * then runs its bound calls, and other components are called by method name if their class has
 * such a method. TakesDrags looks in the same two places for someone who handles drags.
 */
#pragma once

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/ui/Touch.h"

namespace engine {

// Tells one object of its touches.
class TouchSender {
 public:
  explicit TouchSender(const Ref<Object>& object) : _object(object) {}

  void Press(bool pressed) const {
    Send("OnPress", pressed, [pressed](TouchListener& listener) {
      listener.OnPress(pressed);
      Run(pressed ? listener._press : listener._release, pressed);
    });
  }
  void Click() const {
    Send("OnClick", {}, [](TouchListener& listener) {
      listener.OnClick();
      Run(listener._click, {});
    });
  }
  void DoubleClick() const {
    Send("OnDoubleClick", {}, [](TouchListener& listener) {
      listener.OnDoubleClick();
      Run(listener._doubleClick, {});
    });
  }
  void DragStart() const {
    Send("OnDragStart", {}, [](TouchListener& listener) {
      listener.OnDragStart();
      Run(listener._dragStart, {});
    });
  }
  void Drag(const Vec2& delta) const {
    Send("OnDrag", delta, [&delta](TouchListener& listener) {
      listener.OnDrag(delta);
      Run(listener._drag, delta);
    });
  }
  void DragEnd() const {
    Send("OnDragEnd", {}, [](TouchListener& listener) {
      listener.OnDragEnd();
      Run(listener._dragEnd, {});
    });
  }

  // Whether moving the finger means something to it; then that is no click.
  static bool TakesDrags(const Object& object) {
    const Ref<TouchListener> listener = object.Get<TouchListener>();
    if (listener && (listener->OnDrag.HasHandlers() || !listener->_drag.IsEmpty())) {
      return true;
    }
    return std::any_of(object.Components().begin(), object.Components().end(), [](const auto& component) {
      return component->ActiveAndEnabled() && component->Class().FindMethod("OnDrag") != nullptr;
    });
  }

 private:
  template <class F>
  void Send(std::string_view method, const Argument& argument, F tellListener) const {
    // The references are gathered first, because a handler may add or destroy components while the
    // loop runs.
    std::vector<Ref<Component>> components;
    if (_object) {
      components.reserve(_object->Components().size());
      for (const std::unique_ptr<Component>& component : _object->Components()) {
        components.emplace_back(*component);
      }
    }
    for (const Ref<Component>& component : components) {
      // Checked just before each call: an earlier handler may have destroyed or disabled this one.
      if (!component || !component->ActiveAndEnabled()) {
        continue;
      }
      // Guarded one by one, so that each component's call is wrapped by itself and not the whole
      // loop.
      Guarded([&] {
        if (const Ref<TouchListener> listener = component.As<TouchListener>()) {
          tellListener(*listener);
        } else if (const MethodInfo* found = component->Class().FindMethod(method)) {
          found->Call(*component, argument);
        }
      });
    }
  }

  // A bound method that names no argument of its own gets that of the event.
  static void Run(const CallList& calls, const Argument& argument) {
    // Filled in on a copy: written into the original, the first drag's delta would count as the
    // binding's own argument and be passed again with later drags.
    CallList filled = calls;
    for (CallList::Bound& bound : filled.BoundCalls()) {
      if (bound.Value.IsNone()) {
        bound.Value = argument;
      }
    }
    filled();
  }

  // Only a reference, so the caller's Ref must outlive the sender.
  const Ref<Object>& _object;
};

}  // namespace engine
