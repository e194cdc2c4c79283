#pragma once

#include <string>
#include <string_view>

#include "engine/math/Box.h"
#include "engine/ui/TouchArea.h"

namespace engine {

// Functions over whole trees of widgets.
class UI {
 public:
  // The box of the widgets below content, in the root's own space; the root may be inactive. Hidden widgets are left
  // out, inactive ones only without the flag. Without widgets an empty box at the origin.
  static Box RelativeBounds(const Ref<Object>& root, const Ref<Object>& content, bool inactive = false,
                            bool children = true);
  static Box RelativeBounds(const Ref<Object>& content, bool inactive = false) {
    return RelativeBounds(content, content, inactive);
  }
  // The same in the world.
  static Box AbsoluteBounds(const Ref<Object>& content);

  // A clone with the parent's layer and its own local transform reset; without a template an empty object.
  static Ref<Object> AddChild(const Ref<Object>& parent, const Ref<Object>& source = nullptr);
  template <class T>
  static Ref<T> AddChild(const Ref<Object>& parent, const Ref<T>& source) {
    return AddChild(parent, Ref<Object>(source->Owner()))->template Get<T>();
  }
  // A new child with one component.
  template <class T>
  static Ref<T> AddWidget(const Ref<Object>& parent, std::string name) {
    const Ref<Object> child = AddChild(parent);
    child->SetName(std::move(name));
    return child->Add<T>();
  }
  // Makes or resizes a touch area to the widgets on and below the object.
  static Ref<TouchArea> AddTouchArea(const Ref<Object>& object);

  // For texts of others, such as names and messages, in one with more: no part of it reads as colour markup, and none
  // begins a line that would look like somebody else's.
  static std::string EscapeMarkup(std::string_view text);
  // A movement on the screen as one in the object's own space.
  static Vec3 FromPixels(const Object& space, const Vec2& pixels);
};

}  // namespace engine
