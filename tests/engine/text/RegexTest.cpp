/*
 * Tries the regular expressions on UTF-8 text: searching, matching whole texts and replacing,
 * including broken bytes and very long input. Find yields a match whose groups go by name or
 * number; a bad pattern or a hopeless search throws.
 */
#include "engine/text/Regex.h"

#include <gtest/gtest.h>

#include "engine/core/Error.h"

namespace engine {
namespace {

TEST(Regex, NamedAndNumberedGroups) {
  const Regex date("(?<y>[0-9]{4})-(?<m>[0-9]{2})(T)?");
  const auto match = date.Find("on 2024-05, 2025-06T");
  ASSERT_TRUE(match);
  EXPECT_EQ(match->Position(), 3u);
  EXPECT_EQ(match->Text(), "2024-05");
  EXPECT_EQ(match->Group("y"), "2024");
  EXPECT_EQ(match->Group(2), "05");
  // Group 3 exists but took no part, so it is empty; the unknown groups below throw.
  EXPECT_EQ(match->Group(3), "");
  EXPECT_THROW(match->Group("d"), KeyMissing);
  EXPECT_THROW(match->Group(4), KeyMissing);
  EXPECT_EQ(date.FindAll("on 2024-05, 2025-06T").at(1).Group(3), "T");
  EXPECT_FALSE(date.Find("2024"));
}

TEST(Regex, WholeTextsCaseAndCyrillic) {
  const Regex name("[a-zа-яё0-9]{3,16}", Regex::Case::Ignore);
  EXPECT_TRUE(name.Fits("ПриветЁ"));
  EXPECT_FALSE(name.Fits("Привет!"));
  EXPECT_TRUE(name.IsIn("Привет!"));
  // The first choice, "a", leaves the b over, so the match must go back and try "ab".
  EXPECT_TRUE(Regex("a|ab").Fits("ab"));
  EXPECT_TRUE(Regex("^.$").IsIn("😀"));
  EXPECT_FALSE(Regex("[а-я]").IsIn("\xD0"));
}

TEST(Regex, ReplaceTakesTheShortestMatches) {
  const Regex markup("\\[(.*?)\\]", Regex::Case::Ignore);
  EXPECT_EQ(markup.Replace("[ff0000]a[-] [b\n] c]", ""), "a [b\n] c]");
  // Empty matches count too: before a, after x and at the end. None may split the two bytes of я.
  EXPECT_EQ(Regex("x*").Replace("axя", "-"), "-a--я-");
  EXPECT_EQ(markup.Replace("\xFF[b]\xD0[b]я", ""), "\xFF\xD0я");
  // The replacement is plain text; $1 does not stand for a group.
  EXPECT_EQ(Regex("a").Replace("aba", "$1\\"), "$1\\b$1\\");
}

TEST(Regex, LongTexts) {
  std::string text;
  for (int i = 0; i < 20'000; ++i) {
    text += "[b]я";
  }
  // What remains is 20,000 times я, at two bytes each.
  EXPECT_EQ(Regex("\\[(.*?)\\]").Replace(text, "").size(), 40'000u);
  EXPECT_TRUE(Regex("(a|b)*").Fits(std::string(100'000, 'a')));
  // What would take for ever is given up.
  EXPECT_THROW(Regex("(a+)+$").IsIn(std::string(100, 'a') + "b"), InvalidOperation);
  EXPECT_THROW(Regex("(a"), ParseError);
}

}  // namespace
}  // namespace engine
