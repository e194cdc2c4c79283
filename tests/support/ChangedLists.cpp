/*
 * Copies the server's lists into a fresh temporary folder and applies the edits there in order, so
 * a later edit sees what an earlier one left.
 */
#include "tests/support/ChangedLists.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

namespace test {

// The first group holds the list's head and the line below it, and is put back. The lines after it
// go, up to the first empty one.
ChangedLists::Edit ChangedLists::Empty(const std::string& file, const std::string& list) {
  return {file, R"((\[)" + list + R"(\]\n.*\n)(.+\n)+)", "$1"};
}

ChangedLists::ChangedLists(const std::vector<Edit>& edits)
    : _folder((std::filesystem::temp_directory_path() / "lists-XXXXXX").string()) {
  if (mkdtemp(_folder.data()) == nullptr) {
    throw std::runtime_error("No temporary folder");
  }
  std::filesystem::copy("content/Server", _folder);
  for (const auto& [name, pattern, text] : edits) {
    const std::filesystem::path file = std::filesystem::path(_folder) / name;
    std::stringstream before;
    before << std::ifstream(file).rdbuf();
    const std::string after = std::regex_replace(before.str(), std::regex(pattern), text);
    EXPECT_NE(after, before.str()) << pattern;
    std::ofstream(file) << after;
  }
}

ChangedLists::~ChangedLists() {
  std::filesystem::remove_all(_folder);
}

}  // namespace test
