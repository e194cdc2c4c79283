/*
 * Parses JSON text into a tree of JsonValue, looks things up in it, and writes values back as
 * text. ParseJson checks the size and lets the library send its events to a Builder, which hangs
 * each value on the innermost open container. When an object closes, its members are indexed, so
 * Find relies on them not changing afterwards. Whole and Number hold the shared rules for reading
 * numbers, which both the nodes and the filler use.
 */
#include "engine/json/Tree.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/core/Error.h"

namespace engine {

namespace {

// Servers and other players send texts too: these keep a hostile one from eating the stack or the memory.
constexpr std::size_t MAX_BYTES = 32 << 20;
// Writing and filling recurse once or more per level, so this bounds their use of the stack as
// well. A container inside 100 open ones is refused.
constexpr std::size_t MAX_DEPTH = 100;
// For each object; arrays are bounded only by the size of the text.
constexpr std::size_t MAX_MEMBERS = 200'000;
// Up to here a look at each member is quicker than a search.
constexpr std::size_t LINEAR = 16;

std::string PlaceOf(std::string_view text, std::size_t position) {
  const std::string_view before = text.substr(0, position == 0 ? 0 : position - 1);
  const std::size_t line = static_cast<std::size_t>(std::count(before.begin(), before.end(), '\n')) + 1;
  const std::size_t lineStart = before.rfind('\n');
  const std::size_t column = before.size() - (lineStart == std::string_view::npos ? 0 : lineStart + 1) + 1;
  return "line " + std::to_string(line) + ", column " + std::to_string(column);
}

// Gets the library's parse events and builds the tree from them.
class Builder {
 public:
  // The methods in lower case are the ones the library calls by name. Returning true lets the
  // parse go on; faults leave by exception.
  explicit Builder(std::string_view text) : _text(text), _root(std::make_unique<JsonValue>()) {}

  bool null() { return Add(std::monostate()); }
  bool boolean(bool value) { return Add(value); }
  bool number_integer(std::int64_t value) { return Add(value); }
  bool number_unsigned(std::uint64_t value) {
    // The library reports whole numbers without a minus as unsigned. Those from 2^63 up don't fit
    // the tree's integer and become doubles, which may lose their last digits.
    return value > INT64_MAX ? Add(static_cast<double>(value)) : Add(static_cast<std::int64_t>(value));
  }
  bool number_float(double value, const std::string&) { return Add(value); }
  bool string(std::string& value) { return Add(std::move(value)); }
  bool binary(std::vector<std::uint8_t>&) { return false; }

  // Add has to come first, because Open pushes the value that Add has just placed.
  bool start_object(std::size_t) { return Add(std::make_unique<JsonObject>()) && Open(); }
  bool key(std::string& key) {
    std::vector<JsonObject::Member>& members = std::get<std::unique_ptr<JsonObject>>(_open.back()->Data)->Members;
    if (members.size() == MAX_MEMBERS) {
      throw ParseError("Bad JSON: too many members in one object");
    }
    // The member starts out null; the next event fills it through Add.
    members.push_back({std::move(key), {}});
    return true;
  }
  bool end_object() {
    // Only now are all members in place, as the index needs.
    std::get<std::unique_ptr<JsonObject>>(_open.back()->Data)->Index();
    _open.pop_back();
    return true;
  }
  bool start_array(std::size_t) { return Add(JsonValue::Array()) && Open(); }
  bool end_array() {
    _open.pop_back();
    return true;
  }
  // The library's own message quotes the text, which may hold a key.
  bool parse_error(std::size_t position, const std::string&, const nlohmann::json::exception&) {
    // The library reads one past the last byte to notice the end, so a position beyond the size
    // means that the text was cut short.
    throw ParseError((position > _text.size() ? "Bad JSON: the text ends too early, at " : "Bad JSON at ") +
                     PlaceOf(_text, position));
  }

  std::unique_ptr<JsonValue> Take() { return std::move(_root); }

 private:
  template <class T>
  bool Add(T&& value) {
    // With nothing open the value is the root. An array gets a new item, while in an object the
    // last key is already waiting for its value.
    if (_open.empty()) {
      _last = _root.get();
    } else if (auto* array = std::get_if<JsonValue::Array>(&_open.back()->Data)) {
      _last = &array->emplace_back();
    } else {
      _last = &std::get<std::unique_ptr<JsonObject>>(_open.back()->Data)->Members.back().Value;
    }
    _last->Data = std::forward<T>(value);
    return true;
  }
  bool Open() {
    if (_open.size() == MAX_DEPTH) {
      throw ParseError("Bad JSON: nested too deeply");
    }
    _open.push_back(_last);
    return true;
  }

  std::string_view _text;
  std::unique_ptr<JsonValue> _root;
  std::vector<JsonValue*> _open;  // they stay in place: only the innermost one grows
  JsonValue* _last = nullptr;
};

// The whole text must be a number: "12px", "+5" and "12 " give none, and so does a number too
// large for T.
template <class T>
std::optional<T> ReadWhole(std::string_view text) {
  T value{};
  const std::from_chars_result result = std::from_chars(text.data(), text.data() + text.size(), value);
  if (result.ec != std::errc() || result.ptr != text.data() + text.size()) {
    return std::nullopt;
  }
  return value;
}

template <class T>
void AppendChars(std::string& out, T value) {
  // Long enough for the longest output, which is 24 characters for a double. to_chars writes the
  // fewest digits that read back as the same value.
  char buffer[32];
  out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

}  // namespace

const JsonValue* JsonObject::Find(std::string_view key) const {
  if (Sorted.empty()) {
    // Backwards, so that the last of equal keys is found first.
    for (std::size_t i = Members.size(); i-- > 0;) {
      if (Members[i].Key == key) {
        return &Members[i].Value;
      }
    }
    return nullptr;
  }
  // upper_bound stops just behind the equal keys, so the entry before it is the last of them. With
  // the same key at members 3 and 7, the one at 7 is found.
  const auto after = std::upper_bound(Sorted.begin(), Sorted.end(), key,
                                      [this](std::string_view k, std::uint32_t i) { return k < Members[i].Key; });
  return after != Sorted.begin() && Members[after[-1]].Key == key ? &Members[after[-1]].Value : nullptr;
}

void JsonObject::Index() {
  // Up to 16 members Sorted stays empty, which tells Find to look at each member.
  if (Members.size() > LINEAR) {
    Sorted.resize(Members.size());
    std::iota(Sorted.begin(), Sorted.end(), 0);
    // The sort must be stable: equal keys stay in member order, and Find counts on the last one
    // being the one that holds.
    std::stable_sort(Sorted.begin(), Sorted.end(),
                     [this](std::uint32_t a, std::uint32_t b) { return Members[a].Key < Members[b].Key; });
  }
}

const char* JsonValue::KindName() const {
  // In the order of the variant's alternatives, as in JsonNode::GetKind.
  static constexpr const char* NAMES[] = {"null", "a flag", "a number", "a number", "a text", "an array", "an object"};
  return NAMES[Data.index()];
}

std::optional<std::int64_t> JsonValue::Whole() const {
  if (const std::int64_t* whole = std::get_if<std::int64_t>(&Data)) {
    return *whole;
  }
  if (const std::string* text = AsText()) {
    // Tried before the way through double, which would turn "9007199254740993" into
    // 9007199254740992. Texts such as "2.5" or "1e3" fail here and go on below.
    if (const std::optional<std::int64_t> whole = ReadWhole<std::int64_t>(*text)) {
      return whole;
    }
  }
  const std::optional<double> number = Number();
  // Halves go to the even neighbour in the default rounding mode: 2.5 gives 2 and 3.5 gives 4.
  const double rounded = number ? std::nearbyint(*number) : 0;
  // 2^63 is the first double beyond.
  if (!number || rounded < -0x1p63 || rounded >= 0x1p63) {
    return std::nullopt;
  }
  return static_cast<std::int64_t>(rounded);
}

std::optional<double> JsonValue::Number() const {
  if (const double* number = std::get_if<double>(&Data)) {
    return *number;
  }
  if (const std::int64_t* whole = std::get_if<std::int64_t>(&Data)) {
    return static_cast<double>(*whole);
  }
  if (const std::string* text = AsText()) {
    // from_chars also accepts "inf" and "nan", which aren't numbers in JSON.
    if (const std::optional<double> number = ReadWhole<double>(*text); number && std::isfinite(*number)) {
      return number;
    }
  }
  return std::nullopt;
}

std::unique_ptr<JsonValue> ParseJson(std::string_view text) {
  if (text.size() > MAX_BYTES) {
    throw ParseError("Bad JSON: the text is too long");
  }
  Builder builder(text);
  // The result can be ignored, since the Builder throws on every fault in the text. Anything but
  // white space after the first value is a fault too.
  nlohmann::json::sax_parse(text.data(), text.data() + text.size(), &builder);
  return builder.Take();
}

void AppendQuoted(std::string& out, std::string_view text) {
  // Most texts need no escapes and skip the library. Bytes from 0x80 on fail this test whether
  // char is signed or not.
  const bool plain =
      std::all_of(text.begin(), text.end(), [](char c) { return c >= 0x20 && c < 0x7f && c != '"' && c != '\\'; });
  if (plain) {
    out += '"';
    out += text;
    out += '"';
  } else {
    // Letters beyond ASCII stay as UTF-8. Broken UTF-8 is replaced by a substitute character; by
    // default the library would throw.
    out += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  }
}

void AppendNumber(std::string& out, std::int64_t value) {
  AppendChars(out, value);
}
// JSON has no infinity.
void AppendNumber(std::string& out, double value) {
  // A double such as 2.0 is written as 2 and comes back as a whole number, which Number accepts
  // just as well.
  std::isfinite(value) ? AppendChars(out, value) : void(out += "null");
}
void AppendNumber(std::string& out, float value) {
  std::isfinite(value) ? AppendChars(out, value) : void(out += "null");
}

void AppendValue(std::string& out, const JsonValue& value) {
  if (const JsonObject* object = value.AsObject()) {
    out += '{';
    for (const JsonObject::Member& member : object->Members) {
      // No written value ends in an opening brace, so one at the end of the output means that this
      // is the first member.
      out += out.back() == '{' ? "" : ",";
      AppendQuoted(out, member.Key);
      out += ':';
      AppendValue(out, member.Value);
    }
    out += '}';
  } else if (const JsonValue::Array* array = value.AsArray()) {
    out += '[';
    for (const JsonValue& item : *array) {
      // The first item is known by its address.
      out += &item == array->data() ? "" : ",";
      AppendValue(out, item);
    }
    out += ']';
  } else if (const std::string* text = value.AsText()) {
    AppendQuoted(out, *text);
  } else if (const std::int64_t* whole = std::get_if<std::int64_t>(&value.Data)) {
    AppendNumber(out, *whole);
  } else if (const double* number = std::get_if<double>(&value.Data)) {
    AppendNumber(out, *number);
  } else if (const bool* flag = std::get_if<bool>(&value.Data)) {
    out += *flag ? "true" : "false";
  } else {
    out += "null";
  }
}

}  // namespace engine
