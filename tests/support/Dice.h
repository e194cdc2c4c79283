#pragma once

#include <initializer_list>

#include "engine/core/Random.h"

namespace test {

// A second base for tests that act at random: the same seed gives the same run.
class Dice {
 protected:
  explicit Dice(int seed) : _random(static_cast<std::uint64_t>(seed)) {}

  // From 0 up to, but without, the count.
  int Any(std::size_t count) { return _random.Range(0, static_cast<int>(count)); }
  // From 0 to 1.
  double AnyShare() { return _random.Double(); }
  bool Chance(double part) { return AnyShare() < part; }
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    return values.begin()[Any(values.size())];
  }

 private:
  engine::Random::Generator _random;
};

}  // namespace test
