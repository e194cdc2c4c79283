/*
 * Writes a map of whole numbers as JSON text and merges such text into a map that may already hold
 * entries.
 */
#include "foundation/CustomJsonUtils.h"

#include "engine/json/Json.h"
#include "engine/text/Numbers.h"

std::string CustomJsonUtils::ToJson(const Map& map) {
  return engine::Json::Write(map);
}
void CustomJsonUtils::FromJson(Map& map, std::string_view json) {
  const engine::JsonNode node = engine::JsonNode::Parse(json);
  if (!node.IsObject()) {
    throw engine::ParseError("The text is no JSON object");
  }
  for (const auto& [name, value] : node.Members()) {
    const std::optional<int> key = engine::Parse<int>(name);
    if (!key) {
      throw engine::ParseError("A key is no whole number");
    }
    const std::int64_t number = value.ToInt64();
    // Looked up before the map is indexed, since a new key must take its number even when that is
    // negative. With 5 known, 3 changes nothing and 8 replaces it.
    const auto known = map.find(*key);
    map[*key] = known == map.end() ? number : std::max(known->second, number);
  }
}
