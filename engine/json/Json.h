#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/json/Node.h"
#include "engine/reflect/TypeInfo.h"

namespace engine {

// Records to and from JSON. The key is the field's name. Unknown keys are ignored, a missing or null one leaves the
// constructor's value; a std::optional or shared_ptr field tells absent from empty.
class Json {
 public:
  // Nothing for an empty text. Throws ParseError for a bad one and for a top level that isn't an object, without
  // quoting the text. A member of the wrong type keeps its default and is logged by its path.
  template <class T>
  static std::optional<T> Read(std::string_view text) {
    std::optional<T> record(std::in_place);
    return ReadInto(text, TypeOf<T>(), &*record) ? std::move(record) : std::nullopt;
  }
  template <class T>
  static T Read(const JsonNode& node) {
    T value{};
    ReadNode(node, TypeOf<T>(), &value);
    return value;
  }
  // Compact, members in declared or inserted order.
  template <class T>
  static std::string Write(const T& value) {
    return WriteValue(TypeOf<T>(), &value);
  }
  static std::string Quote(std::string_view text);

  // ---- for those who walk registered fields themselves
  static bool ReadInto(std::string_view text, const TypeInfo& type, void* value);
  // False when the node has another type; the value keeps what it had.
  static bool ReadNode(const JsonNode& node, const TypeInfo& type, void* value);
  static std::string WriteValue(const TypeInfo& type, const void* value);

  // Another form for one type, in place of its fields.
  using CustomRead = bool (*)(const JsonNode& node, void* value);
  using CustomWrite = std::string (*)(const void* value);
  static void SetForm(const TypeInfo& type, CustomRead read, CustomWrite write);
};

}  // namespace engine
