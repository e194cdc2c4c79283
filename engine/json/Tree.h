#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

struct JsonObject;

// One parsed value. Only the .cpp files of this folder look inside.
struct JsonValue {
  using Array = std::vector<JsonValue>;
  std::variant<std::monostate, bool, std::int64_t, double, std::string, Array, std::unique_ptr<JsonObject>> Data;

  const JsonObject* AsObject() const;
  const Array* AsArray() const { return std::get_if<Array>(&Data); }
  const std::string* AsText() const { return std::get_if<std::string>(&Data); }
  bool IsNull() const { return Data.index() == 0; }
  // "a text", for error lines.
  const char* KindName() const;

  // Of numbers, and of texts that hold one; none for others. Whole rounds halves to even, and gives none out of range.
  std::optional<std::int64_t> Whole() const;
  std::optional<double> Number() const;
};

// Members keep their order; of equal keys the last one counts.
struct JsonObject {
  struct Member {
    std::string Key;
    JsonValue Value;
  };
  std::vector<Member> Members;
  std::vector<std::uint32_t> Sorted;  // by key, once there are many

  const JsonValue* Find(std::string_view key) const;
  void Index();
};

inline const JsonObject* JsonValue::AsObject() const {
  const auto* object = std::get_if<std::unique_ptr<JsonObject>>(&Data);
  return object == nullptr ? nullptr : object->get();
}

// Throws ParseError with the place, never quoting the text.
std::unique_ptr<JsonValue> ParseJson(std::string_view text);

void AppendQuoted(std::string& out, std::string_view text);
void AppendNumber(std::string& out, std::int64_t value);
void AppendNumber(std::string& out, double value);
void AppendNumber(std::string& out, float value);
void AppendValue(std::string& out, const JsonValue& value);

}  // namespace engine
