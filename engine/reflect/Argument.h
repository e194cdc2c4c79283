#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <variant>

#include "engine/core/Life.h"
#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

namespace engine {

class Managed;

// The one argument of a method that is called by name: nothing, a number, a bool, a text, a 2D movement, or an object,
// component or asset. A method takes what it can read from it: numbers and enumeration members also from text.
class Argument {
 public:
  Argument() = default;
  template <class T>
  Argument(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      _value = value;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      _value = static_cast<std::int64_t>(value);
    } else if constexpr (std::is_floating_point_v<T>) {
      _value = static_cast<double>(value);
    } else if constexpr (std::is_same_v<T, Vec2>) {
      _value = value;
    } else if constexpr (std::is_convertible_v<const T&, std::string>) {
      _value = std::string(value);
    } else {
      _value = Ref<Managed>(value);
    }
  }

  bool IsNone() const { return _value.index() == 0; }
  const std::variant<std::monostate, bool, std::int64_t, double, std::string, Vec2, Ref<Managed>>& Value() const {
    return _value;
  }

  // Throws BadCast when the value can't be read as T.
  template <class T>
  T To() const {
    if constexpr (std::is_same_v<T, Argument>) {
      return *this;
    } else if constexpr (std::is_same_v<T, bool>) {
      return ToInteger() != 0;
    } else if constexpr (NamedEnum<T>) {
      if (const std::string* text = std::get_if<std::string>(&_value)) {
        if (const std::optional<T> member = Parse<T>(*text)) {
          return *member;
        }
      }
      return static_cast<T>(ToInteger());
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      return static_cast<T>(ToInteger());
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(ToNumber());
    } else if constexpr (std::is_same_v<T, std::string>) {
      return ToText();
    } else if constexpr (std::is_same_v<T, Vec2>) {
      return ToVec2();
    } else if constexpr (std::is_pointer_v<T>) {
      return dynamic_cast<T>(ToManaged());
    } else {
      return FromManaged(static_cast<T*>(nullptr));
    }
  }

 private:
  template <class T>
  Ref<T> FromManaged(Ref<T>*) const {
    return Ref<T>(dynamic_cast<T*>(ToManaged()));
  }
  std::int64_t ToInteger() const;
  double ToNumber() const;
  std::string ToText() const;
  Vec2 ToVec2() const;
  Managed* ToManaged() const;

  std::variant<std::monostate, bool, std::int64_t, double, std::string, Vec2, Ref<Managed>> _value;
};

}  // namespace engine
