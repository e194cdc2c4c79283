/*
 * Gives read access to a parsed document through small nodes, each holding a share of the whole
 * and a pointer to its own part. Lookups that find nothing return an empty node, which behaves as
 * JSON null, so they can be chained without checks. The conversions are strict instead: they throw
 * BadCast for a wrong kind and Overflow for a number out of range.
 */
#include "engine/json/Node.h"

#include <limits>

#include "engine/core/Error.h"
#include "engine/json/Tree.h"

namespace engine {

namespace {
// T must be narrower than 64 bits, so that its limits convert to int64 unchanged. For uint32,
// 4294967295 passes and -1 throws.
template <class T>
T Narrow(std::int64_t value) {
  if (value < std::numeric_limits<T>::min() || value > std::numeric_limits<T>::max()) {
    throw Overflow("The JSON number is out of range");
  }
  return static_cast<T>(value);
}

[[noreturn]] void ThrowWrongKind(const JsonValue& value, const char* wanted) {
  throw BadCast(std::string("The JSON value is ") + value.KindName() + ", not " + wanted);
}
}  // namespace

// An empty node is given a shared null value, so the other methods needn't check the pointer.
const JsonValue& JsonNode::Value() const {
  static const JsonValue none;
  return _value == nullptr ? none : *_value;
}

JsonNode JsonNode::Parse(std::string_view text) {
  std::shared_ptr<const JsonValue> document = ParseJson(text);
  // Taken before the move below, which leaves document empty.
  const JsonValue* value = document.get();
  return {std::move(document), value};
}

JsonNode::Kind JsonNode::GetKind() const {
  // In the order of the variant's alternatives in JsonValue, where whole and floating numbers are
  // separate. A change there must be made here and in KindName too.
  static constexpr Kind KINDS[] = {Kind::Null, Kind::Bool,  Kind::Number, Kind::Number,
                                   Kind::Text, Kind::Array, Kind::Object};
  return KINDS[Value().Data.index()];
}

// True also for a member whose value is null, which operator[] can't tell from a missing one.
bool JsonNode::Has(std::string_view key) const {
  const JsonObject* object = Value().AsObject();
  return object != nullptr && object->Find(key) != nullptr;
}

JsonNode JsonNode::operator[](std::string_view key) const {
  const JsonObject* object = Value().AsObject();
  const JsonValue* found = object == nullptr ? nullptr : object->Find(key);
  return found == nullptr ? JsonNode() : JsonNode(_document, found);
}

// Objects can be indexed too, by the position of the member. An index past the end gives a null
// node.
JsonNode JsonNode::operator[](std::size_t index) const {
  if (const JsonValue::Array* array = Value().AsArray(); array != nullptr && index < array->size()) {
    return {_document, &(*array)[index]};
  }
  if (const JsonObject* object = Value().AsObject(); object != nullptr && index < object->Members.size()) {
    return {_document, &object->Members[index].Value};
  }
  return {};
}

std::size_t JsonNode::Count() const {
  if (const JsonObject* object = Value().AsObject()) {
    return object->Members.size();
  }
  const JsonValue::Array* array = Value().AsArray();
  return array == nullptr ? 0 : array->size();
}

std::vector<std::pair<std::string, JsonNode>> JsonNode::Members() const {
  std::vector<std::pair<std::string, JsonNode>> members;
  if (const JsonObject* object = Value().AsObject()) {
    members.reserve(object->Members.size());
    for (const JsonObject::Member& member : object->Members) {
      // Each node shares the document, so the list may outlive the node it came from.
      members.emplace_back(member.Key, JsonNode(_document, &member.Value));
    }
  }
  return members;
}

// For an object these are the members' values, since Count and operator[] accept both kinds.
std::vector<JsonNode> JsonNode::Items() const {
  std::vector<JsonNode> items;
  for (std::size_t i = 0; i < Count(); ++i) {
    items.push_back((*this)[i]);
  }
  return items;
}

std::int64_t JsonNode::ToInt64() const {
  if (const std::optional<std::int64_t> whole = Value().Whole()) {
    return *whole;
  }
  ToDouble();
  throw Overflow("The JSON number is out of range");
}
int JsonNode::ToInt() const {
  return Narrow<int>(ToInt64());
}
std::uint32_t JsonNode::ToUnsigned() const {
  return Narrow<std::uint32_t>(ToInt64());
}
double JsonNode::ToDouble() const {
  if (const std::optional<double> number = Value().Number()) {
    return *number;
  }
  ThrowWrongKind(Value(), "a number");
}

// Only a JSON true or false; the number 1 and the text "true" throw.
bool JsonNode::ToBool() const {
  if (const bool* flag = std::get_if<bool>(&Value().Data)) {
    return *flag;
  }
  ThrowWrongKind(Value(), "a flag");
}

// The reference points into the document, so some node of it must live as long as the reference is
// used.
const std::string& JsonNode::ToText() const {
  if (const std::string* text = Value().AsText()) {
    return *text;
  }
  ThrowWrongKind(Value(), "a text");
}

std::string JsonNode::Write() const {
  std::string out;
  AppendValue(out, Value());
  return out;
}

}  // namespace engine
