#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include <limits>

// Numbers as text, the same in every language: a point before the decimals, no other separators.
namespace engine {

namespace detail {
std::optional<std::int64_t> ParseSigned(std::string_view text, std::int64_t lowest, std::int64_t highest);
std::optional<std::uint64_t> ParseUnsigned(std::string_view text, std::uint64_t highest);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
}  // namespace detail

// The whole text but for blanks around it. Nothing when it is no number, none of this type, or not finite.
template <class T>
  requires(std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
std::optional<T> Parse(std::string_view text) {
  using Limits = std::numeric_limits<T>;
  if constexpr (std::is_same_v<T, float>) {
    return detail::ParseFloat(text);
  } else if constexpr (std::is_floating_point_v<T>) {
    return detail::ParseDouble(text);
  } else if constexpr (std::is_signed_v<T>) {
    const std::optional<std::int64_t> value = detail::ParseSigned(text, Limits::min(), Limits::max());
    return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
  } else {
    const std::optional<std::uint64_t> value = detail::ParseUnsigned(text, Limits::max());
    return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
  }
}

// The shortest text that reads back as the same number.
std::string Exact(float value);
std::string Exact(double value);

// With a format: see Format.
void AppendNumber(std::string& text, std::int64_t value, std::string_view format);
void AppendNumber(std::string& text, std::uint64_t value, std::string_view format);
void AppendNumber(std::string& text, float value, std::string_view format);
void AppendNumber(std::string& text, double value, std::string_view format);

}  // namespace engine
