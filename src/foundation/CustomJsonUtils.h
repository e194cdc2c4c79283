#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/OrderedMap.h"

// A map of numbers as a JSON object.
class CustomJsonUtils {
 public:
  using Map = engine::OrderedMap<int, std::int64_t>;

  static std::string ToJson(const Map& map);
  // Merges the object into the map; of two values for a key the larger one stays. Throws for keys and values
  // that are no numbers; what was merged until then stays.
  static void FromJson(Map& map, std::string_view json);
};
