#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Texts are UTF-8. Broken bytes are kept and count as one character each.
namespace engine {

// Lengths and cuts as all limits of the game mean them: characters beyond 16 bits, such as emoji, count as two.
std::size_t Length16(std::string_view text);
// At most so many units from the start, never half a character.
std::string Cut16(std::string_view text, std::size_t length);

inline constexpr char32_t BROKEN = 0xFFFD;

// Reads the character at this place and moves the place behind it. A broken byte gives BROKEN.
char32_t NextCodePoint(std::string_view text, std::size_t& place);
void AppendCodePoint(std::string& text, char32_t codePoint);

// All alphabets, whatever the language of the device.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace engine
