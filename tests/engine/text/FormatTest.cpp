/*
 * Covers turning values into text and back. Format fills numbered placeholders, with an optional
 * number form after a colon; TextOf gives the short everyday text of a number, Exact one that
 * reads back to the same value, and Parse reads a number or returns nothing. The tables hold the
 * edge cases: rounding, signs, exponents, overflow and malformed input.
 */
#include "engine/text/Format.h"

#include <gtest/gtest.h>

#include <limits>
#include <memory>
#include <optional>

#include "engine/core/Error.h"
#include "engine/math/Vectors.h"
#include "engine/text/Numbers.h"

namespace engine {
namespace {

// Prints by name, whereas the plain enum below prints its number.
NAMED_ENUM(Weather, Sunny, Rainy = 5)
enum class Plain { First = 7 };
struct Named {
  std::string ToText() const { return "named"; }
};

TEST(Format, NumbersInAllForms) {
  // In a form, 0 forces a digit and # shows one only if needed. Halves round away from zero as the
  // decimal is written: 2.675 gives 2.68 although the stored double lies slightly below it. A
  // result of zero loses its minus, and literals stay between the digits, so 1234 in 00-00 is
  // 12-34.
  struct {
    const char* Form;
    double Value;
    const char* Text;
  } const cases[] = {
      {"00", 5, "05"},
      {"00", 123, "123"},
      {"00", -5, "-05"},
      {"000", 5, "005"},
      {"0000", 2024, "2024"},
      {"0", 2.5, "3"},
      {"0", 0.49, "0"},
      {"0", -0.4, "0"},
      {"0", 99.5, "100"},
      {"0.0", 2, "2.0"},
      {"0.0", 0.05, "0.1"},
      {"0.0", 1234.56, "1234.6"},
      {"0.", 12.7, "13"},
      {"0.##", 1.5, "1.5"},
      {"0.##", 1, "1"},
      {"0.##", 0.005, "0.01"},
      {"0.##", 1.999, "2"},
      {".00", 0.5, ".50"},
      {".00", 12.345, "12.35"},
      {".00", 0, ".00"},
      {"+0", 7, "+7"},
      {"+0", 0, "+0"},
      {"+0", -7, "-7"},
      {"P", 0.123, "12.30 %"},
      {"P", 1, "100.00 %"},
      {"#%", 1.5, "150%"},
      {"0%", 0.004, "0%"},
      {"0.00", 2.675, "2.68"},
      {"0.0", 1e20, "100000000000000000000.0"},
      {"00-00", 1234, "12-34"},
      {"0.00", 0.001, "0.00"},
  };
  for (const auto& [form, value, text] : cases) {
    EXPECT_EQ(Format("{0:" + std::string(form) + "}", value), text) << form << " of " << value;
  }
  EXPECT_EQ(Format("{0:00}:{1:00.0}", 7, 5L), "07:05.0");
  EXPECT_EQ(Format("{0:0.00}", 0.1f + 0.2f), "0.30");
}

TEST(Format, PlainNumbers) {
  EXPECT_EQ(TextOf(0.1f), "0.1");
  EXPECT_EQ(TextOf(1.0f / 3), "0.3333333");
  EXPECT_EQ(TextOf(-0.0f), "0");
  // A float shows at most seven significant digits: 1234567.8 rounds to 1234568, and one digit
  // more before the point switches to an exponent.
  EXPECT_EQ(TextOf(1234567.8f), "1234568");
  EXPECT_EQ(TextOf(12345678.0f), "1.234568E+07");
  EXPECT_EQ(TextOf(0.0001f), "0.0001");
  EXPECT_EQ(TextOf(0.00001f), "1E-05");
  EXPECT_EQ(TextOf(0.1 + 0.2), "0.3");
  EXPECT_EQ(TextOf(1e100), "1E+100");
  // The lowest value has no positive counterpart in 64 bits, so negating it first would overflow.
  EXPECT_EQ(TextOf(std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");
  EXPECT_EQ(TextOf(std::numeric_limits<std::uint64_t>::max()), "18446744073709551615");
  // An eight-bit number must not come out as a character.
  EXPECT_EQ(TextOf(std::uint8_t{200}), "200");
  EXPECT_EQ(TextOf(std::numeric_limits<float>::quiet_NaN(), "0.0"), "NaN");
}

TEST(Format, AnyArgument) {
  const std::string text = "text";
  const char* none = nullptr;
  EXPECT_EQ(Format("{1}{0}{1}", 'a', text), "textatext");
  EXPECT_EQ(Format("{0} {1}", true, false), "True False");
  EXPECT_EQ(Format("{0} {1} {2}", Weather::Rainy, Plain::First, Named()), "Rainy 7 named");
  // The brackets make it visible that each kind of "nothing" adds no text at all.
  EXPECT_EQ(Format("[{0}{1}{2}{3}{4}]", none, nullptr, std::nullopt, std::optional<int>(), std::shared_ptr<Named>()),
            "[]");
  EXPECT_EQ(Format("{0:00} {1}", std::optional<int>(3), std::make_shared<Named>()), "03 named");
  EXPECT_EQ(Format("{0}", Vec3(1, 2.5f, 0)), "(1.00, 2.50, 0.00)");
  EXPECT_EQ(Format("{{{0}}}", 1), "{1}");
  // An argument is never read as a format.
  EXPECT_EQ(Format("{0}", "{1} {"), "{1} {");
  // With no arguments the text is returned as it is, even with a stray brace that would throw
  // otherwise.
  EXPECT_EQ(Format("{0} {"), "{0} {");
}

TEST(Format, MalformedFormatsThrow) {
  // One argument is passed, so {1} is out of range; the long number must not wrap round to a valid
  // index.
  for (const char* bad : {"{1}", "{", "{0", "}", "{}", "{x}", "{-1}", "{99999999999999999999}", "{0 }", "{0}}"}) {
    EXPECT_THROW(Format(bad, 1), FormatError) << bad;
  }
}

TEST(Numbers, ExactReadsBack) {
  EXPECT_EQ(Exact(0.1f), "0.1");
  // Needs eight digits, one more than TextOf shows for a float.
  EXPECT_EQ(Exact(16777216.0f), "1.6777216E+07");
  for (const float value : {0.1f, 1.0f / 3, 16777217.0f, -1e-30f, std::numeric_limits<float>::max(), 0.0f}) {
    EXPECT_EQ(Parse<float>(Exact(value)), value);
  }
  EXPECT_EQ(Parse<double>(Exact(0.1 + 0.2)), 0.1 + 0.2);
}

TEST(Numbers, ParseTakesWholeTextsOnly) {
  EXPECT_EQ(Parse<int>(" -12\n"), -12);
  EXPECT_EQ(Parse<int>("+7"), 7);
  EXPECT_EQ(Parse<std::uint8_t>("255"), 255);
  EXPECT_EQ(Parse<float>("1.5e3"), 1500.0f);
  // 2147483648 is one above the largest int and must fail, not wrap to a negative.
  for (const char* bad : {"", " ", "12a", "1 2", "+-1", "++1", "1.5", "2147483648", "0x10"}) {
    EXPECT_FALSE(Parse<int>(bad)) << bad;
  }
  EXPECT_FALSE(Parse<std::uint8_t>("256"));
  EXPECT_FALSE(Parse<std::uint32_t>("-1"));
  // "nan" and "inf" are refused although common library parsers accept them.
  for (const char* bad : {"nan", "inf", "1e999", "1,5", "."}) {
    EXPECT_FALSE(Parse<double>(bad)) << bad;
  }
}

}  // namespace
}  // namespace engine
