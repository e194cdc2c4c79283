#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Key-value store that survives restarts. Written whole each time, so that a crash loses nothing older; also at quit
// and when the game goes to the background.
class Settings {
 public:
  static bool Has(std::string_view key);
  // A value of another type reads as the default.
  static int GetInt(std::string_view key, int fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static std::string GetText(std::string_view key, std::string_view fallback = {});
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string_view value);
  static void Delete(std::string_view key);
  static void DeleteAll();
  static void Save();

  // The file; the key of the protected values lies in a file of its own beside it. Reads it anew.
  static void UseFile(std::string path);
  // Keys whose texts are stored encrypted. An old plain value is read once and rewritten.
  static void Protect(std::vector<std::string> keys);
};

}  // namespace engine
