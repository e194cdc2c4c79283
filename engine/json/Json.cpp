/*
 * Turns registered types into JSON text and back, guided by their type descriptions. Writing
 * recurses through Append, which sends records, lists and maps to helpers that call it again for
 * their parts. Reading parses the text into a node and leaves the walk to a JsonFiller. Both
 * directions ask the same table of forms before they use a record's fields, so a form has to be
 * set before its type is first read or written.
 */
#include "engine/json/Json.h"

#include <unordered_map>

#include "engine/core/Error.h"
#include "engine/json/Filler.h"
#include "engine/json/Forms.h"
#include "engine/json/Tree.h"

namespace engine {

namespace {

// Made at the first call, so it is ready even for a SetForm that runs while static objects are
// being built. The key is the address of the TypeInfo, not its contents.
std::unordered_map<const TypeInfo*, JsonForm>& FormTable() {
  static std::unordered_map<const TypeInfo*, JsonForm> forms;
  return forms;
}

void Append(std::string& out, const TypeInfo& type, const void* value);

void AppendInteger(std::string& out, const TypeInfo& type, const void* value) {
  // An unsigned 64-bit value above INT64_MAX arrives here as a negative number: the largest one
  // comes as -1 and is written as 18446744073709551615.
  const std::int64_t number = type.GetInteger(value);
  // The only integers that a signed one can't hold.
  out += !type.Signed && number < 0 ? std::to_string(static_cast<std::uint64_t>(number)) : std::to_string(number);
}

// References and calls mean nothing outside of the program; what is absent is left out.
bool IsWritten(const TypeInfo& type, const void* value) {
  // Asked for record fields only. In a list or map such a value becomes null instead, so that the
  // other items keep their places.
  return type.Is != TypeInfo::Kind::Reference && type.Is != TypeInfo::Kind::CallList &&
         !(type.Is == TypeInfo::Kind::Optional && type.Count(value) == 0);
}

void AppendRecord(std::string& out, const TypeInfo& type, const void* value) {
  if (const JsonForm* form = FindForm(type)) {
    // The form's text goes in as it is, so it must be complete JSON by itself.
    out += form->Write(value);
    return;
  }
  // Fields may be skipped, so the comma depends on whether one was written, not on the field's
  // position.
  const char* separator = "";
  out += '{';
  for (const FieldInfo& field : type.Fields(value)) {
    if (IsWritten(*field.Type, field.Of(value))) {
      out += separator;
      separator = ",";
      AppendQuoted(out, field.Name);
      out += ':';
      Append(out, *field.Type, field.Of(value));
    }
  }
  out += '}';
}

void AppendItems(std::string& out, const TypeInfo& type, const void* value) {
  const bool map = type.Is == TypeInfo::Kind::Map;
  const std::size_t count = type.Count(value);
  out += map ? '{' : '[';
  for (std::size_t i = 0; i < count; ++i) {
    out += i == 0 ? "" : ",";
    // JSON allows only texts as keys, so integer and enum keys are put in quotes: the key 3
    // becomes "3", which the map reader parses back.
    if (map && type.Key()->Is == TypeInfo::Kind::Text) {
      AppendQuoted(out, *static_cast<const std::string*>(type.KeyAt(value, i)));
    } else if (map) {
      out += '"';
      AppendInteger(out, *type.Key(), type.KeyAt(value, i));
      out += '"';
    }
    out += map ? ":" : "";
    // At takes a pointer that isn't const; the element is only read here.
    Append(out, *type.Element(), type.At(const_cast<void*>(value), i));
  }
  out += map ? '}' : ']';
}

void Append(std::string& out, const TypeInfo& type, const void* value) {
  using Kind = TypeInfo::Kind;
  switch (type.Is) {
    case Kind::Bool:
      out += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case Kind::Integer:
    case Kind::Enum:
      AppendInteger(out, type, value);
      break;
    case Kind::Float:
      // A float is written by its own overload, which gives 0.1 for 0.1f. Widened to double first,
      // it would show as 0.10000000149011612.
      type.Size == sizeof(float) ? AppendNumber(out, *static_cast<const float*>(value))
                                 : AppendNumber(out, *static_cast<const double*>(value));
      break;
    case Kind::Text:
      AppendQuoted(out, *static_cast<const std::string*>(value));
      break;
    case Kind::Record:
      AppendRecord(out, type, value);
      break;
    case Kind::List:
    case Kind::Map:
      AppendItems(out, type, value);
      break;
    case Kind::Optional:
      if (type.Count(value) != 0) {
        Append(out, *type.Element(), type.At(const_cast<void*>(value), 0));
        break;
      }
      [[fallthrough]];
    case Kind::Reference:
    case Kind::CallList:
      out += "null";
      break;
  }
}

}  // namespace

// The pointer stays valid when other forms are added, since an unordered_map doesn't move its
// elements.
const JsonForm* FindForm(const TypeInfo& type) {
  const auto& forms = FormTable();
  const auto found = forms.find(&type);
  return found == forms.end() ? nullptr : &found->second;
}

// A second call for the same type replaces its form.
void Json::SetForm(const TypeInfo& type, CustomRead read, CustomWrite write) {
  FormTable()[&type] = {read, write};
}

bool Json::ReadInto(std::string_view text, const TypeInfo& type, void* value) {
  if (text.find_first_not_of(" \t\r\n") == std::string_view::npos) {
    return false;
  }
  const JsonNode node = JsonNode::Parse(text);
  // Checked before any form is asked, so even a type whose form reads a text or an array needs an
  // object at the top level.
  if (!node.IsObject()) {
    throw ParseError("Bad JSON: an object is expected");
  }
  return ReadNode(node, type, value);
}

bool Json::ReadNode(const JsonNode& node, const TypeInfo& type, void* value) {
  // A new filler for each call starts the count of reports at zero and the reported path at this
  // node. The plain JsonFiller refuses references and call lists.
  return JsonFiller().Fill(node, type, value);
}

std::string Json::WriteValue(const TypeInfo& type, const void* value) {
  std::string out;
  Append(out, type, value);
  return out;
}

std::string Json::Quote(std::string_view text) {
  std::string out;
  AppendQuoted(out, text);
  return out;
}

}  // namespace engine
