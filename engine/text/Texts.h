#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// "a,,b" gives three parts, an empty text one empty part. The separator may have several characters.
std::vector<std::string> Split(std::string_view text, std::string_view separator);

std::string Join(const std::vector<std::string>& parts, std::string_view separator);

inline constexpr std::string_view BLANKS = " \t\r\n\v\f";
std::string Trim(std::string_view text, std::string_view characters = BLANKS);
std::string TrimEnd(std::string_view text, std::string_view characters = BLANKS);

std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view replacement);
bool Contains(std::string_view text, std::string_view part);

}  // namespace engine
