/*
 * Runs 5000 random additions and removals through the ordered map and a plain vector of pairs, and
 * compares contents and order after each step. The fixed seed makes a failing step come up again.
 */
#include "engine/core/OrderedMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "engine/core/Random.h"

namespace {

using engine::OrderedMap;

// Every step is done in a plain list, too; the sizes go to both sides of the one where hashing begins.
TEST(OrderedMapTest, KeepsTheOrderOfAddingThroughAllChanges) {
  engine::Random::Generator random(1);
  OrderedMap<std::string, int> map;
  std::vector<std::pair<std::string, int>> plain;
  for (int step = 0; step < 5000; ++step) {
    const std::string key = std::to_string(random.Range(0, 40));
    const auto place = std::find_if(plain.begin(), plain.end(), [&](const auto& item) { return item.first == key; });
    // The odds of a removal are about 30 in 100 for 500 steps, then about 70 for the next 500, so
    // the map fills and drains by turns.
    if (random.Range(0, 100) < (step / 500 % 2 == 0 ? 30 : 70)) {
      EXPECT_EQ(map.erase(key), place != plain.end());
      if (place != plain.end()) {
        plain.erase(place);
      }
    } else {
      map[key] = step;
      if (place != plain.end()) {
        place->second = step;
      } else {
        plain.emplace_back(key, step);
      }
    }
    ASSERT_TRUE(std::equal(map.begin(), map.end(), plain.begin(), plain.end())) << step;
    for (const auto& [known, value] : plain) {
      ASSERT_EQ(map.at(known), value) << step;
    }
  }
  EXPECT_THROW(map.at("missing"), engine::KeyMissing);
}

}  // namespace
