/*
 * Looks up texts by term for a current language, which is held as an index into the list of
 * languages. One shared Package is filled from the table files on first use and again by Reload.
 * Languages are merged across files by their code, so one index serves both the list of languages
 * and the texts of a term. The saved setting picks the language, then the application's own
 * language, then the first entry. SetLanguage moves the index, stores the name and raises the
 * event through Refresh.
 */
#include "engine/localisation/Localisation.h"

#include <algorithm>
#include <unordered_map>

#include "engine/assets/Assets.h"
#include "engine/assets/KnownKeys.h"
#include "engine/assets/Missing.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/OrderedMap.h"
#include "engine/json/Json.h"
#include "engine/settings/Settings.h"

namespace engine {

namespace {

constexpr const char* SETTING = "Language";

struct LanguageEntry {
  std::string code;
  std::string name;
  bool disabled = false;
  FIELDS(code, name, disabled)
};

// A file: the languages, and each term on a line of its own with its texts in their order.
struct Table {
  std::vector<LanguageEntry> languages;
  OrderedMap<std::string, std::vector<std::string>> terms;
  FIELDS(languages, terms)
};

// The texts of a term are laid out by the index in Languages, but their list may be shorter than
// Languages, so check its size before indexing with Current.
struct Package {
  std::vector<LanguageEntry> Languages;
  OrderedMap<std::string, std::vector<std::string>> Terms;
  std::size_t Current = 0;
  bool Loaded = false;

  std::optional<std::size_t> Find(std::string_view name) const {
    const auto found =
        std::find_if(Languages.begin(), Languages.end(), [&](const LanguageEntry& e) { return e.name == name; });
    // A disabled language counts as not found, so neither the setting nor SetLanguage can choose
    // it.
    return found == Languages.end() || found->disabled ? std::nullopt
                                                       : std::optional<std::size_t>(found - Languages.begin());
  }

  // Tables needn't list the languages alike.
  void Add(const Table& table, const std::string& file) {
    std::vector<std::size_t> places;
    for (const LanguageEntry& language : table.languages) {
      const auto known = std::find_if(Languages.begin(), Languages.end(),
                                      [&](const LanguageEntry& other) { return other.code == language.code; });
      // Maps this file's order to the shared one: with en and ru known, a file listing ru and de
      // gets places 1 and 2. The index is taken before push_back, which may invalidate the
      // iterator; for a new language it is just where push_back puts it.
      places.push_back(static_cast<std::size_t>(known - Languages.begin()));
      if (known == Languages.end()) {
        Languages.push_back(language);
      }
    }
    for (const auto& [term, texts] : table.terms) {
      // The first table to bring a term keeps it. The size check also keeps places[i] below within
      // its bounds.
      if (Terms.contains(term) || texts.size() > places.size()) {
        Log::Error(file + ": " + term + (Terms.contains(term) ? " is there twice" : " has more texts than languages"));
        continue;
      }
      std::vector<std::string>& stored = Terms[term];
      for (std::size_t i = 0; i < texts.size(); ++i) {
        // Only ever grows the list, and languages skipped on the way get empty texts: a lone text
        // for place 2 is stored as "", "", text.
        stored.resize(std::max(stored.size(), places[i] + 1));
        stored[places[i]] = texts[i];
      }
    }
  }

  void Load() {
    *this = Package();
    // Set before the files are read, so that Shared() doesn't load again when called meanwhile, or
    // after a load that found nothing.
    Loaded = true;
    for (const std::string& path : Assets::PathsIn("Localisation")) {
      if (const std::unique_ptr<AssetFile> file = Assets::Read(path, ".json")) {
        // An Error costs only the file it comes from; the loop goes on with the next one.
        try {
          ExpectOnly({"languages", "terms"}, JsonNode::Parse(file->Bytes));
          Add(Json::Read<Table>(file->Bytes).value_or(Table()), file->FullPath);
        } catch (const Error& error) {
          Log::Error(file->FullPath + ": " + error.Message());
        }
      }
    }
    const std::optional<std::size_t> chosen = Find(Settings::GetText(SETTING));
    // This may be 0 with no languages at all, so Language() checks for an empty list before it
    // indexes.
    Current = chosen ? *chosen : Find(App::Language()).value_or(0);
  }
};

Package& Shared() {
  static Package package;
  if (!package.Loaded) {
    package.Load();
  }
  return package;
}

std::unordered_map<std::string, std::string>& Fallbacks() {
  static std::unordered_map<std::string, std::string> fallbacks;
  return fallbacks;
}

}  // namespace

std::string Localisation::Translate(std::string_view term, bool) {
  const Package& package = Shared();
  const std::string key(term);
  const auto found = package.Terms.find(key);
  if (found == package.Terms.end()) {
    // Names and finished texts come this way too; a term has a group and no blanks.
    if (term.find('/') != term.npos && term.find(' ') == term.npos &&
        std::isalpha(static_cast<unsigned char>(term[0]))) {
      // "Gui/txtYes" gets here, "Yes" and "1/2" don't. The search for '/' has to come first: it
      // proves that term[0] exists.
      Missing::Report("term", term);
    }
    const auto fallback = Fallbacks().find(key);
    return fallback == Fallbacks().end() ? key : fallback->second;
  }
  // What isn't translated yet shows in the first language.
  const std::vector<std::string>& texts = found->second;
  if (package.Current < texts.size() && !texts[package.Current].empty()) {
    return texts[package.Current];
  }
  Missing::Report(Language() + " text of", term);
  return texts.empty() ? std::string() : texts.front();
}

bool Localisation::HasTerm(std::string_view term) {
  return Shared().Terms.contains(std::string(term));
}

void Localisation::SetFallback(const std::string& term, const std::string& text) {
  Fallbacks()[term] = text;
}

std::vector<std::string> Localisation::Terms() {
  std::vector<std::string> terms;
  for (const auto& [term, texts] : Shared().Terms) {
    terms.push_back(term);
  }
  return terms;
}

std::string Localisation::Language() {
  const Package& package = Shared();
  return package.Languages.empty() ? std::string() : package.Languages[package.Current].name;
}

void Localisation::SetLanguage(std::string_view name) {
  const std::optional<std::size_t> chosen = Shared().Find(name);
  // An unknown or disabled name, or the language already in use, neither writes the setting nor
  // raises the event.
  if (chosen && *chosen != Shared().Current) {
    Shared().Current = *chosen;
    Settings::SetText(SETTING, name);
    Refresh();
  }
}

std::vector<std::string> Localisation::Languages() {
  std::vector<std::string> names;
  for (const LanguageEntry& language : Shared().Languages) {
    if (!language.disabled) {
      names.push_back(language.name);
    }
  }
  return names;
}

std::vector<std::string> Localisation::LanguageCodes() {
  std::vector<std::string> codes;
  for (const LanguageEntry& language : Shared().Languages) {
    if (!language.disabled) {
      codes.push_back(language.code);
    }
  }
  return codes;
}

Event<>& Localisation::OnLanguageChanged() {
  static Event<> event;
  return event;
}

void Localisation::Refresh() {
  OnLanguageChanged()();
}

void Localisation::Reload() {
  // Replaces the whole Package and chooses the language anew from the setting. Fallbacks live
  // outside it and survive.
  Shared().Load();
  Refresh();
}

}  // namespace engine
