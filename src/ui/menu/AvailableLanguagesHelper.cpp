/*
 * Translates between a language name and its position in one fixed array, so both directions
 * agree. The order is the numbering: inserting a name in the middle shifts the numbers after it.
 */
#include "ui/menu/AvailableLanguagesHelper.h"

#include <algorithm>
#include <array>

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::Log;

namespace {
constexpr std::array LANGUAGES = {
    "English",  "Russian", "German", "French", "Spanish", "Portuguese (Brazil)", "Chinese (Simplified)",
    "Japanese", "Korean"};
}

std::optional<std::string> AvailableLanguagesHelper::GetLanguage(int index) {
  if (index < 0 || index >= std::ssize(LANGUAGES)) {
    Log::Error(Format("[AvailableLanguagesHelper.GetLanguage(int)] _indexToLangDict does not contain key {0}", index));
    return std::nullopt;
  }
  return LANGUAGES[index];
}

int AvailableLanguagesHelper::GetIndex(const std::string& lang) {
  Log::Info(Format("[AvailableLanguagesHelper.GetIndex(string)] lang={0}", lang));
  // A name that isn't found gives the distance to the end, 9 for these nine names, which is one
  // past the last valid index. The match is exact, including case.
  const auto index = static_cast<int>(std::find(LANGUAGES.begin(), LANGUAGES.end(), lang) - LANGUAGES.begin());
  if (index == std::ssize(LANGUAGES)) {
    Log::Error(Format("[AvailableLanguagesHelper.GetIndex(int)] _langToIndexDict does not contain key {0}", lang));
    return -1;
  }
  Log::Info(Format("[AvailableLanguagesHelper.GetIndex(string)] Contains. lang={0}, index={1}", lang, index));
  return index;
}
