#pragma once

#include <optional>
#include <string>

// The numbers of the first languages that the game had.
// The game itself doesn't use it: CustomLanguageManager does the job.
class AvailableLanguagesHelper {
 public:
  // None and -1, with an error line, for those without a number.
  static std::optional<std::string> GetLanguage(int index);
  static int GetIndex(const std::string& lang);
};
