/*
 * Compares an object's keys with a list of allowed ones and throws at the first that isn't among
 * them, with the allowed ones spelt out in the error.
 */
#include "engine/assets/KnownKeys.h"

#include <algorithm>

#include "engine/core/Error.h"
#include "engine/json/Json.h"

namespace engine {

void ExpectOnly(std::initializer_list<std::string_view> keys, const JsonNode& object) {
  for (const auto& [key, value] : object.Members()) {
    if (std::ranges::find(keys, key) == keys.end()) {
      std::string known;
      for (const std::string_view one : keys) {
        known += (known.empty() ? "" : ", ") + std::string(one);
      }
      throw KeyMissing("there is no key " + Json::Quote(key) + " here, only " + known);
    }
  }
}

}  // namespace engine
