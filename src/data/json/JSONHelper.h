#pragma once

#include <optional>

#include "data/json/Inventory.h"
#include "engine/json/Node.h"
#include "profile/Duration.h"

class JSONHelper {
 public:
  // What is left of a rent; none for an item that is owned for good.
  static std::optional<Duration> ParseDuration(const GameLogic::JSON::JSON_InventoryItemWithDuration& json);
  // From "w_id" or else "id". Throw KeyMissing without either.
  static int ParseWeaponID(const engine::JsonNode& json);
  static int ParseWearID(const engine::JsonNode& json);
};
