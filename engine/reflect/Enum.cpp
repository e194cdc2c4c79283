/*
 * Stores the names and values of an enumeration and translates both ways. EnumCounter collects the
 * values while the macro's member list is declared as local variables, and EnumInfo pairs them
 * with the names split from the same list.
 */
#include "engine/reflect/Enum.h"

#include <algorithm>

#include "engine/reflect/TypeInfo.h"

namespace engine {

// The value for the next member without one of its own: A, B = 5, C notes 0, 5, 6. Kept per
// thread, so enumerations described at the same time don't mix.
thread_local std::int64_t EnumCounter::_next = 0;
thread_local std::vector<std::int64_t>* EnumCounter::_values = nullptr;

EnumInfo::EnumInfo(std::string_view members, std::vector<std::int64_t> values) {
  const std::vector<std::string> names = SplitNames(members);
  for (std::size_t i = 0; i < names.size(); ++i) {
    _members.push_back({names[i], values.at(i)});
    _byValue.emplace_back(values[i], i);
  }
  // Pairs sort by value, then by place of declaration. With A = 1, B = 1 the search for (1, 0) in
  // NameOf therefore meets A first.
  std::sort(_byValue.begin(), _byValue.end());
}

std::string EnumInfo::NameOf(std::int64_t value) const {
  const auto found = std::lower_bound(_byValue.begin(), _byValue.end(), std::pair(value, std::size_t{0}));
  return found != _byValue.end() && found->first == value ? _members[found->second].Name : std::to_string(value);
}

std::optional<std::int64_t> EnumInfo::Find(std::string_view name, bool ignoreCase) const {
  // Folds ASCII letters only, independent of the locale.
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
  for (const Member& member : _members) {
    if (member.Name == name ||
        (ignoreCase && std::equal(name.begin(), name.end(), member.Name.begin(), member.Name.end(),
                                  [&](char a, char b) { return lower(a) == lower(b); }))) {
      return member.Value;
    }
  }
  return std::nullopt;
}

}  // namespace engine
