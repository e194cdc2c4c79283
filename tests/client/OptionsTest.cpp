/*
 * Feeds made-up command lines to Options::Read and checks that words it can't use together throw
 * BadOption.
 */
#include "client/Options.h"

#include "tests/support/Support.h"

using client::BadOption;
using client::Options;

namespace {

Options Read(std::vector<std::string> words) {
  // Stands where a real argv has the program's name.
  words.insert(words.begin(), "client");
  std::vector<char*> texts;
  // The pointers lead into words, so it mustn't grow or change after this.
  std::ranges::transform(words, std::back_inserter(texts), [](std::string& word) { return word.data(); });
  return Options::Read(static_cast<int>(texts.size()), texts.data());
}

}  // namespace

TEST(OptionsTest, RefusesWhatItWouldIgnore) {
  EXPECT_EQ(Read({"--stepped", "--script", "-", "--set", "modes/team/limit=9"}).ServerChanges.size(), 1);
  // The words accepted above, less --stepped: --set needs it.
  EXPECT_THROW(Read({"--script", "-", "--set", "modes/team/limit=9"}), BadOption);
  EXPECT_THROW(Read({"--outfit", "{}"}), BadOption);
  EXPECT_THROW(Read({"--stepped"}), BadOption);
  EXPECT_THROW(Read({"--sat"}), BadOption);
  EXPECT_THROW(Read({"--size", "1280"}), BadOption);
  EXPECT_THROW(Read({"--content", "/no/such/folder"}), BadOption);
}
