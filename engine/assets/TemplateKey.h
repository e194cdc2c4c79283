#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Scene.h"
#include "engine/json/Node.h"

namespace engine {

class FieldReader;

// A short key of templates that a module adds to the notation, such as "size" or "click". Made when the program starts.
struct TemplateKey {
  // Once the whole tree stands, the keys add the components that they need: those with the lower order first.
  int Order = 0;
  std::function<void(Object&)> Prepare;
  // Then, in the order of the file, they take their values. Throws on a wrong one.
  std::function<void(Object&, const JsonNode&, FieldReader&)> Read;

  static void Add(std::string name, TemplateKey key);
  // None for an unknown name.
  static const TemplateKey* Find(const std::string& name);

  // The object's component of this class; a new one when it has none.
  template <class T>
  static T& Need(Object& object) {
    static_assert(std::is_same_v<typename T::Self, T>, "Each class has a COMPONENT line of its own");
    const Ref<T> known = object.Get<T>();
    return known ? *known : static_cast<T&>(ObjectFactory::AddComponent(object, T::StaticClass()));
  }
};

}  // namespace engine
