/*
 * Keeps the settings in memory as a map from key to int, float or text, and writes them as one
 * JSON file. The static methods of Settings pass their calls to a single Store, which reads its
 * file at the first access to a value unless Open came before. Changes only set _changed; Save
 * then writes the whole map, on request, at quitting or when the game is paused. Texts under a
 * protected key are sealed in the file, while the map holds them in clear.
 */
#include "engine/settings/Settings.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <variant>

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/settings/SafeFile.h"
#include "engine/settings/SecretBox.h"
#include "engine/text/Encoding.h"

namespace engine {

namespace {

using Value = std::variant<int, float, std::string>;

// The file: one part for each type, so that a value keeps its own.
struct File {
  OrderedMap<std::string, int> ints;
  OrderedMap<std::string, float> floats;
  OrderedMap<std::string, std::string> texts;
  OrderedMap<std::string, std::string> secrets;  // sealed, as Base64
  FIELDS(ints, floats, texts, secrets)
};

class Store {
 public:
  static Store& Instance() {
    static Store& store = *new Store;  // the last save comes late
    return store;
  }

  // _path is empty until the first Open, so it also tells whether a file has been read.
  std::map<std::string, Value, std::less<>>& Values() {
    if (_path.empty()) {
      Open(App::DataFolder() + "settings.json");
    }
    return _values;
  }

  template <class T>
  T Get(std::string_view key, T fallback) {
    const auto found = Values().find(key);
    const T* value = found == Values().end() ? nullptr : std::get_if<T>(&found->second);
    return value == nullptr ? fallback : *value;
  }

  void Set(std::string_view key, Value value) {
    // A new key starts as the int 0, so setting 0 there would look like no change; isNew catches
    // that. A value of another type counts as different.
    const auto [stored, isNew] = Values().try_emplace(std::string(key));
    _changed = _changed || isNew || stored->second != value;
    stored->second = std::move(value);
  }

  void Delete(std::string_view key) {
    if (const auto found = Values().find(key); found != Values().end()) {
      Values().erase(found);
      _changed = true;
    }
  }
  void DeleteAll() {
    _changed = _changed || !Values().empty();
    _values.clear();
  }

  void Open(std::string path) {
    _path = std::move(path);
    // Values that weren't saved are dropped here. _protected stays, so names given before the file
    // was read still count in HideSecrets below.
    _values.clear();
    _plain.clear();
    _changed = false;
    std::error_code none;
    std::string fault;
    std::optional<File> read;
    try {
      read = Json::Read<File>(ReadWholeFile(_path));
      // A missing file is no fault, as at the first start; one that exists but yields nothing is.
      fault = read || !std::filesystem::exists(_path, none) ? "" : "There is nothing to read";
    } catch (const ParseError& error) {
      fault = error.Message();
    }
    const File file = read.value_or(File());
    const SecretBox box(_path + ".key");
    // The parts are read in turn and a later one overwrites, so a sealed text wins over a plain
    // one with the same key.
    for (const auto& [key, value] : file.ints) {
      _values[key] = value;
    }
    for (const auto& [key, value] : file.floats) {
      _values[key] = value;
    }
    for (const auto& [key, value] : file.texts) {
      _plain.insert(key);
      _values[key] = value;
    }
    for (const auto& [key, value] : file.secrets) {
      if (const std::optional<std::string> text = box.Open(FromBase64(value).value_or(""), key)) {
        _values[key] = *text;
        _protected.insert(key);  // also before the game names it
      } else {
        // The key stays out of the map, so unless it is set again the next save leaves it out too.
        // Only the last fault is reported.
        fault = "The protected " + key + " can't be opened";
      }
    }
    if (!fault.empty()) {
      // This must come before HideSecrets, which may replace the file at once. _changed makes the
      // next Save write what could be read, even if no value is set until then.
      const std::string kept = SetAside(_path);
      Log::Error("The settings can't all be read, " + _path + ": " + fault + ". The old file is kept as " + kept);
      _changed = true;
    }
    HideSecrets();
  }

  void Protect(std::vector<std::string> keys) {
    _protected.insert(std::make_move_iterator(keys.begin()), std::make_move_iterator(keys.end()));
    // Without a path nothing has been read yet; Open then does this check with the names noted
    // here.
    if (!_path.empty()) {
      HideSecrets();
    }
  }

  void Save() {
    if (!_changed) {
      return;
    }
    SecretBox box(_path + ".key");
    File file;
    // Built anew along with the file, so that it holds just the texts that are written in clear.
    _plain.clear();
    for (const auto& [key, value] : _values) {
      if (const int* number = std::get_if<int>(&value)) {
        file.ints[key] = *number;
      } else if (const float* real = std::get_if<float>(&value)) {
        file.floats[key] = *real;
      } else if (_protected.contains(key)) {
        file.secrets[key] = ToBase64(box.Seal(std::get<std::string>(value), key));
      } else {
        file.texts[key] = std::get<std::string>(value);
        _plain.insert(key);
      }
    }
    ReplaceFile(_path, Json::Write(file));
    // Cleared only after the file is replaced: if that throws, the next Save tries again.
    _changed = false;
  }

 private:
  Store() {
    App::OnQuitting().Add(+[] { Settings::Save(); });
    App::OnPaused().Add(+[](bool paused) {
      if (paused) {
        Settings::Save();
      }
    });
  }

  // Older versions stored them as they are.
  void HideSecrets() {
    // One match is enough to write the whole file anew at once, instead of leaving the text
    // readable until the next save.
    if (std::any_of(_protected.begin(), _protected.end(), [this](const auto& key) { return _plain.contains(key); })) {
      _changed = true;
      Settings::Save();
    }
  }

  std::string _path;
  std::map<std::string, Value, std::less<>> _values;
  std::set<std::string> _protected;
  std::set<std::string> _plain;  // the texts that the file shows
  bool _changed = false;
};

}  // namespace

bool Settings::Has(std::string_view key) {
  return Store::Instance().Values().contains(key);
}
int Settings::GetInt(std::string_view key, int fallback) {
  return Store::Instance().Get(key, fallback);
}
float Settings::GetFloat(std::string_view key, float fallback) {
  return Store::Instance().Get(key, fallback);
}
std::string Settings::GetText(std::string_view key, std::string_view fallback) {
  return Store::Instance().Get(key, std::string(fallback));
}
void Settings::SetInt(std::string_view key, int value) {
  Store::Instance().Set(key, value);
}
void Settings::SetFloat(std::string_view key, float value) {
  Store::Instance().Set(key, value);
}
void Settings::SetText(std::string_view key, std::string_view value) {
  Store::Instance().Set(key, std::string(value));
}
void Settings::Delete(std::string_view key) {
  Store::Instance().Delete(key);
}
void Settings::DeleteAll() {
  Store::Instance().DeleteAll();
}
void Settings::Save() {
  Guarded([] { Store::Instance().Save(); });
}
void Settings::UseFile(std::string path) {
  Store::Instance().Open(std::move(path));
}
void Settings::Protect(std::vector<std::string> keys) {
  Store::Instance().Protect(std::move(keys));
}

}  // namespace engine
