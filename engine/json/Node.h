#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct JsonValue;

// A parsed JSON value. Cheap to copy: parts share the parsed document.
class JsonNode {
 public:
  enum class Kind { Null, Bool, Number, Text, Array, Object };

  JsonNode() = default;
  // Any top level. Throws ParseError with line and column, never quoting the text. Nesting and size are limited.
  static JsonNode Parse(std::string_view text);

  Kind GetKind() const;
  bool IsNull() const { return GetKind() == Kind::Null; }
  bool IsObject() const { return GetKind() == Kind::Object; }
  bool IsArray() const { return GetKind() == Kind::Array; }
  bool IsText() const { return GetKind() == Kind::Text; }
  bool IsNumber() const { return GetKind() == Kind::Number; }
  bool IsBool() const { return GetKind() == Kind::Bool; }

  bool Has(std::string_view key) const;
  // A null node when absent.
  JsonNode operator[](std::string_view key) const;
  JsonNode operator[](std::size_t index) const;
  std::size_t Count() const;
  // The members of an object, in order; empty for other kinds.
  std::vector<std::pair<std::string, JsonNode>> Members() const;
  std::vector<JsonNode> Items() const;

  // Also from decimal texts, halves to even. Anything else throws BadCast; out of range throws Overflow.
  std::int64_t ToInt64() const;
  int ToInt() const;
  std::uint32_t ToUnsigned() const;
  double ToDouble() const;
  float ToFloat() const { return static_cast<float>(ToDouble()); }
  bool ToBool() const;
  // Only of a JSON text.
  const std::string& ToText() const;
  // Compact JSON of this part.
  std::string Write() const;

 private:
  friend class JsonFiller;
  JsonNode(std::shared_ptr<const JsonValue> document, const JsonValue* value)
      : _document(std::move(document)), _value(value) {}
  const JsonValue& Value() const;

  std::shared_ptr<const JsonValue> _document;  // keeps the whole alive
  const JsonValue* _value = nullptr;
};

}  // namespace engine
