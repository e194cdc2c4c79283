#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"

namespace engine {

// The texts of the game by term, in the language that the player chose. They stand in files "Localisation/*.json":
//
//   {"languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"}],
//    "terms": {
//      "Gui/txtYes": ["Yes", "Да"],
//      "Gui/txtNo": ["No", "Нет"]
//   }}
//
// An empty or missing text shows in the first language, and is reported as missing.
class Localisation {
 public:
  // The text as it stands in the table; an unknown term gives itself.
  static std::string Translate(std::string_view term, bool fixRightToLeft = false);
  static bool HasTerm(std::string_view term);
  // What shows while no table has the term; it is reported as missing all the same.
  static void SetFallback(const std::string& term, const std::string& text);
  // In the order of the tables.
  static std::vector<std::string> Terms();

  // "English". Kept across restarts; an unknown name changes nothing.
  static std::string Language();
  static void SetLanguage(std::string_view name);
  static std::vector<std::string> Languages();
  // "en", "pt-BR"; without the disabled ones.
  static std::vector<std::string> LanguageCodes();
  static Event<>& OnLanguageChanged();
  // Labels show their terms again.
  static void Refresh();

  // Reads the tables "Localisation/*" below the asset roots anew.
  static void Reload();
};

}  // namespace engine
