/*
 * Decodes and encodes UTF-8, and builds 16-bit lengths, cuts and changes of case on that.
 * NextCodePoint is the one reader for all of them: it moves the place forward by at least a byte,
 * even over broken input, so their loops come to an end.
 */
#include "engine/text/Unicode.h"

#include <wctype.h>

#include <clocale>

namespace engine {

namespace {

bool IsContinuation(char c) {
  return (static_cast<unsigned char>(c) & 0xC0) == 0x80;
}

// One letter in the other case, without the special rules that some languages have.
template <class Convert>
std::string Converted(std::string_view text, Convert convert) {
  // Without this locale, letters stay as they are.
  static const locale_t ALL_ALPHABETS = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string result;
  result.reserve(text.size());
  for (std::size_t place = 0; place < text.size();) {
    const std::size_t start = place;
    const char32_t letter = NextCodePoint(text, place);
    const char32_t converted = ALL_ALPHABETS == nullptr ? letter : convert(static_cast<wint_t>(letter), ALL_ALPHABETS);
    // Unchanged letters are copied as bytes. Encoding them anew would turn a broken byte into the
    // three bytes of U+FFFD.
    if (converted == letter) {
      result += text.substr(start, place - start);
    } else {
      AppendCodePoint(result, converted);
    }
  }
  return result;
}

}  // namespace

// The place must lie before the end of the text. On broken input it ends up just behind the first
// byte, so the following bytes are read again on their own.
char32_t NextCodePoint(std::string_view text, std::size_t& place) {
  const unsigned char first = static_cast<unsigned char>(text[place++]);
  if (first < 0x80) {
    return first;
  }
  const std::size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4 || text.size() - place < more) {
    return BROKEN;
  }
  // Keeps the payload of the first byte. For C3 A9 that is 3, and 3 << 6 | 0x29 gives 0xE9.
  char32_t result = first & (0x3F >> more);
  for (std::size_t i = 0; i < more; ++i) {
    if (!IsContinuation(text[place + i])) {
      return BROKEN;
    }
    result = result << 6 | (text[place + i] & 0x3F);
  }
  const char32_t smallest = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
  // Turns down forms longer than needed, such as E0 80 80 for zero, and the surrogates, which are
  // no characters.
  if (result < smallest || result > 0x10FFFF || (result >= 0xD800 && result <= 0xDFFF)) {
    return BROKEN;
  }
  place += more;
  return result;
}

void AppendCodePoint(std::string& text, char32_t codePoint) {
  const auto append = [&text](char32_t byte) { text += static_cast<char>(byte); };
  const auto continued = [&](int shift) { append(0x80 | (codePoint >> shift & 0x3F)); };
  if (codePoint < 0x80) {
    append(codePoint);
  } else if (codePoint < 0x800) {
    append(0xC0 | codePoint >> 6);
    continued(0);
  } else if (codePoint < 0x10000) {
    append(0xE0 | codePoint >> 12);
    continued(6);
    continued(0);
  } else {
    append(0xF0 | codePoint >> 18);
    continued(12);
    continued(6);
    continued(0);
  }
}

std::size_t Length16(std::string_view text) {
  std::size_t length = 0;
  for (std::size_t place = 0; place < text.size();) {
    length += NextCodePoint(text, place) >= 0x10000 ? 2 : 1;
  }
  return length;
}

std::string Cut16(std::string_view text, std::size_t length) {
  std::size_t place = 0;
  while (place < text.size()) {
    std::size_t next = place;
    const std::size_t units = NextCodePoint(text, next) >= 0x10000 ? 2 : 1;
    // Compared before the subtraction, which would wrap below zero. With one unit left, an emoji
    // is dropped whole.
    if (units > length) {
      break;
    }
    length -= units;
    place = next;
  }
  return std::string(text.substr(0, place));
}

std::string ToUpper(std::string_view text) {
  return Converted(text, towupper_l);
}
std::string ToLower(std::string_view text) {
  return Converted(text, towlower_l);
}

}  // namespace engine
