/*
 * Works out the rent left on an inventory item and finds the id in weapon and wear records.
 */
#include "data/json/JSONHelper.h"

#include "engine/core/Error.h"
#include "foundation/UnixTime.h"

std::optional<Duration> JSONHelper::ParseDuration(const GameLogic::JSON::JSON_InventoryItemWithDuration& json) {
  if (json.eD == 0) {
    return std::nullopt;
  }
  // The end second still counts: with eD 100 and a clock at 90 this gives 11. Past the end the
  // result isn't clamped.
  return Duration(static_cast<float>(json.eD + 1 - UnixTime::CurrentPHPTime()));
}

namespace {
// With both keys present, "w_id" wins.
int ParseID(const engine::JsonNode& json, const char* message) {
  for (const char* key : {"w_id", "id"}) {
    if (json.Has(key)) {
      return json[key].ToInt();
    }
  }
  throw engine::KeyMissing(message);
}
}  // namespace

int JSONHelper::ParseWeaponID(const engine::JsonNode& json) {
  return ParseID(json, "Can`t parse weapon ID. JSON doesn`t contain 'w_id' or 'id' field.");
}
int JSONHelper::ParseWearID(const engine::JsonNode& json) {
  return ParseID(json, "Can`t parse wear ID. JSON doesn`t contain 'w_id' or 'id' field.");
}
