/*
 * Text helpers that keep no state between calls, apart from patterns built once: they format money
 * and vectors, compare versions, clean and cut strings, log long texts in rows and list files. A
 * few more pass on what the engine's App knows about the device. Lengths in Truncate and CutAndLog
 * are counted in UTF-16 units, while the strings themselves are cut by bytes.
 */
#include <filesystem>

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/text/Regex.h"
#include "engine/text/Texts.h"
#include "engine/text/Unicode.h"
#include "foundation/Utils.h"

namespace Vexil {

std::string Utils::GetMoneyFormattedStr(int money) {
  // Negative amounts end here too and stay ungrouped: -5000 gives "-5000".
  if (money < 1000) {
    return Format("{0}", money);
  }
  if (money < 1'000'000) {
    return Format("{0} {1:000}", money / 1000, money % 1000);
  }
  // For 1234567 the groups are 1, then 234567 / 1000 = 234, then 567. The first group isn't split
  // further, so 1234567890 gives "1234 567 890".
  return Format("{0} {1:000} {2:000}", money / 1'000'000, money % 1'000'000 / 1000, money % 1000);
}

// Compares number by number, so "1.10" is newer than "1.9". Only as many numbers as both versions
// have are compared: "1.2" and "1.2.5" give 0.
int Utils::CompareVersion(std::string_view version1, std::string_view version2) {
  static const engine::Regex number("[0-9]+");
  const auto numbers1 = number.FindAll(version1);
  const auto numbers2 = number.FindAll(version2);
  const auto read = [](const engine::Regex::Match& digits) {
    // A number that doesn't fit an int throws, but numbers after the first difference are not
    // read.
    const std::optional<int> value = engine::Parse<int>(digits.Text());
    return value ? *value : throw engine::Overflow("A version holds a number beyond 32 bits");
  };
  for (std::size_t i = 0; i < std::min(numbers1.size(), numbers2.size()); ++i) {
    const int first = read(numbers1[i]);
    const int second = read(numbers2[i]);
    if (first != second) {
      return first > second ? 1 : -1;
    }
  }
  return 0;
}

std::string Utils::WrapJsonArray(std::string_view json) {
  return "{\"items\":" + std::string(json) + "}";
}
std::string Utils::StripBBCode(std::string_view text) {
  // The match is lazy, so "[b]hi[/b]" leaves "hi"; a greedy one would remove everything from the
  // first bracket to the last.
  static const engine::Regex code("\\[(.*?)\\]");
  return code.Replace(text, "");
}
std::string Utils::Truncate(std::string_view text, int maxLength) {
  // A negative limit becomes 0, as the cast would turn it into a huge one.
  return engine::Cut16(text, static_cast<std::size_t>(std::max(maxLength, 0)));
}
bool Utils::DoesStringContainAnyCharacterExceptOfSpaces(std::string_view text) {
  return text.find_first_not_of(' ') != std::string_view::npos;
}
std::string Utils::ReplacePathSlashes(std::string_view path) {
  return engine::ReplaceAll(path, "\\", "/");
}
std::string Utils::Vector2ToStringPrecisely(const engine::Vec2& vector) {
  return Format("({0}, {1})", vector.x, vector.y);
}
std::string Utils::Vector3ToStringPrecisely(const engine::Vec3& vector) {
  return Format("({0}, {1}, {2})", vector.x, vector.y, vector.z);
}
std::string Utils::GetInfo(const engine::HandlerInfo* handler) {
  if (handler == nullptr) {
    return "null";
  }
  return Format("{0}.{1}:{2}", handler->Class, handler->Method, reinterpret_cast<std::uintptr_t>(handler->Target));
}
std::string Utils::GetRelatedLanguage(std::string_view language) {
  return language == "Belarusian" || language == "Ukrainian" ? "Russian" : std::string(language);
}

// maxRowLength must be above zero, because the total in each row's heading divides by it. Rows
// count from 0: 10 units in rows of 4 are headed 0/2, 1/2 and 2/2.
void Utils::CutAndLog(std::string_view text, int maxRowLength) {
  const int length = static_cast<int>(engine::Length16(text));
  engine::Log::Info(Format("[CutAndLog] START! Lenght={0}", length));
  if (text.empty()) {
    engine::Log::Error("[CutAndLog] 'str' is null or empty");
  } else if (length <= maxRowLength) {
    engine::Log::Info(Format("chunk 1/1:\n{0}", text));
  } else {
    for (int i = 0; !text.empty(); ++i) {
      std::string row = engine::Cut16(text, static_cast<std::size_t>(maxRowLength));
      // Without this an empty row would remove nothing from the text and the loop would not end.
      // Two units hold any single character.
      if (row.empty()) {
        row = engine::Cut16(text, 2);  // a character that is longer than a row
      }
      engine::Log::Info(Format("chunk {0}/{1}:\n{2}", i, length / maxRowLength, row));
      text.remove_prefix(row.size());
    }
  }
  engine::Log::Info(Format("[CutAndLog] END! Lenght={0}", length));
}

std::vector<std::string> Utils::GetFilenamesFromDirectory(const std::string& folder, const std::string& extension) {
  std::vector<std::string> names;
  std::error_code failed;
  // A folder that can't be opened gives an empty list, since the error goes into the code instead
  // of being thrown.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, failed)) {
    // One more letter is allowed: "jpe" also finds ".jpeg".
    const std::string found = entry.path().extension().string();
    if (entry.is_regular_file(failed) && found.starts_with("." + extension) && found.size() <= extension.size() + 2) {
      // Names are relative to the folder and keep subfolders: "Maps/a/b.txt" found in "Maps" for
      // "txt" becomes "/a/b".
      names.push_back(engine::ReplaceAll(entry.path().string().substr(folder.size()), "." + extension, ""));
    }
  }
  // The file system promises no order, so sorting makes the result repeatable.
  std::sort(names.begin(), names.end());
  return names;
}
std::string Utils::GetUserIP() {
  return engine::App::HostAddress();
}
std::string Utils::GetDeviceID() {
  return engine::App::DeviceId();
}
void Utils::PrintDeviceIDsInfo() {
  // The id is part of the log-in, so only its start is shown.
  engine::Log::Info(Format("[DeviceInfo] Utils.GetDeviceID()={0}...", GetDeviceID().substr(0, 4)));
}
int Utils::GetSDKInt() {
  return engine::App::SdkLevel();
}

}  // namespace Vexil
