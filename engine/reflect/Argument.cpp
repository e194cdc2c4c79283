/*
 * Reads the stored value as the type a called method wants. Integers, flags and enumeration values
 * go through ToInteger, which falls back on ToNumber. An empty argument reads as empty text or a
 * null object, but throws as a number or movement.
 */
#include "engine/reflect/Argument.h"

#include <cmath>

#include "engine/core/Managed.h"
#include "engine/text/Numbers.h"

namespace engine {

double Argument::ToNumber() const {
  if (const auto* number = std::get_if<double>(&_value)) {
    return *number;
  }
  if (const auto* integer = std::get_if<std::int64_t>(&_value)) {
    return static_cast<double>(*integer);
  }
  if (const auto* flag = std::get_if<bool>(&_value)) {
    return *flag ? 1 : 0;
  }
  if (const auto* text = std::get_if<std::string>(&_value)) {
    if (const std::optional<double> number = Parse<double>(*text)) {
      return *number;
    }
  }
  throw BadCast("The argument is no number");
}

std::int64_t Argument::ToInteger() const {
  // Skips the way through double, which would round large integers beyond 2^53.
  if (const auto* integer = std::get_if<std::int64_t>(&_value)) {
    return *integer;
  }
  if (const auto* text = std::get_if<std::string>(&_value)) {
    if (*text == "true" || *text == "false") {
      return *text == "true" ? 1 : 0;
    }
  }
  // In the default rounding mode halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4. A flag
  // read from 0.4 is false.
  const double number = std::nearbyint(ToNumber());
  // Negated so that NaN throws too. The bound lies just below 2^63, which keeps the cast in range.
  if (!(std::abs(number) < 9.2e18)) {
    throw Overflow("The argument is too large");
  }
  return static_cast<std::int64_t>(number);
}

std::string Argument::ToText() const {
  if (const auto* text = std::get_if<std::string>(&_value)) {
    return *text;
  }
  if (IsNone()) {
    return {};
  }
  throw BadCast("The argument is no text");
}

Vec2 Argument::ToVec2() const {
  if (const auto* movement = std::get_if<Vec2>(&_value)) {
    return *movement;
  }
  throw BadCast("The argument is no movement");
}

Managed* Argument::ToManaged() const {
  if (const auto* target = std::get_if<Ref<Managed>>(&_value)) {
    return target->Get();
  }
  if (IsNone()) {
    return nullptr;
  }
  throw BadCast("The argument is no object");
}

}  // namespace engine
