#include "engine/text/Encoding.h"

#include <openssl/evp.h>

#include <charconv>

#include "engine/text/Unicode.h"

namespace engine {

namespace {

constexpr char DIGITS[] = "0123456789ABCDEF";

// The number that these digits form, when there are enough and all are digits.
std::optional<unsigned> ReadHex(std::string_view text, std::size_t from, std::size_t count) {
  // Callers may ask for digits beyond the end, as for a "%" in last place, so this comes before
  // the pointers are formed.
  if (text.size() < from + count) {
    return std::nullopt;
  }
  unsigned value = 0;
  const char* end = text.data() + from + count;
  const auto [stop, error] = std::from_chars(text.data() + from, end, value, 16);
  // from_chars stops at the first character that is no digit, so "4G" ends early and gives
  // nothing.
  return error == std::errc() && stop == end ? std::optional(value) : std::nullopt;
}

}  // namespace

std::string ToHex(std::string_view bytes) {
  std::string result;
  result.reserve(bytes.size() * 2);
  for (const char c : bytes) {
    // A char may be signed; without the cast the byte E9 would become a negative index.
    result += DIGITS[static_cast<unsigned char>(c) >> 4];
    result += DIGITS[c & 15];
  }
  return result;
}

std::optional<std::string> FromHex(std::string_view text) {
  if (text.size() % 2 != 0) {
    return std::nullopt;
  }
  std::string result;
  result.reserve(text.size() / 2);
  for (std::size_t i = 0; i < text.size(); i += 2) {
    const std::optional<unsigned> byte = ReadHex(text, i, 2);
    if (!byte) {
      return std::nullopt;
    }
    result += static_cast<char>(*byte);
  }
  return result;
}

std::string ToBase64(std::string_view bytes) {
  // Four characters for each begun group of three bytes, and one for the zero that the library
  // adds: 4 bytes need 8 + 1. The resize takes that zero off.
  std::string result((bytes.size() + 2) / 3 * 4 + 1, '\0');
  const int length =
      EVP_EncodeBlock(reinterpret_cast<unsigned char*>(result.data()),
                      reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  result.resize(static_cast<std::size_t>(length));
  return result;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) {
    return std::nullopt;
  }
  std::size_t padding = 0;
  // Two is the most that Base64 can have; a third "=" is found by the check below.
  while (padding < 2 && padding < text.size() && text[text.size() - 1 - padding] == '=') {
    ++padding;
  }
  // The library would take padding and line ends in the middle.
  if (text.substr(0, text.size() - padding).find_first_of("= \t\r\n-") != std::string_view::npos) {
    return std::nullopt;
  }
  std::string result(text.size() / 4 * 3, '\0');
  const int length =
      EVP_DecodeBlock(reinterpret_cast<unsigned char*>(result.data()),
                      reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  if (length < 0) {
    return std::nullopt;
  }
  // The library counts padding as zero bytes: "TQ==" gives a length of 3, and less 2 leaves the
  // single byte "M".
  result.resize(static_cast<std::size_t>(length) - padding);
  return result;
}

std::string PercentEncode(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  for (const char c : text) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                         c == '_' || c == '.' || c == '~';
    if (isPlain) {
      result += c;
    } else {
      result += '%';
      // This goes byte by byte, so an é in UTF-8 becomes "%C3%A9".
      result += ToHex({&c, 1});
    }
  }
  return result;
}

std::string PercentDecode(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::optional<unsigned> byte = text[i] == '%' ? ReadHex(text, i + 1, 2) : std::nullopt;
    result += byte ? static_cast<char>(*byte) : text[i];
    // The loop itself steps over the third character. What was decoded isn't looked at again:
    // "%2541" gives "%41".
    i += byte ? 2 : 0;
  }
  return result;
}

std::string DecodeEscapes(std::string_view text) {
  constexpr std::size_t LENGTH = 6;
  const auto escapeAt = [text](std::size_t at) {
    // substr throws when it starts beyond the end. The second half is only asked for after a whole
    // first escape, so i + LENGTH is at most the size.
    return text.substr(at, 2) == "\\u" ? ReadHex(text, at + 2, 4) : std::nullopt;
  };
  const auto isBetween = [](unsigned unit, unsigned first, unsigned last) { return unit >= first && unit <= last; };

  std::string result;
  result.reserve(text.size());
  for (std::size_t i = 0; i < text.size();) {
    const std::optional<unsigned> unit = escapeAt(i);
    if (unit && !isBetween(*unit, 0xD800, 0xDFFF)) {
      AppendCodePoint(result, *unit);
      i += LENGTH;
      continue;
    }
    // Characters beyond 16 bits come as a pair; half a pair is none.
    const std::optional<unsigned> second =
        unit && isBetween(*unit, 0xD800, 0xDBFF) ? escapeAt(i + LENGTH) : std::nullopt;
    if (second && isBetween(*second, 0xDC00, 0xDFFF)) {
      // In hexadecimal, D83D and DE00 give 10000 + F400 + 200 = 1F600.
      AppendCodePoint(result, 0x10000 + ((*unit - 0xD800) << 10) + (*second - 0xDC00));
      i += 2 * LENGTH;
      continue;
    }
    // Only one character is copied, so the rest of a lone half follows in later rounds, and a good
    // escape right behind it is still decoded.
    result += text[i++];
  }
  return result;
}

}  // namespace engine
