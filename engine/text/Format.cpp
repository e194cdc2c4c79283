/*
 * Builds texts by putting arguments into the numbered places of a format. Each argument arrives as
 * an address with a function that knows its type, so FormatAll needs no template. Numbers go on to
 * AppendNumber with the form from behind the colon, and the ToText functions here use Format for
 * their own parts.
 */
#include "engine/text/Format.h"

#include <charconv>

#include "engine/core/Error.h"
#include "engine/math/Colour.h"
#include "engine/math/Rotation.h"
#include "engine/text/Numbers.h"

namespace engine {

std::string ToText(const Colour& value) {
  return Format("({0:0.000}, {1:0.000}, {2:0.000}, {3:0.000})", value.r, value.g, value.b, value.a);
}
std::string ToText(const Quat& value) {
  return Format("({0:0.000}, {1:0.000}, {2:0.000}, {3:0.000})", value.x, value.y, value.z, value.w);
}
std::string ToText(const Vec2& value) {
  return Format("({0:0.00}, {1:0.00})", value.x, value.y);
}
std::string ToText(const Vec3& value) {
  return Format("({0:0.00}, {1:0.00}, {2:0.00})", value.x, value.y, value.z);
}

namespace detail {

void AppendTo(std::string& text, bool value) {
  text += value ? "True" : "False";
}
void AppendTo(std::string& text, std::int64_t value, std::string_view format) {
  AppendNumber(text, value, format);
}
void AppendTo(std::string& text, std::uint64_t value, std::string_view format) {
  AppendNumber(text, value, format);
}
void AppendTo(std::string& text, float value, std::string_view format) {
  AppendNumber(text, value, format);
}
void AppendTo(std::string& text, double value, std::string_view format) {
  AppendNumber(text, value, format);
}

std::string FormatAll(std::string_view format, const FormatArgument* arguments, std::size_t count) {
  std::string text;
  text.reserve(format.size() + count * 8);
  std::size_t done = 0;
  while (true) {
    const std::size_t brace = format.find_first_of("{}", done);
    // When no brace is left, the count is far too large, and substr cuts it to the rest of the
    // format.
    text += format.substr(done, brace - done);
    if (brace == std::string_view::npos) {
      return text;
    }
    // For a brace in last place the first substr is empty, where an index would run past the end.
    // "{{{0}}}" gives a brace, the value and a brace.
    if (format.substr(brace + 1, 1) == format.substr(brace, 1)) {
      text += format[brace];
      done = brace + 2;
      continue;
    }

    const std::size_t end = format.find('}', brace);
    if (format[brace] == '}' || end == std::string_view::npos) {
      throw FormatError("A brace without its partner in \"" + std::string(format) + "\"");
    }
    const std::string_view place = format.substr(brace + 1, end - brace - 1);
    const std::size_t colon = std::min(place.find(':'), place.size());
    std::size_t index = 0;
    const auto [stop, error] = std::from_chars(place.data(), place.data() + colon, index);
    // The number must fill all the space before the colon, so "{}" and "{ 0}" throw just as an
    // index that is too high.
    if (error != std::errc() || stop != place.data() + colon || index >= count) {
      throw FormatError("No argument for {" + std::string(place) + "} in \"" + std::string(format) + "\"");
    }
    // "{1:0.00}" hands the form "0.00" to argument 1; without a colon the form is empty.
    arguments[index].Append(text, arguments[index].Address, place.substr(std::min(colon + 1, place.size())));
    done = end + 1;
  }
}

}  // namespace detail

}  // namespace engine
