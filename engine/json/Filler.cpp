/*
 * Walks a parsed JSON tree and a type's description side by side and writes what it finds into
 * memory of that type. Fill sets the document and Read chooses by the type's kind; the record,
 * list and map readers hand each part to ReadMember, which calls Read again. A false from Read
 * stops at the nearest ReadMember, which reports it, and the walk goes on with the next part. The
 * chain of steps in _at must follow the depth of the walk, since Place builds its path from it.
 */
#include "engine/json/Filler.h"

#include "engine/core/Log.h"
#include "engine/json/Forms.h"
#include "engine/json/Tree.h"

namespace engine {

namespace {
// A wrong answer may hold thousands of wrong values; the first ones tell enough.
constexpr int MAX_REPORTS = 10;

// Takes only what the type can hold: a signed byte has 7 bits and takes -128 to 127, an unsigned
// one has 8 and takes 0 to 255. From 63 bits on the limit is INT64_MAX, because the shift would
// overflow.
bool SetInteger(const TypeInfo& type, void* value, std::int64_t number) {
  const int bits = static_cast<int>(type.Size) * 8 - (type.Signed ? 1 : 0);
  const std::int64_t largest = bits >= 63 ? INT64_MAX : (std::int64_t{1} << bits) - 1;
  if (number > largest || number < (type.Signed ? -largest - 1 : 0)) {
    return false;
  }
  type.SetInteger(value, number);
  return true;
}

// False, with the value untouched, when the type has no names or doesn't know this one; callers
// then try the text as a number.
bool SetMember(const TypeInfo& type, void* value, std::string_view name) {
  const std::optional<std::int64_t> member = type.Names == nullptr ? std::nullopt : type.Names()->Find(name);
  if (member) {
    type.SetInteger(value, *member);
  }
  return member.has_value();
}
}  // namespace

// One step of the way down, kept on the stack; put into words only for a report.
struct JsonFiller::Step {
  const Step* Up;
  // A null data pointer marks a list step, for which Index counts. An empty JSON key still points
  // into its string, so the two don't mix.
  std::string_view Key;
  std::size_t Index;
};

std::string JsonFiller::Place() const {
  std::vector<const Step*> way;
  // The chain leads from the innermost step outwards, so it is collected first and then read
  // backwards: cost, 3, items gives "items[3].cost".
  for (const Step* step = _at; step != nullptr; step = step->Up) {
    way.push_back(step);
  }
  std::string place;
  for (std::size_t i = way.size(); i-- > 0;) {
    if (way[i]->Key.data() == nullptr) {
      place += "[" + std::to_string(way[i]->Index) + "]";
    } else {
      place += place.empty() ? "" : ".";
      place += way[i]->Key;
    }
  }
  return place;
}

void JsonFiller::Report(const std::string& place, const std::string& fault) {
  // The tenth report adds that more may follow; later ones are counted but not logged.
  if (++_faults <= MAX_REPORTS) {
    Log::Warning("JSON: " + place + " " + fault + (_faults == MAX_REPORTS ? "; more may follow" : ""));
  }
}

std::string JsonFiller::Describe(const JsonNode& value) const {
  return value.Value().KindName();
}

bool JsonFiller::Fill(const JsonNode& node, const TypeInfo& type, void* value) {
  // Forms may begin a walk of their own inside this one.
  const std::shared_ptr<const JsonValue> outer = std::exchange(_document, node._document);
  const bool fits = Read(node.Value(), type, value);
  _document = outer;
  return fits;
}

void JsonFiller::ReadMember(const Step& step, const JsonValue& from, const TypeInfo& type, void* value) {
  // Null counts as missing. A field keeps its value, and a list item or map entry, which was added
  // before this call, stays as it was made.
  if (from.IsNull()) {
    return;
  }
  _at = &step;
  if (!Read(from, type, value)) {
    Report(Place(), "can't be read from " + Describe(JsonNode(_document, &from)));
  }
  // The step lives in the caller's frame, so _at must let go of it before this returns.
  _at = step.Up;
}

bool JsonFiller::Read(const JsonValue& from, const TypeInfo& type, void* value) {
  using Kind = TypeInfo::Kind;
  switch (type.Is) {
    case Kind::Bool:
      if (const bool* flag = std::get_if<bool>(&from.Data)) {
        *static_cast<bool*>(value) = *flag;
        return true;
      }
      return false;
    case Kind::Enum:
      // A name is tried first. Otherwise a number, or a text that holds one, is checked against
      // the enum's size but not against its members.
      if (from.AsText() != nullptr && SetMember(type, value, *from.AsText())) {
        return true;
      }
      [[fallthrough]];
    case Kind::Integer: {
      // Fractions are rounded before the range check: 2.5 becomes 2.
      const std::optional<std::int64_t> number = from.Whole();
      return number && SetInteger(type, value, *number);
    }
    case Kind::Float: {
      const std::optional<double> number = from.Number();
      if (number && type.Size == sizeof(float)) {
        *static_cast<float*>(value) = static_cast<float>(*number);
      } else if (number) {
        *static_cast<double*>(value) = *number;
      }
      return number.has_value();
    }
    case Kind::Text:
      if (const std::string* text = from.AsText()) {
        *static_cast<std::string*>(value) = *text;
        return true;
      }
      return false;
    case Kind::Record:
      // A form may expect any kind of JSON, so it is asked before the check for an object.
      if (const JsonForm* form = FindForm(type)) {
        return form->Read(JsonNode(_document, &from), value);
      }
      if (from.AsObject() != nullptr) {
        return ReadRecord(from, type, value);
      }
      break;
    case Kind::List:
      return from.AsArray() != nullptr && ReadList(from, type, value);
    case Kind::Map:
      return from.AsObject() != nullptr && ReadMap(from, type, value);
    case Kind::Optional: {
      // Only Fill can bring a null here, since ReadMember stops at one. An optional member that is
      // null thus keeps its value.
      if (from.IsNull()) {
        type.Clear(value);
        return true;
      }
      // An absent optional gets an element to read into. If the reading fails it is cleared again,
      // so that a wrong value doesn't make it present.
      const bool present = type.Count(value) != 0;
      if (Read(from, *type.Element(), present ? type.At(value, 0) : type.Append(value))) {
        return true;
      }
      if (!present) {
        type.Clear(value);
      }
      return false;
    }
    case Kind::Reference:
    case Kind::CallList:
      break;
  }
  return FillOther(JsonNode(_document, &from), type, value);
}

// True even when members were wrong, since those are already reported. A key that comes twice is
// read twice, the later over the earlier.
bool JsonFiller::ReadRecord(const JsonValue& from, const TypeInfo& type, void* value) {
  const std::vector<FieldInfo>& fields = type.Fields(value);
  // Members mostly come in the order of the fields, so the search goes on from the last one.
  std::size_t next = 0;
  for (const JsonObject::Member& member : from.AsObject()->Members) {
    std::size_t tried = 0;
    for (; tried < fields.size(); ++tried, ++next) {
      // With fields a, b, c and members a, c: a leaves next at 1, c is found at 2, and the
      // following search wraps to 0. An unknown key goes round once and ends where it began.
      next = next < fields.size() ? next : 0;
      if (fields[next].Name == member.Key) {
        const FieldInfo& field = fields[next++];
        ReadMember({_at, member.Key, 0}, member.Value, *field.Type, field.Of(value));
        break;
      }
    }
    if (tried == fields.size()) {
      OnUnknown(member.Key);
    }
  }
  return true;
}

bool JsonFiller::ReadList(const JsonValue& from, const TypeInfo& type, void* value) {
  type.Clear(value);
  const JsonValue::Array& items = *from.AsArray();
  for (std::size_t i = 0; i < items.size(); ++i) {
    void* place = type.Append(value);
    if (place == nullptr) {  // an array of fixed length
      if (i >= type.Count(value)) {
        // Items beyond the fixed length are dropped without a report.
        return true;
      }
      place = type.At(value, i);
    }
    ReadMember({_at, {}, i}, items[i], *type.Element(), place);
  }
  return true;
}

bool JsonFiller::ReadMap(const JsonValue& from, const TypeInfo& type, void* value) {
  type.Clear(value);
  const TypeInfo& keyType = *type.Key();
  for (const JsonObject::Member& member : from.AsObject()->Members) {
    const Step step{_at, member.Key, 0};
    std::int64_t number = 0;
    // Integer and enum keys are built in number and passed by its address; a text key is passed
    // straight from the member.
    const void* key = &number;
    if (keyType.Is == TypeInfo::Kind::Text) {
      key = &member.Key;
    } else if (!SetMember(keyType, &number, member.Key)) {
      // JSON keys are texts, so "7" has to be parsed to become the key 7.
      const std::optional<std::int64_t> parsed = JsonValue{member.Key}.Whole();
      if (!parsed || !SetInteger(keyType, &number, *parsed)) {
        // A bad key never reaches ReadMember, so its step is entered and left here.
        _at = &step;
        Report(Place(), "has a key of the wrong type");
        _at = step.Up;
        continue;
      }
    }
    ReadMember(step, member.Value, *type.Element(), type.Insert(value, key));
  }
  return true;
}

}  // namespace engine
