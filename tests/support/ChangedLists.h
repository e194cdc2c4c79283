#pragma once

#include <string>
#include <vector>

namespace test {

// A copy of the server's lists, as somebody else might have them. It ends with the test.
class ChangedLists {
 public:
  // A pattern in one of the files, and what takes the place of each match.
  struct Edit {
    std::string File;
    std::string Pattern;
    std::string Text;
  };
  // Keeps the head.
  static Edit Empty(const std::string& file, const std::string& list);

  explicit ChangedLists(const std::vector<Edit>& edits);
  ~ChangedLists();
  ChangedLists(const ChangedLists&) = delete;
  ChangedLists& operator=(const ChangedLists&) = delete;

  const std::string& Folder() const { return _folder; }

 private:
  std::string _folder;
};

}  // namespace test
