#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "engine/json/Json.h"

namespace engine {

// Writes what is no record, compact and in the order of the calls:
// JsonWriter().Object().Member("id", 5).Key("items").Array().Value(1).Value("two").End().End().Text()
class JsonWriter {
 public:
  JsonWriter& Object() { return Open('{', '}'); }
  JsonWriter& Array() { return Open('[', ']'); }
  // Closes the innermost object or array.
  JsonWriter& End();

  JsonWriter& Key(std::string_view key);
  // Anything that Json::Write takes, texts, and parsed nodes.
  template <class T>
  JsonWriter& Value(const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      return Raw(Json::Quote(value));
    } else if constexpr (std::is_same_v<T, JsonNode>) {
      return Raw(value.Write());
    } else {
      return Raw(Json::Write(value));
    }
  }
  JsonWriter& Null() { return Raw("null"); }
  template <class T>
  JsonWriter& Member(std::string_view key, const T& value) {
    return Key(key).Value(value);
  }
  // A text that is JSON already.
  JsonWriter& Raw(std::string_view json);

  const std::string& Text() const { return _text; }

 private:
  JsonWriter& Open(char open, char close);
  void Separate();

  std::string _text;
  std::string _open;  // what closes the objects and arrays that are open
};

}  // namespace engine
