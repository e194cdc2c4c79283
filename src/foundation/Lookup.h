#pragma once

#include <algorithm>

// Searches that give the thing itself, and none when it isn't there.

// What the map has under the key; else the fallback, which for a pointer is none.
template <class Map, class Key>
auto ValueOr(const Map& map, const Key& key, const typename Map::value_type::second_type& fallback = {}) {
  const auto found = map.find(key);
  return found == map.end() ? fallback : found->second;
}

// In a list of pointers, the first whose property has this value: FindBy(weapons, 7, &Weapon::ItemID).
template <class List, class Value, class Property>
std::ranges::range_value_t<List> FindBy(const List& list, const Value& value, Property property) {
  const auto found = std::ranges::find(list, value, property);
  return found == list.end() ? nullptr : *found;
}
