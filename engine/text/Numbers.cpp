/*
 * Reads numbers from text and writes them, with or without a form such as "0.00". Parsing trims
 * blanks and accepts a text only as a whole. For writing, a real number is first turned into a
 * Decimal, its digits and the place of its point, so that rounding and layout work on decimal
 * digits; an integer takes that way only when it has a form. AppendNumber limits real numbers to
 * the usual digits of their type, while Exact writes as many as reading back needs.
 */
#include "engine/text/Numbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/text/Texts.h"

namespace engine {

namespace {

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  const std::size_t first = text.find_first_not_of(BLANKS);
  if (first == std::string_view::npos) {
    return std::nullopt;
  }
  text = text.substr(first, text.find_last_not_of(BLANKS) + 1 - first);
  // The library takes no plus sign.
  if (text.front() == '+' && text.size() > 1 && text[1] != '-') {
    text.remove_prefix(1);
  }
  T value{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value);
  // Leftovers such as the "a" in "12a" and values too large for T both give nothing.
  return error == std::errc() && stop == end ? std::optional(value) : std::nullopt;
}

template <class T>
std::optional<T> ParseFinite(std::string_view text) {
  const std::optional<T> value = ParseNumber<T>(text);
  // from_chars also reads "inf" and "nan"; they are turned down here.
  return value && std::isfinite(*value) ? value : std::nullopt;
}

// Numbers of more digits than these are written with an exponent.
template <class T>
constexpr int USUAL_DIGITS = std::is_same_v<T, float> ? 7 : 15;

// A number as its decimal digits, without zeros at either end: 0.Digits times ten to the power of Point.
struct Decimal {
  bool IsNegative = false;
  // 12.5 has the digits "125" and Point 2, 0.05 has "5" and Point -1. Zero has no digits, Point 0
  // and no sign.
  int Point = 0;
  std::string Digits;

  // The n-th digit behind the point, or before it from -1 on.
  char At(int place) const {
    // In 12.5, place -1 is the 2 and place 0 the 5. Places outside the digits read as '0', which
    // gives back the zeros that were trimmed.
    const int i = Point + place;
    return i >= 0 && i < static_cast<int>(Digits.size()) ? Digits[static_cast<std::size_t>(i)] : '0';
  }
  int Decimals() const { return std::max(0, static_cast<int>(Digits.size()) - Point); }

  void Round(int decimals) {
    // The count of digits that stay. It is negative when the number begins so far behind the point
    // that even its first digit can't round up.
    const int kept = Point + decimals;
    if (kept < static_cast<int>(Digits.size())) {
      const bool up = kept >= 0 && Digits[static_cast<std::size_t>(kept)] >= '5';
      Digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
      if (up) {
        // A 9 that goes up becomes 0 and carries, and zeros at the end aren't kept. 9.96 with one
        // decimal keeps "99", loses both and becomes "1" with Point 2, which is 10.
        while (!Digits.empty() && Digits.back() == '9') {
          Digits.pop_back();
        }
        if (Digits.empty()) {
          Digits = "1";
          ++Point;
        } else {
          ++Digits.back();
        }
      }
    }
    Trim();
  }

  void Trim() {
    // With nothing but zeros the search gives npos, and npos + 1 is 0, so all are erased. The sign
    // goes too: -0.4 rounded to no decimals reads "0" and not "-0".
    Digits.erase(Digits.find_last_not_of('0') + 1);
    if (Digits.empty()) {
      Point = 0;
      IsNegative = false;
    }
  }
};

// With so many digits, or with as many as it takes to read back.
template <class T>
Decimal ReadDecimal(T value, std::optional<int> digits) {
  // The value must be finite, as the code below relies on finding an 'e'; AppendReal sees to that.
  std::array<char, 40> buffer;
  char* const end = buffer.data() + buffer.size();
  const auto [stop, error] =
      digits ? std::to_chars(buffer.data(), end, std::abs(value), std::chars_format::scientific, *digits - 1)
             : std::to_chars(buffer.data(), end, std::abs(value), std::chars_format::scientific);
  const std::string_view text(buffer.data(), static_cast<std::size_t>(stop - buffer.data()));
  const std::size_t exponent = text.find('e');

  Decimal decimal;
  decimal.IsNegative = std::signbit(value);
  decimal.Digits = text[0];
  // A single digit comes without a point, as in "5e-02", and then there is nothing more to take.
  if (exponent > 2) {
    decimal.Digits += text.substr(2, exponent - 2);
  }
  std::string_view power = text.substr(exponent + 1);
  power.remove_prefix(power.front() == '+' ? 1 : 0);
  std::from_chars(power.data(), text.data() + text.size(), decimal.Point);
  // The library puts the point behind the first digit, Decimal before it: 12.5 comes as "1.25e+01"
  // and gets Point 2.
  ++decimal.Point;
  decimal.Trim();
  return decimal;
}

void AppendPlain(std::string& text, const Decimal& number, int usualDigits) {
  if (number.IsNegative) {
    text += '-';
  }
  const int exponent = number.Point - 1;
  // A float of 1234567 is still written plainly, 10000000 becomes "1E+07". Below, 0.0001 stays
  // plain and 0.00001 becomes "1E-05".
  if (!number.Digits.empty() && (exponent >= usualDigits || exponent < -4)) {
    text += number.Digits[0];
    if (number.Digits.size() > 1) {
      text += '.';
      text.append(number.Digits, 1);
    }
    text += exponent < 0 ? "E-" : "E+";
    text += std::abs(exponent) < 10 ? "0" : "";
    text += std::to_string(std::abs(exponent));
    return;
  }
  // Starts at the ones or further left, so 0.05 gets its leading zero.
  for (int place = -std::max(number.Point, 1); place < number.Decimals(); ++place) {
    if (place == 0) {
      text += '.';
    }
    text += number.At(place);
  }
}

// 0 is a digit that is always there, # one that is there when it is needed, % stands for the hundredfold, all else for
// itself.
void AppendFormatted(std::string& text, Decimal number, std::string_view format) {
  if (format == "P") {
    format = "0.00 %";
  }
  const auto isPlace = [](char c) { return c == '0' || c == '#'; };
  const std::size_t point = std::min(format.find('.'), format.size());
  const std::string_view whole = format.substr(0, point);
  const std::string_view part = format.substr(point);

  int places = static_cast<int>(std::count_if(whole.begin(), whole.end(), isPlace));
  const std::size_t firstZero = std::min(whole.find('0'), whole.size());
  // Whole digits that must appear: all places from the first 0 on, even a # behind it. "#00" needs
  // two.
  const int minWhole =
      static_cast<int>(std::count_if(whole.begin() + static_cast<std::ptrdiff_t>(firstZero), whole.end(), isPlace));
  const int maxDecimals = static_cast<int>(std::count_if(part.begin(), part.end(), isPlace));
  const std::size_t lastZero = part.rfind('0');
  // Likewise, all decimals up to the last 0 must appear: "0.0#" has at least one and at most two.
  const int minDecimals = lastZero == std::string_view::npos
                              ? 0
                              : static_cast<int>(std::count_if(
                                    part.begin(), part.begin() + static_cast<std::ptrdiff_t>(lastZero + 1), isPlace));

  if (!number.Digits.empty()) {
    // This comes before rounding, so that the rounded digits are the ones shown: 0.256 with "P"
    // becomes 25.6 and reads "25.60 %".
    number.Point += 2 * static_cast<int>(std::count(format.begin(), format.end(), '%'));
  }
  number.Round(maxDecimals);
  const int decimals = std::max(minDecimals, number.Decimals());
  // The leftmost digit to write. With "#.##" no whole digit is needed, so 0.5 reads ".5".
  int place = -std::max(number.Point, minWhole);

  if (number.IsNegative) {
    text += '-';
  }
  const auto appendWhole = [&](int placesLeft) {
    for (; place < -placesLeft; ++place) {
      text += number.At(place);
    }
  };
  for (const char c : whole) {
    if (isPlace(c)) {
      // The first one also takes the digits that have no place of their own.
      appendWhole(--places);
    } else if (c != '+' || !number.IsNegative) {
      text += c;
    }
  }
  // Writes the whole digits when the form has no place for them: 12.5 with ".00" reads "12.50".
  appendWhole(0);
  place = 0;
  for (std::size_t i = 0; i < part.size(); ++i) {
    if (i == 0) {
      // The point goes away with the decimals: 3 with "0.##" reads "3".
      text += decimals > 0 ? "." : "";
    } else if (!isPlace(part[i])) {
      text += part[i];
    } else if (place < decimals) {
      text += number.At(place++);
    }
  }
}

template <class T>
void AppendReal(std::string& text, T value, std::string_view format, std::optional<int> digits) {
  // Comes first, as these values have no digits; a form has no effect on them.
  if (!std::isfinite(value)) {
    text += std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
  } else if (format.empty()) {
    AppendPlain(text, ReadDecimal(value, digits), USUAL_DIGITS<T>);
  } else {
    AppendFormatted(text, ReadDecimal(value, digits), format);
  }
}

template <class T>
void AppendInteger(std::string& text, T value, std::string_view format) {
  std::array<char, 24> buffer;
  char* const end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr;
  if (format.empty()) {
    text.append(buffer.data(), end);
    return;
  }
  Decimal number;
  number.IsNegative = buffer[0] == '-';
  number.Digits.assign(buffer.data() + (number.IsNegative ? 1 : 0), end);
  // Taken before Trim, which cuts the zeros at the end: 1200 keeps Point 4 with the digits "12".
  number.Point = static_cast<int>(number.Digits.size());
  number.Trim();
  AppendFormatted(text, std::move(number), format);
}

}  // namespace

namespace detail {

std::optional<std::int64_t> ParseSigned(std::string_view text, std::int64_t lowest, std::int64_t highest) {
  // Read with 64 bits and then held against the limits, so a number too large for a smaller type
  // gives nothing instead of being cut.
  const std::optional<std::int64_t> value = ParseNumber<std::int64_t>(text);
  return value && *value >= lowest && *value <= highest ? value : std::nullopt;
}
std::optional<std::uint64_t> ParseUnsigned(std::string_view text, std::uint64_t highest) {
  const std::optional<std::uint64_t> value = ParseNumber<std::uint64_t>(text);
  return value && *value <= highest ? value : std::nullopt;
}
std::optional<float> ParseFloat(std::string_view text) {
  return ParseFinite<float>(text);
}
std::optional<double> ParseDouble(std::string_view text) {
  return ParseFinite<double>(text);
}

}  // namespace detail

std::string Exact(float value) {
  std::string text;
  // The sum of the doubles 0.1 and 0.2 reads 0.30000000000000004 in Exact and 0.3 in AppendNumber.
  AppendReal(text, value, {}, std::nullopt);
  return text;
}
std::string Exact(double value) {
  std::string text;
  AppendReal(text, value, {}, std::nullopt);
  return text;
}

void AppendNumber(std::string& text, std::int64_t value, std::string_view format) {
  AppendInteger(text, value, format);
}
void AppendNumber(std::string& text, std::uint64_t value, std::string_view format) {
  AppendInteger(text, value, format);
}
void AppendNumber(std::string& text, float value, std::string_view format) {
  // The limit also holds with a form: the float 123456789 with "0" reads "123456800".
  AppendReal(text, value, format, USUAL_DIGITS<float>);
}
void AppendNumber(std::string& text, double value, std::string_view format) {
  AppendReal(text, value, format, USUAL_DIGITS<double>);
}

}  // namespace engine
