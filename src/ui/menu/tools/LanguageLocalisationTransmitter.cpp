/*
 * Picks entries out of translation files and writes their keys and texts to files when the
 * component starts. Extract gathers pairs of msgid and msgstr and filters them by key, and
 * OnStarted runs it on both languages. Line n of the values belongs to line n of the keys; the
 * English values line up with them only if both sources hold the same wanted keys in the same
 * order.
 */
#include "ui/menu/tools/LanguageLocalisationTransmitter.h"

#include <fstream>
#include <optional>
#include <set>
#include <sstream>

#include "engine/assets/Assets.h"
#include "engine/core/Error.h"
#include "engine/text/Texts.h"

REGISTER(LanguageLocalisationTransmitter)

using engine::Contains;

namespace {

struct Column {
  std::string Keys;
  std::string Values;
};

// The text of a line such as: msgid "text"
std::optional<std::string> Quoted(const std::string& line, const std::string& word) {
  // For msgid "ak" the line has 10 characters and the start 7, which leaves 10 - 7 - 1 = 2 without
  // the closing quote.
  const std::string start = word + " \"";
  return line.size() > start.size() && line.starts_with(start)
             ? std::optional(line.substr(start.size(), line.size() - start.size() - 1))
             : std::nullopt;
}

// Of a key that comes twice, the first counts.
Column Extract(const std::string& file, const std::string& neededKey) {
  Column column;
  std::set<std::string> known;
  std::optional<std::string> key;
  std::optional<std::string> value;
  std::istringstream text(engine::Assets::Load<engine::TextAsset>("Languages/" + file)->Text());
  for (std::string line; std::getline(text, line);) {
    // After a Windows line end a \r is left, and Quoted would cut that off instead of the closing
    // quote.
    line = engine::TrimEnd(line, "\r");
    if (const auto id = Quoted(line, "msgid")) {
      key = id;
    } else if (const auto translation = Quoted(line, "msgstr")) {
      value = translation;
    } else if (key && value) {
      const bool isOfItem = Contains(*key, "img") || Contains(*key, "desc") || Contains(*key, "name");
      // The insertion stands last, so that only keys which pass the filters are marked as known.
      if (isOfItem && Contains(*key, neededKey) && known.insert(*key).second) {
        column.Keys += *key + '\n';
        // A spreadsheet would take it for a formula.
        column.Values += (value->starts_with('+') ? engine::ReplaceAll(*value, "+", "'+") : *value) + '\n';
      }
      key = value = std::nullopt;
    }
  }
  return column;
}

void Write(const std::string& path, const std::string& text) {
  // The flush is part of the test, so that a failed write throws as well as a failed opening.
  if (!(std::ofstream(path) << text << std::flush)) {
    throw engine::InvalidOperation("Can't write " + path);
  }
}

}  // namespace

void LanguageLocalisationTransmitter::OnStarted() {
  const Column own = Extract("default", NeededKey);
  Write(neededKeysFile, own.Keys);
  Write(neededValuesFile, own.Values);
  Write(neededEnglishValuesFile, Extract("default_eng", NeededKey).Values);
}
