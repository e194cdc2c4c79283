#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/OrderedMap.h"
#include "engine/realtime/Wire.h"

namespace engine {

class Value;

// Which texts a printed message hides: those below the keys that carry passwords, keys and signatures.
struct Secrets {
  std::initializer_list<int> MoreKeys;
  bool Here = false;
};

// What the wire knows about one type of value. The address is the type's identity.
struct ValueType {
  const char* Name = "";  // lasts for the whole run
  std::uint8_t Code = 0;  // 0 until the type is registered
  bool IsArray = false;   // Code is then that of the elements
  void (*Write)(WireWriter&, const Value&) = nullptr;
  Value (*Read)(WireReader&) = nullptr;
  void (*Print)(std::string&, const Value&, const Secrets&) = nullptr;
  const ValueType* Array = nullptr;  // of this type
};

template <class T>
inline constinit ValueType VALUE_TYPE;

// The type that a C++ value has on the wire: whole numbers by their width, all kinds of text as std::string, classes
// as they are. Enumerations have none, since their width there differs: cast them. Nor has std::optional: see
// Dictionary::SetIfGiven.
template <class T>
struct WireForm {};
template <class T>
  requires std::is_same_v<T, bool> || std::is_same_v<T, std::uint8_t> || std::is_floating_point_v<T>
struct WireForm<T> {
  using Type = T;
};
template <class T>
  requires(std::is_integral_v<T> && std::is_signed_v<T> && sizeof(T) > 1)
struct WireForm<T> {
  using Type =
      std::conditional_t<sizeof(T) == 2, std::int16_t, std::conditional_t<sizeof(T) == 4, std::int32_t, std::int64_t>>;
};
template <class T>
  requires std::is_convertible_v<const T&, std::string_view>
struct WireForm<T> {
  using Type = std::string;
};
template <class T>
  requires(std::is_class_v<T> && !std::is_convertible_v<const T&, std::string_view> && !std::is_base_of_v<Value, T> &&
           !requires(const T& value) { value.has_value(); })
struct WireForm<T> {
  using Type = T;
};
template <class T>
using WireFormOf = typename WireForm<std::decay_t<T>>::Type;

// One value of a message, with its exact type: null, bool, byte (std::uint8_t), short, int, std::int64_t, float,
// double, text, Table, the dictionaries below, std::vector of any of these, and the types given to Register.
// Copies share what is large; nobody can change it.
class Value {
 public:
  Value() = default;
  Value(std::nullptr_t) {}
  template <class T>
    requires requires { typename WireFormOf<T>; }
  Value(T&& value) : _type(&VALUE_TYPE<WireFormOf<T>>) {
    using Stored = WireFormOf<T>;
    if constexpr (IS_SMALL<Stored>) {
      const Stored stored = static_cast<Stored>(value);
      std::memcpy(_small, &stored, sizeof stored);
    } else {
      _large = std::make_shared<const Stored>(std::forward<T>(value));
    }
  }

  bool IsNull() const { return _type == nullptr; }
  template <class T>
  bool Is() const {
    return _type == &VALUE_TYPE<WireFormOf<T>>;
  }
  // Exactly this type, else BadCast.
  template <class T>
  const WireFormOf<T>& Get() const& {
    using Stored = WireFormOf<T>;
    if (!Is<T>()) {
      ThrowBadCast(VALUE_TYPE<Stored>);
    }
    if constexpr (IS_SMALL<Stored>) {
      return *std::launder(reinterpret_cast<const Stored*>(_small));
    } else {
      return *static_cast<const Stored*>(_large.get());
    }
  }
  template <class T>
  WireFormOf<T> Get() && {
    return std::as_const(*this).template Get<T>();
  }
  // The same, but none for null.
  template <class T>
  const WireFormOf<T>* Find() const& {
    return IsNull() ? nullptr : &Get<T>();
  }
  // To any number or bool, from any of them or a numeric text; null is 0. Halves go to the even neighbour; what doesn't
  // fit is an Overflow.
  template <class T>
  T Convert() const;
  // The lowest bits of any whole number.
  template <class T>
  T Low() const {
    return static_cast<T>(Whole());
  }

  // Such as "Int32", "Text[]"; "Null".
  std::string TypeName() const;
  // None for null.
  const ValueType* Type() const { return _type; }
  // Tables and arrays in full. The texts and byte arrays under secret keys are masked, also under those given here.
  std::string ToText(std::initializer_list<int> moreSecretKeys = {}) const;

  // The same type and the same content.
  bool operator==(const Value& other) const;

 protected:
  template <class T>
  static constexpr bool IS_SMALL = std::is_trivially_copyable_v<T> && sizeof(T) <= 24 && alignof(T) <= 8;

  [[noreturn]] void ThrowBadCast(const ValueType& wanted) const;
  std::int64_t Whole() const;

  const ValueType* _type = nullptr;
  alignas(8) std::byte _small[24] = {};
  std::shared_ptr<const void> _large;
};

template <>
bool Value::Convert<bool>() const;
template <>
std::uint8_t Value::Convert<std::uint8_t>() const;
template <>
std::int16_t Value::Convert<std::int16_t>() const;
template <>
std::int32_t Value::Convert<std::int32_t>() const;
template <>
std::int64_t Value::Convert<std::int64_t>() const;
template <>
float Value::Convert<float>() const;
template <>
double Value::Convert<double>() const;

// The key of a table: a number, a bool or a text of an exact type, so that byte 5 and int 5 are two keys.
// A member of an enumeration is a byte.
class TableKey : public Value {
 public:
  TableKey() : Value(std::uint8_t{0}) {}
  // Throws BadCast when it can't be a key.
  explicit TableKey(Value value);
  template <class T>
    requires std::is_enum_v<T>
  TableKey(T key) : Value(static_cast<std::uint8_t>(key)) {}
  template <class T>
    requires(std::is_arithmetic_v<T> || std::is_convertible_v<const T&, std::string_view>)
  TableKey(const T& key) : Value(key) {}

  bool operator==(const TableKey& other) const {
    return _type == other._type && std::memcmp(_small, other._small, 8) == 0 &&
           (_large == other._large || Get<std::string>() == other.Get<std::string>());
  }
  std::size_t Hash() const;
};

// The key of a byte dictionary: a number or a member of an enumeration, cut to one byte.
class ByteKey {
 public:
  template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T>
  constexpr ByteKey(T key) : _key(static_cast<std::uint8_t>(key)) {}
  constexpr operator std::uint8_t() const { return _key; }

 private:
  std::uint8_t _key;
};

}  // namespace engine

template <>
struct std::hash<engine::TableKey> {
  std::size_t operator()(const engine::TableKey& key) const { return key.Hash(); }
};

namespace engine {

[[noreturn]] void ThrowMissing(const Value& key);

// Keys to values, in the order in which they were added, which is also their order on the wire.
template <class K, class V>
class Dictionary {
 public:
  using Key = std::conditional_t<std::is_same_v<K, std::uint8_t>, ByteKey, K>;

  Dictionary() = default;
  Dictionary(std::initializer_list<std::pair<Key, V>> items) {
    for (const auto& [key, value] : items) {
      _items[key] = value;
    }
  }

  bool Has(const Key& key) const { return _items.contains(key); }
  // An absent key gives null in a table, and is KeyMissing in the other dictionaries.
  const V& At(const Key& key) const {
    const auto found = _items.find(key);
    if (found != _items.end()) {
      return found->second;
    }
    if constexpr (std::is_same_v<K, TableKey>) {
      static const Value NONE;
      return NONE;
    } else {
      ThrowMissing(Value(K(key)));
    }
  }
  // None when the key is absent; a null that is there is a value.
  const V* Look(const Key& key) const {
    const auto found = _items.find(key);
    return found == _items.end() ? nullptr : &found->second;
  }
  // For writing: makes the entry when it is absent.
  V& operator[](const Key& key) { return _items[key]; }
  bool Remove(const Key& key) { return _items.erase(key); }
  void Clear() { _items.clear(); }

  std::size_t Count() const { return _items.size(); }
  bool IsEmpty() const { return _items.empty(); }
  // Pairs of key and value.
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

  // A value that must be there, with exactly this type.
  template <class T>
  const WireFormOf<T>& Get(const Key& key) const {
    return At(key).template Get<T>();
  }
  // None when the key is absent or null; another type is a BadCast.
  template <class T>
  const WireFormOf<T>* Find(const Key& key) const {
    const V* found = Look(key);
    return found == nullptr ? nullptr : found->template Find<T>();
  }
  // Fills a field, also an optional one, when the key is there; otherwise the field keeps its value. The type on the
  // wire is that of the field, or the one named: Read<std::uint8_t>(key, team) fills an enumeration from a byte.
  template <class T = void, class Field>
  bool Read(const Key& key, Field& field) const {
    using Plain = typename Unwrapped<Field>::Type;
    const auto* found = Find<std::conditional_t<std::is_void_v<T>, Plain, T>>(key);
    if (found != nullptr) {
      field = static_cast<Plain>(*found);
    }
    return found != nullptr;
  }
  // Adds an entry unless the value is absent.
  template <class T>
  void SetIfGiven(const Key& key, const std::optional<T>& value) {
    if (value) {
      _items[key] = *value;
    }
  }

  std::string ToText(std::initializer_list<int> moreSecretKeys = {}) const {
    return Value(*this).ToText(moreSecretKeys);
  }
  bool operator==(const Dictionary&) const = default;

 private:
  template <class T>
  struct Unwrapped {
    using Type = T;
  };
  template <class T>
  struct Unwrapped<std::optional<T>> {
    using Type = T;
  };

  OrderedMap<K, V> _items;
};

// Any keys, any values: the payload inside a message.
using Table = Dictionary<TableKey, Value>;
// What an operation, a response or an event carries.
using Parameters = Dictionary<std::uint8_t, Value>;

// Writes and reads one value with its type. Damaged input throws; nothing is allocated that the bytes don't justify.
void Encode(WireWriter& out, const Value& value);
Value Decode(WireReader& in);
// The same without the type, where both ends know it.
void Encode(WireWriter& out, const Parameters& parameters);
Parameters DecodeParameters(WireReader& in);

}  // namespace engine
