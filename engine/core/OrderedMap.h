/*
 * Keeps key and value pairs in one vector, in the order of addition, and adds a hash index from
 * key to position once the map has grown. Look-ups go through Place, which scans the vector while
 * the index is empty and asks the index otherwise. Adding and erasing keep both in step: an index
 * that isn't empty holds each key with its current position.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Error.h"

namespace engine {

// A map that is walked in the order in which its keys were first added.
template <class K, class V>
class OrderedMap {
 public:
  using value_type = std::pair<K, V>;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  OrderedMap() = default;
  // A repeated key keeps its first place and takes the last value: {a,1}, {b,2}, {a,3} gives a =
  // 3, then b = 2.
  OrderedMap(std::initializer_list<value_type> items) {
    for (const value_type& item : items) {
      (*this)[item.first] = item.second;
    }
  }

  iterator begin() { return _items.begin(); }
  iterator end() { return _items.end(); }
  const_iterator begin() const { return _items.begin(); }
  const_iterator end() const { return _items.end(); }
  std::size_t size() const { return _items.size(); }
  bool empty() const { return _items.empty(); }
  void clear() {
    _items.clear();
    _places.clear();
  }

  iterator find(const K& key) { return _items.begin() + Place(key); }
  const_iterator find(const K& key) const { return _items.begin() + Place(key); }
  bool contains(const K& key) const { return find(key) != end(); }

  // Makes the value when the key is new.
  V& operator[](const K& key) {
    const iterator found = find(key);
    if (found != end()) {
      return found->second;
    }
    // With 12 items held, the 13th key builds the index, and later keys join it. This comes before
    // the append, while size() is still the position the new item will get.
    if (!_places.empty() || _items.size() >= LINEAR) {
      Index();
      _places.emplace(key, _items.size());
    }
    // The reference holds until the next addition or erasure, as the vector may move its items.
    return _items.emplace_back(key, V()).second;
  }
  // Throws KeyMissing.
  V& at(const K& key) { return const_cast<V&>(std::as_const(*this).at(key)); }
  const V& at(const K& key) const {
    const const_iterator found = find(key);
    if (found == end()) {
      throw KeyMissing("The key is not in the map");
    }
    return found->second;
  }

  bool erase(const K& key) {
    const iterator found = find(key);
    if (found == end()) {
      return false;
    }
    erase(found);
    return true;
  }
  iterator erase(const_iterator place) {
    if (!_places.empty()) {
      // The key is read from the item, so the vector is changed last. Later positions drop by one:
      // with a, b, c at 0, 1, 2, erasing b moves c to 1.
      const std::size_t gone = _places.extract(place->first).mapped();
      for (auto& [key, later] : _places) {
        later -= later > gone ? 1 : 0;
      }
    }
    return _items.erase(place);
  }

  // Order counts: the same pairs added in another order compare unequal.
  bool operator==(const OrderedMap& other) const { return _items == other._items; }

 private:
  // Most maps are small, and then a look at each key is quicker than hashing.
  static constexpr std::size_t LINEAR = 12;

  // Differs from run to run: whoever sends us the keys can't choose them so that all fall into one bucket.
  struct Hash {
    std::size_t operator()(const K& key) const {
      static const auto SEED = static_cast<std::uint64_t>(std::chrono::steady_clock::now().time_since_epoch().count());
      std::uint64_t hash = std::hash<K>()(key) ^ (SEED * 0x9E3779B97F4A7C15u);
      hash = (hash ^ hash >> 33) * 0xFF51AFD7ED558CCDu;
      hash = (hash ^ hash >> 33) * 0xC4CEB9FE1A85EC53u;
      return hash ^ hash >> 33;
    }
  };

  // Answers the size for an absent key, which makes find give end().
  std::ptrdiff_t Place(const K& key) const {
    if (!_places.empty()) {
      const auto found = _places.find(key);
      return static_cast<std::ptrdiff_t>(found == _places.end() ? _items.size() : found->second);
    }
    std::size_t i = 0;
    while (i < _items.size() && !(_items[i].first == key)) {
      ++i;
    }
    return static_cast<std::ptrdiff_t>(i);
  }
  void Index() {
    if (_places.empty()) {
      for (std::size_t i = 0; i < _items.size(); ++i) {
        _places.emplace(_items[i].first, i);
      }
    }
  }

  std::vector<value_type> _items;
  std::unordered_map<K, std::size_t, Hash> _places;
};

}  // namespace engine
