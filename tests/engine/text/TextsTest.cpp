/*
 * Exercises the helpers for UTF-8 text: length and cutting, letter case, splitting and joining,
 * and the escape, percent, hex and Base64 codings. The common rule is that malformed input does no
 * harm: the text functions keep it as it is, while FromHex and FromBase64 return nothing.
 */
#include "engine/text/Texts.h"

#include <gtest/gtest.h>

#include "engine/text/Encoding.h"
#include "engine/text/Unicode.h"

namespace engine {
namespace {

TEST(Unicode, LengthsAndCutsCountSixteenBitUnits) {
  const std::string text = "aя€😀b";
  // The emoji takes two units and every other character one: 1+1+1+2+1.
  EXPECT_EQ(Length16(text), 6u);
  EXPECT_EQ(Cut16(text, 3), "aя€");
  EXPECT_EQ(Cut16(text, 4), "aя€");  // not half an emoji
  EXPECT_EQ(Cut16(text, 5), "aя€😀");
  EXPECT_EQ(Cut16(text, 100), text);
  // Broken bytes count one each and survive.
  for (const std::string broken : {"\xFF", "\xC3", "\xE2\x82", "\xC0\x80", "\xED\xA0\x80", "\xF5\x80\x80\x80"}) {
    // Overlong forms, encoded surrogates and values past U+10FFFF are broken as well, so ED A0 80
    // counts three.
    EXPECT_EQ(Length16(broken), broken.size());
    EXPECT_EQ(Cut16(broken + "x", 50), broken + "x");
    EXPECT_EQ(ToUpper(broken + "x"), broken + "X");
  }
}

TEST(Unicode, Case) {
  // The ß stays, since its usual capital is two letters.
  EXPECT_EQ(ToUpper("straße, привет ёжик їжак é 1"), "STRAßE, ПРИВЕТ ЁЖИК ЇЖАК É 1");
  EXPECT_EQ(ToLower("ПРИВЕТ İ ÀЀ"), ToLower("привет i àѐ"));
}

TEST(Texts, SplitAndJoin) {
  using Parts = std::vector<std::string>;
  EXPECT_EQ(Split("a,,b,", ","), (Parts{"a", "", "b", ""}));
  // An empty text still has one part, an empty one.
  EXPECT_EQ(Split("", ","), Parts{""});
  EXPECT_EQ(Split("a, b", ""), Parts{"a, b"});
  EXPECT_EQ(Join({"a", "", "b"}, ", "), "a, , b");
  EXPECT_EQ(Trim(" \t a b \r\n"), "a b");
  EXPECT_EQ(Trim("  "), "");
  EXPECT_EQ(TrimEnd("/a//", "/"), "/a");
  // Matches are taken from the left without overlap: "aa" becomes b and the last a stays.
  EXPECT_EQ(ReplaceAll("aaa", "aa", "b"), "ba");
  EXPECT_EQ(ReplaceAll("abc", "", "x"), "abc");
}

TEST(Encoding, EscapesSurviveWhenBroken) {
  EXPECT_EQ(DecodeEscapes("\\u041f\\u0440 \\uD83D\\ude00!"), "Пр 😀!");
  for (const char* broken : {"\\u", "\\u12", "\\u12G4", "\\uD83D", "\\uD83Dx", "\\uDE00", "\\uD83D\\u0041z", "\\n"}) {
    const std::string text = DecodeEscapes(broken);
    EXPECT_EQ(text, std::string(broken) == "\\uD83D\\u0041z" ? "\\uD83DAz" : broken);
  }
}

TEST(Encoding, RoundTrips) {
  EXPECT_EQ(PercentEncode("a b&я~/"), "a%20b%26%D1%8F~%2F");
  EXPECT_EQ(PercentDecode("a%20b%26%d1%8F~%2F"), "a b&я~/");
  EXPECT_EQ(PercentDecode("100% %4 %zz %"), "100% %4 %zz %");
  EXPECT_EQ(ToHex(std::string("\x00\xAB\x7F", 3)), "00AB7F");
  EXPECT_FALSE(FromHex("0"));
  // Lengths from 0 to 4 cover every amount of Base64 padding.
  for (const std::string bytes : {"", "f", "fo", "foo", "\xFF\xFE\x01z"}) {
    EXPECT_EQ(FromHex(ToHex(bytes)), bytes);
    EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
  }
  EXPECT_EQ(ToBase64("fo"), "Zm8=");
  for (const char* bad : {"Zm8", "Zm=8", "Z===", "====", "Zm8*", "Zm8=Zm8=", "Zm\n="}) {
    EXPECT_FALSE(FromBase64(bad)) << bad;
  }
}

}  // namespace
}  // namespace engine
