#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/reflect/Enum.h"

namespace engine {

struct Colour;
struct Quat;
struct Vec2;
struct Vec3;
std::string ToText(const Colour& value);
std::string ToText(const Quat& value);
std::string ToText(const Vec2& value);
std::string ToText(const Vec3& value);

namespace detail {

void AppendTo(std::string& text, bool value);
void AppendTo(std::string& text, std::int64_t value, std::string_view format);
void AppendTo(std::string& text, std::uint64_t value, std::string_view format);
void AppendTo(std::string& text, float value, std::string_view format);
void AppendTo(std::string& text, double value, std::string_view format);

// Pointers, references and optional values: they may hold nothing.
template <class T>
concept Holder = requires(const T& value) {
  static_cast<bool>(value);
  *value;
};

template <class T>
void AppendValue(std::string& text, const void* address, std::string_view format) {
  const T& value = *static_cast<const T*>(address);
  if constexpr (std::is_same_v<T, bool>) {
    AppendTo(text, value);
  } else if constexpr (std::is_same_v<T, char>) {
    text += value;
  } else if constexpr (NamedEnum<T>) {
    text += NameOf(value);
  } else if constexpr (std::is_enum_v<T>) {
    AppendTo(text, static_cast<std::int64_t>(value), format);
  } else if constexpr (std::is_integral_v<T>) {
    AppendTo(text, static_cast<std::conditional_t<std::is_signed_v<T>, std::int64_t, std::uint64_t>>(value), format);
  } else if constexpr (std::is_floating_point_v<T>) {
    AppendTo(text, value, format);
  } else if constexpr (std::is_same_v<T, std::nullptr_t> || std::is_same_v<T, std::nullopt_t>) {
    // Nothing is an empty text.
  } else if constexpr (std::is_same_v<T, const char*> || std::is_same_v<T, char*>) {
    if (value != nullptr) {
      text += value;
    }
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    text += std::string_view(value);
  } else if constexpr (requires { value.ToText(); }) {
    text += value.ToText();
  } else if constexpr (Holder<T>) {
    if (value) {
      AppendValue<std::remove_cvref_t<decltype(*value)>>(text, &*value, format);
    }
  } else {
    text += ToText(value);
  }
}

// Any value, for the length of one call.
struct FormatArgument {
  template <class T>
  FormatArgument(const T& value) : Address(&value), Append(&AppendValue<T>) {}

  const void* Address;
  void (*Append)(std::string&, const void*, std::string_view);
};

std::string FormatAll(std::string_view format, const FormatArgument* arguments, std::size_t count);

}  // namespace detail

// Puts the arguments in the places {0}, {1} and so on; "{{" stands for a brace. A number may have a form: {0:00},
// {0:0.##}, {0:+0}, {0:P}. Nothing and what is gone give an empty text. Throws FormatError for a bad format; without
// arguments the text stays as it is. What comes from outside is an argument, never the format.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
  if constexpr (sizeof...(Arguments) == 0) {
    return std::string(format);
  } else {
    const detail::FormatArgument all[] = {arguments...};
    return detail::FormatAll(format, all, sizeof...(Arguments));
  }
}

// One value, in the form that a place in a format would give it.
template <class T>
std::string TextOf(const T& value, std::string_view format = {}) {
  std::string text;
  detail::AppendValue<T>(text, &value, format);
  return text;
}

}  // namespace engine

// Called everywhere, so it goes without its namespace.
using engine::Format;
