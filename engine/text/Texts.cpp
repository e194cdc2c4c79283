/*
 * Splits, joins, trims and replaces plain text byte by byte. Split and ReplaceAll both walk the
 * pieces that EachPart hands out, and the trimming functions narrow a view before they copy it
 * into a string.
 */
#include "engine/text/Texts.h"

namespace engine {

namespace {

template <class Visit>
void EachPart(std::string_view text, std::string_view separator, Visit visit) {
  std::size_t start = 0;
  // An empty separator would be found at the same place for ever. It is skipped, so Split gives
  // the whole text as one part and ReplaceAll changes nothing.
  while (!separator.empty()) {
    const std::size_t end = text.find(separator, start);
    if (end == std::string_view::npos) {
      break;
    }
    visit(text.substr(start, end - start));
    start = end + separator.size();
  }
  visit(text.substr(start));
}

std::string_view WithoutStart(std::string_view text, std::string_view characters) {
  const std::size_t first = text.find_first_not_of(characters);
  return first == std::string_view::npos ? std::string_view() : text.substr(first);
}
std::string_view WithoutEnd(std::string_view text, std::string_view characters) {
  // When nothing but these characters is there, npos + 1 wraps to 0 and the result is empty.
  return text.substr(0, text.find_last_not_of(characters) + 1);
}

}  // namespace

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> parts;
  EachPart(text, separator, [&](std::string_view part) { parts.emplace_back(part); });
  return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string result;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (i > 0) {
      result += separator;
    }
    result += parts[i];
  }
  return result;
}

std::string Trim(std::string_view text, std::string_view characters) {
  return std::string(WithoutStart(WithoutEnd(text, characters), characters));
}
std::string TrimEnd(std::string_view text, std::string_view characters) {
  return std::string(WithoutEnd(text, characters));
}

std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view replacement) {
  std::string result;
  bool isFirst = true;
  // The replacement goes between pieces and is never searched itself: "a" to "aa" in "bab" gives
  // "baab".
  EachPart(text, part, [&](std::string_view piece) {
    if (!isFirst) {
      result += replacement;
    }
    isFirst = false;
    result += piece;
  });
  return result;
}

bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != std::string_view::npos;
}

}  // namespace engine
