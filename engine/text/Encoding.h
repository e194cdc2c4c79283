#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Two upper-case digits for each byte.
std::string ToHex(std::string_view bytes);
// In either case; nothing for any other text.
std::optional<std::string> FromHex(std::string_view text);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// For a part of a web address: all but letters, digits and "-_.~" become %XX.
std::string PercentEncode(std::string_view text);
// Broken escapes stay as they are.
std::string PercentDecode(std::string_view text);

// Puts the characters in place of their \uXXXX; broken escapes stay as they are.
std::string DecodeEscapes(std::string_view text);

}  // namespace engine
