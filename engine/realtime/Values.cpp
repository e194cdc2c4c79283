/*
 * Turns a Value into tagged bytes and back, prints it with secrets masked, and converts between
 * its number types. A ValueType holds the functions for one C++ type, and the table behind Types()
 * finds it by its code byte. ADDED fills both at start-up from the Codec templates; AddCustomType
 * enters further types later. Encode writes the code and calls the type's Write, while Decode
 * looks the code up and calls its Read. Containers come back to these two for each Value inside
 * them, so nested content recurses, and Nesting limits how deep.
 */
#include "engine/realtime/Values.h"

#include <cxxabi.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/core/Error.h"
#include "engine/realtime/CustomType.h"

namespace engine {
namespace {

constexpr std::uint8_t ARRAY = 16;  // precedes the code of the elements
constexpr std::uint8_t FIRST_CUSTOM = 249;
// Counts vectors and dictionaries that are open within each other: the 32nd is accepted, the 33rd
// throws.
constexpr int DEEPEST = 32;

// Tables in tables: a message of a few kilobytes must not fill the stack.
class Nesting {
 public:
  Nesting() {
    if (++_depth > DEEPEST) {
      // A constructor that throws gets no destructor call, so the count is taken back here.
      // Otherwise the thread would keep one level less after each refusal.
      --_depth;
      throw ParseError("The message is nested too deeply");
    }
  }
  ~Nesting() { --_depth; }

 private:
  static thread_local int _depth;
};
thread_local int Nesting::_depth = 0;

// Indexed by the code byte, with null for codes that have no type. An array type isn't entered
// here; it is reached through its element's Array.
std::array<const ValueType*, 256>& Types() {
  static std::array<const ValueType*, 256> types{};
  return types;
}

// One Codec for each kind of content; the type's code is written around it.
template <class T>
struct Codec;

template <WireNumber T>
struct Codec<T> {
  // The fewest bytes that one item can take on the wire. ReadCount divides the bytes left by it,
  // so a codec that states too much would make valid messages fail.
  static constexpr std::size_t SMALLEST = sizeof(T);
  static void Write(WireWriter& out, T value) { out.Write(value); }
  static T Read(WireReader& in) { return in.Read<T>(); }
  static void Print(std::string& text, T value, const Secrets&) {
    if constexpr (std::is_same_v<T, bool>) {
      text += value ? "True" : "False";
    } else {
      fmt::format_to(std::back_inserter(text), "{}", value);
    }
  }
};

template <>
struct Codec<std::string> {
  static constexpr std::size_t SMALLEST = 1;
  static void Write(WireWriter& out, const std::string& value) {
    out.WriteLength(value.size());
    out.WriteBytes({reinterpret_cast<const std::uint8_t*>(value.data()), value.size()});
  }
  static std::string Read(WireReader& in) {
    // The span points into the message itself, so the text is copied out of it.
    const std::span<const std::uint8_t> bytes = in.ReadBytes(in.ReadCount());
    return std::string(bytes.begin(), bytes.end());
  }
  static void Print(std::string& text, const std::string& value, const Secrets& secrets) {
    text += secrets.Here ? "***" : value;
  }
};

template <>
struct Codec<Value> {
  static constexpr std::size_t SMALLEST = 1;
  static void Write(WireWriter& out, const Value& value) { Encode(out, value); }
  static Value Read(WireReader& in) { return Decode(in); }
  static void Print(std::string& text, const Value& value, const Secrets& secrets) {
    if (value.Type() == nullptr) {
      text += "null";
    } else if (value.Type()->Print == nullptr) {
      text += "?";
    } else {
      value.Type()->Print(text, value, secrets);
    }
  }
};

template <>
struct Codec<TableKey> : Codec<Value> {
  // The constructor throws BadCast when the message has null, an array or a table in the place of
  // a key.
  static TableKey Read(WireReader& in) { return TableKey(Decode(in)); }
};

template <class T>
struct Codec<std::vector<T>> {
  static constexpr std::size_t SMALLEST = 1;
  static void Write(WireWriter& out, const std::vector<T>& items) {
    const Nesting nesting;
    out.WriteLength(items.size());
    // Bytes go out in one block, which gives the same result as writing them one by one.
    if constexpr (std::is_same_v<T, std::uint8_t>) {
      out.WriteBytes(items);
    } else {
      for (const T& item : items) {
        Codec<T>::Write(out, item);
      }
    }
  }
  static std::vector<T> Read(WireReader& in) {
    const Nesting nesting;
    // With 10 bytes left and elements of 4 bytes, a count of 3 throws here, before any memory is
    // reserved.
    const std::size_t count = in.ReadCount(Codec<T>::SMALLEST);
    if constexpr (std::is_same_v<T, std::uint8_t>) {
      const std::span<const std::uint8_t> bytes = in.ReadBytes(count);
      return Bytes(bytes.begin(), bytes.end());
    } else {
      std::vector<T> items;
      // Arrays in arrays could each announce all the bytes left: only numbers are trusted at once.
      items.reserve(WireNumber<T> ? count : std::min<std::size_t>(count, 8));
      for (std::size_t i = 0; i < count; ++i) {
        items.push_back(Codec<T>::Read(in));
      }
      return items;
    }
  }
  static void Print(std::string& text, const std::vector<T>& items, const Secrets& secrets) {
    if (std::is_same_v<T, std::uint8_t> && secrets.Here) {
      text += "***";
      return;
    }
    text += '[';
    for (std::size_t i = 0; i < items.size(); ++i) {
      text += i == 0 ? "" : ", ";
      Codec<T>::Print(text, items[i], secrets);
    }
    text += ']';
  }
};

// Under these numbers passwords, signatures and session keys travel. Battle messages have other things under them as
// well, such as a player's team and clothes: the names of the clothes are hidden, too.
bool IsSecret(const Value& key, const Secrets& secrets) {
  // Whatever lies below a secret key stays secret at every depth.
  if (secrets.Here) {
    return true;
  }
  // Texts must leave before the conversion, which would throw a FormatError for a key such as
  // "name".
  if (key.IsNull() || key.Is<std::string>()) {
    return false;
  }
  // As a double, a key matches whatever its number type: byte 12 and int 12 are both secret.
  const double number = key.Convert<double>();
  const auto same = [number](int secret) { return number == secret; };
  constexpr int ALWAYS[] = {12, 30, 239, 240};
  return std::ranges::any_of(ALWAYS, same) || std::ranges::any_of(secrets.MoreKeys, same);
}

template <class K, class V>
struct Codec<Dictionary<K, V>> {
  static constexpr std::size_t SMALLEST = 1;
  static void Write(WireWriter& out, const Dictionary<K, V>& items) {
    const Nesting nesting;
    out.WriteLength(items.Count());
    for (const auto& [key, value] : items) {
      Codec<K>::Write(out, key);
      Codec<V>::Write(out, value);
    }
  }
  static Dictionary<K, V> Read(WireReader& in) {
    const Nesting nesting;
    Dictionary<K, V> items;
    // An entry takes at least the smallest key and the smallest value. In a Table that is 2 bytes,
    // so 5 bytes left allow a count of 2 at most.
    for (std::size_t count = in.ReadCount(Codec<K>::SMALLEST + Codec<V>::SMALLEST); count > 0; --count) {
      // The key needs a statement of its own: in an assignment the right side is evaluated first,
      // so the value would be read before its key. A key that comes twice keeps the later value.
      const K key = Codec<K>::Read(in);
      items[key] = Codec<V>::Read(in);
    }
    return items;
  }
  static void Print(std::string& text, const Dictionary<K, V>& items, const Secrets& secrets) {
    text += '{';
    for (const auto& [key, value] : items) {
      text += text.back() == '{' ? "" : ", ";
      // Keys are printed openly; only the value gets the flag. Parameters with the texts "a" under
      // 12 and "b" under 5 give {12: ***, 5: b}.
      Codec<K>::Print(text, key, {});
      text += ": ";
      Codec<V>::Print(text, value, {secrets.MoreKeys, IsSecret(Value(key), secrets)});
    }
    text += '}';
  }
};

const char* Lasting(std::string name) {
  // Never destroyed, so names can still be used while the program ends. A set doesn't move its
  // elements when it grows, which keeps the pointers valid.
  static auto& names = *new std::set<std::string>;
  return names.insert(std::move(name)).first->c_str();
}

// Fills the type's entry with functions for exactly this T. The lambdas capture nothing, so they
// fit into plain function pointers.
template <class T>
void Describe(std::uint8_t code, std::string name, bool isArray = false) {
  ValueType& type = VALUE_TYPE<T>;
  type.Name = Lasting(std::move(name));
  type.Code = code;
  type.IsArray = isArray;
  type.Write = [](WireWriter& out, const Value& value) { Codec<T>::Write(out, value.Get<T>()); };
  type.Read = [](WireReader& in) { return Value(Codec<T>::Read(in)); };
  type.Print = [](std::string& text, const Value& value, const Secrets& secrets) {
    Codec<T>::Print(text, value.Get<T>(), secrets);
  };
}

template <class T>
void Add(std::uint8_t code, const std::string& name) {
  // A Value never holds another Value directly, so code 15 only has a meaning after ARRAY. Its own
  // Read stays null, and Decode refuses a bare 15.
  if constexpr (!std::is_same_v<T, Value>) {
    Describe<T>(code, name);
  }
  // Bits packed into a vector of bool have no address; nobody sends them.
  if constexpr (!std::is_same_v<T, bool>) {
    Describe<std::vector<T>>(code, name + "[]", true);
    // Decode gets from the element's code to the array type by this link. It stays null for bool,
    // so an array of them is refused.
    VALUE_TYPE<T>.Array = &VALUE_TYPE<std::vector<T>>;
  }
  Types()[code] = &VALUE_TYPE<T>;
}

// Runs while this file's static objects are initialised. The initialiser of another file may run
// earlier and would then find the types still without a code.
const bool ADDED = [] {
  Add<bool>(1, "Bool");
  Add<std::uint8_t>(2, "Byte");
  Add<std::int16_t>(3, "Int16");
  Add<std::int32_t>(4, "Int32");
  Add<std::int64_t>(5, "Int64");
  Add<float>(6, "Float");
  Add<double>(7, "Double");
  Add<std::string>(8, "Text");
  Add<Table>(9, "Table");
  Add<Parameters>(10, "Parameters");
  Add<Dictionary<std::int32_t, Table>>(11, "Tables by Int32");
  Add<Dictionary<std::uint8_t, Table>>(12, "Tables by Byte");
  Add<Dictionary<std::int16_t, std::int16_t>>(13, "Int16 by Int16");
  Add<Dictionary<std::string, Value>>(14, "Values by Text");
  Add<Value>(15, "Value");
  return true;
}();

bool IsNumber(const ValueType& type) {
  // An array carries the code of its elements, so the code alone would take an array of Int32 for
  // a number.
  return !type.IsArray && type.Code >= 1 && type.Code <= 7;
}

[[noreturn]] void ThrowOverflow() {
  throw Overflow("The number doesn't fit");
}

double ParseNumber(const std::string& text) {
  double number = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  // The whole text must be used up: "1.5" passes, while "1.5 " and an empty text throw.
  if (error != std::errc() || stop != end) {
    throw FormatError("The text is no number");
  }
  return number;
}

// Every source first becomes an std::int64_t and is then checked against the range of T. So 300
// throws for a byte, whether it was an int, a double or a text.
template <class T>
T ToWhole(const Value& value) {
  if (value.IsNull()) {
    return 0;
  }
  std::int64_t whole = 0;
  if (value.Is<std::string>()) {
    const std::string& text = value.Get<std::string>();
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, whole);
    if (error == std::errc::result_out_of_range) {
      ThrowOverflow();
    }
    if (error != std::errc() || stop != end) {
      throw FormatError("The text is no whole number");
    }
  } else if (value.Is<float>() || value.Is<double>()) {
    const double number = value.Convert<double>();
    // The remainder of 2.5 is 0.5, which gives 2; that of 3.5 is -0.5, which gives 4.
    const double rounded = number - std::remainder(number, 1.0);  // halves to even
    // Written as a negation so that NaN, which fails every comparison, throws too. The upper bound
    // is excluded because 2^63 is one more than the largest std::int64_t.
    if (!(rounded >= -0x1p63 && rounded < 0x1p63)) {
      ThrowOverflow();
    }
    whole = static_cast<std::int64_t>(rounded);
  } else {
    whole = value.Low<std::int64_t>();
  }
  if (whole < std::numeric_limits<T>::min() || whole > std::numeric_limits<T>::max()) {
    ThrowOverflow();
  }
  return static_cast<T>(whole);
}

}  // namespace

template <>
std::uint8_t Value::Convert() const {
  return ToWhole<std::uint8_t>(*this);
}
template <>
std::int16_t Value::Convert() const {
  return ToWhole<std::int16_t>(*this);
}
template <>
std::int32_t Value::Convert() const {
  return ToWhole<std::int32_t>(*this);
}
template <>
std::int64_t Value::Convert() const {
  return ToWhole<std::int64_t>(*this);
}
template <>
double Value::Convert() const {
  if (IsNull()) {
    return 0;
  }
  if (Is<std::string>()) {
    return ParseNumber(Get<std::string>());
  }
  if (Is<float>()) {
    return Get<float>();
  }
  return Is<double>() ? Get<double>() : static_cast<double>(Whole());
}
template <>
float Value::Convert() const {
  return static_cast<float>(Convert<double>());
}
template <>
bool Value::Convert() const {
  if (Is<std::string>()) {
    const std::string& text = Get<std::string>();
    if (text == "True" || text == "true") {
      return true;
    }
    if (text == "False" || text == "false") {
      return false;
    }
  }
  // Other texts must be numeric: "0" is false, "2" is true, "yes" throws a FormatError. Null is
  // false.
  return Convert<double>() != 0;
}

std::int64_t Value::Whole() const {
  if (Is<std::int32_t>()) {
    return Get<std::int32_t>();
  }
  if (Is<std::uint8_t>()) {
    return Get<std::uint8_t>();
  }
  if (Is<std::int16_t>()) {
    return Get<std::int16_t>();
  }
  if (Is<bool>()) {
    return Get<bool>() ? 1 : 0;
  }
  // Also the way out for null, texts, floats and containers: Get throws BadCast for them.
  return Get<std::int64_t>();
}

std::string Value::TypeName() const {
  return _type == nullptr ? "Null" : _type->Code == 0 ? "an unregistered type" : _type->Name;
}

std::string Value::ToText(std::initializer_list<int> moreSecretKeys) const {
  std::string text;
  Codec<Value>::Print(text, *this, {moreSecretKeys});
  return text;
}

bool Value::operator==(const Value& other) const {
  if (_type != other._type) {
    return false;
  }
  if (_type == nullptr || IsNumber(*_type)) {
    // Compares bits, so 0.0 and -0.0 differ and a NaN equals one with the same bits. Unused bytes
    // of _small are zero and don't disturb this.
    return std::memcmp(_small, other._small, sizeof _small) == 0;
  }
  // Everything else is equal when it encodes to the same bytes. The order of a dictionary's
  // entries therefore counts, and a type without a code throws.
  WireWriter mine;
  WireWriter theirs;
  Encode(mine, *this);
  Encode(theirs, other);
  return std::ranges::equal(mine.Written(), theirs.Written());
}

void Value::ThrowBadCast(const ValueType& wanted) const {
  throw BadCast("The value is " + TypeName() + ", not " + (wanted.Code == 0 ? "an unregistered type" : wanted.Name));
}

TableKey::TableKey(Value value) : Value(std::move(value)) {
  if (_type == nullptr || !(IsNumber(*_type) || Is<std::string>())) {
    throw BadCast("A value of type " + TypeName() + " can't be a key");
  }
}

std::size_t TableKey::Hash() const {
  std::uint64_t bits;
  // A number fits into the first 8 bytes. Int 5 and byte 5 may get the same hash, but the
  // comparison of keys looks at the type as well.
  std::memcpy(&bits, _small, sizeof bits);
  return Is<std::string>() ? std::hash<std::string>()(Get<std::string>()) : std::hash<std::uint64_t>()(bits);
}

void ThrowMissing(const Value& key) {
  throw KeyMissing("The message has no key " + key.ToText());
}

// Int32 5 becomes 4, 0, 0, 0, 5. A vector with only that number becomes 16, 4, 1, 0, 0, 0, 5: the
// mark, the element's code, the count, the element.
void Encode(WireWriter& out, const Value& value) {
  const ValueType* type = value.Type();
  if (type == nullptr) {
    out.Write(std::uint8_t{0});
    return;
  }
  // Code 0 means null on the wire, so writing it here would lose the value unnoticed.
  if (type->Code == 0) {
    throw InvalidOperation("The value has a type that isn't registered");
  }
  if (type->IsArray) {
    out.Write(ARRAY);
  }
  out.Write(type->Code);
  type->Write(out, value);
}

Value Decode(WireReader& in) {
  std::uint8_t code = in.Read<std::uint8_t>();
  if (code == 0) {
    return {};
  }
  const bool isArray = code == ARRAY;
  if (isArray) {
    code = in.Read<std::uint8_t>();
  }
  const ValueType* type = Types()[code];
  if (isArray && type != nullptr) {
    type = type->Array;
  }
  // Covers codes without a type, elements without an array type, and types that have no Read.
  if (type == nullptr || type->Read == nullptr) {
    throw ParseError(fmt::format("The message holds a value of the unknown type {}", code));
  }
  return type->Read(in);
}

void Encode(WireWriter& out, const Parameters& parameters) {
  Codec<Parameters>::Write(out, parameters);
}

Parameters DecodeParameters(WireReader& in) {
  return Codec<Parameters>::Read(in);
}

void AddCustomType(std::uint8_t code, const std::type_info& type, ValueType& one, ValueType& array) {
  const ValueType*& place = Types()[code];
  // Registering the same type again under its code passes. A code below 249, one held by another
  // type, or a second code for this type throws.
  if (code < FIRST_CUSTOM || (place != nullptr && place != &one) || (one.Code != 0 && one.Code != code)) {
    throw InvalidOperation(fmt::format("The code {} is not free for this type", code));
  }
  // The demangled name comes from malloc, hence free as the deleter.
  const std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), free);
  const std::string name = full.get();
  // Cuts the namespace off: "engine::Card" becomes "Card".
  const std::size_t colon = name.rfind(':');
  one.Name = Lasting(colon == std::string::npos ? name : name.substr(colon + 1));
  array.Name = Lasting(std::string(one.Name) + "[]");
  one.Code = array.Code = code;
  array.IsArray = true;
  one.Array = &array;
  place = &one;
}

}  // namespace engine
