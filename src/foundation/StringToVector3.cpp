/*
 * Reads a vector by cutting off the first and last character, whichever they are, and splitting
 * the rest at commas.
 */
#include "foundation/StringToVector3.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"

REGISTER(StringToVector3)

engine::Vec3 StringToVector3::GetVector3(std::string_view text) {
  // The length is tested first because size() - 2 would wrap around for shorter texts.
  const std::vector<std::string> parts =
      engine::Split(text.size() < 2 ? std::string_view() : text.substr(1, text.size() - 2), ",");
  const auto number = [&parts](std::size_t i) {
    const std::optional<float> value = i < parts.size() ? engine::Parse<float>(parts[i]) : std::nullopt;
    return value ? *value : throw engine::ParseError("The text is no vector of three numbers");
  };
  return {number(0), number(1), number(2)};
}
