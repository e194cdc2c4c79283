#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

// The names of an enumeration's members, in the order of declaration.
class EnumInfo {
 public:
  struct Member {
    std::string Name;
    std::int64_t Value;
  };
  // Takes the member list as it stands in the code, and the values in the same order.
  EnumInfo(std::string_view members, std::vector<std::int64_t> values);

  const std::vector<Member>& Members() const { return _members; }
  // The first declared name; a value without a member gives its number.
  std::string NameOf(std::int64_t value) const;
  std::optional<std::int64_t> Find(std::string_view name, bool ignoreCase = false) const;

 private:
  std::vector<Member> _members;
  std::vector<std::pair<std::int64_t, std::size_t>> _byValue;  // sorted
};

// Declared as local variables from an enumeration's member list, these note the value that each member has.
class [[maybe_unused]] EnumCounter {
 public:
  EnumCounter() : EnumCounter(_next) {}
  template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T>
  EnumCounter(T value) : _value(static_cast<std::int64_t>(value)) {
    _next = _value + 1;
    _values->push_back(_value);
  }
  EnumCounter(const EnumCounter& other) : EnumCounter(other._value) {}
  operator std::int64_t() const { return _value; }

  static void Begin(std::vector<std::int64_t>& values) {
    _values = &values;
    _next = 0;
  }

 private:
  std::int64_t _value;
  static thread_local std::int64_t _next;
  static thread_local std::vector<std::int64_t>* _values;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { DescribeEnum(value); };

// Inline or friend functions beside the enumeration, where its users find them without a namespace.
#define NAMED_ENUM_FUNCTIONS(Kind, Name, names, ...)                     \
  Kind const ::engine::EnumInfo& DescribeEnum(Name) {                    \
    static const ::engine::EnumInfo info = [] {                          \
      std::vector<std::int64_t> values;                                  \
      ::engine::EnumCounter::Begin(values);                              \
      ::engine::EnumCounter __VA_ARGS__;                                 \
      return ::engine::EnumInfo(names, std::move(values));               \
    }();                                                                 \
    return info;                                                         \
  }                                                                      \
  Kind std::string NameOf(Name value) {                                  \
    return DescribeEnum(value).NameOf(static_cast<std::int64_t>(value)); \
  }

// An enumeration whose names are data. At namespace level; NAMED_ENUM_IN_CLASS stands inside a class. The last two say
// the underlying type too.
#define NAMED_ENUM(Name, ...)      \
  enum class Name { __VA_ARGS__ }; \
  NAMED_ENUM_FUNCTIONS(inline, Name, #__VA_ARGS__, __VA_ARGS__)
#define NAMED_ENUM_IN_CLASS(Name, ...) \
  enum class Name { __VA_ARGS__ };     \
  NAMED_ENUM_FUNCTIONS(friend, Name, #__VA_ARGS__, __VA_ARGS__)
#define NAMED_ENUM_OF(Name, Type, ...)    \
  enum class Name : Type { __VA_ARGS__ }; \
  NAMED_ENUM_FUNCTIONS(inline, Name, #__VA_ARGS__, __VA_ARGS__)
#define NAMED_ENUM_IN_CLASS_OF(Name, Type, ...) \
  enum class Name : Type { __VA_ARGS__ };       \
  NAMED_ENUM_FUNCTIONS(friend, Name, #__VA_ARGS__, __VA_ARGS__)

// By name; a text that is none of the names gives nothing.
template <NamedEnum E>
std::optional<E> Parse(std::string_view text, bool ignoreCase = false) {
  const std::optional<std::int64_t> value = DescribeEnum(E{}).Find(text, ignoreCase);
  return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

}  // namespace engine
