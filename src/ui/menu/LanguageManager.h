#pragma once

#include <string>
#include <string_view>

#include "engine/text/Format.h"

// The look-up from before the localisation tables. It translates nothing; a few callers still show what it gives.
class LanguageManager {
 public:
  static std::string GetText(std::string_view key) { return "Kw-" + std::string(key); }
  template <class... Args>
  static std::string GetTextFormat(std::string_view key, const Args&... arguments) {
    return Format(GetText(key), arguments...);
  }
};
