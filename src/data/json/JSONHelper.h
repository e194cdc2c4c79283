#pragma once

#include <optional>

#include "data/Duration.h"
#include "data/json/Inventory.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"

class JSONHelper {
 public:
  // An answer of the web server. One that is empty or can't be read counts as a refusal.
  template <class Answer>
  static Answer ReadAnswer(std::string_view text) {
    try {
      return engine::Json::Read<Answer>(text).value_or(Answer());
    } catch (const engine::ParseError& error) {
      engine::Log::Warning("[JSONHelper.ReadAnswer] " + error.Message());
      return {};
    }
  }

  // What is left of a rent; none for an item that is owned for good.
  static std::optional<Duration> ParseDuration(const GameLogic::JSON::JSON_InventoryItemWithDuration& json);
  // From "w_id" or else "id". Throw KeyMissing without either.
  static int ParseWeaponID(const engine::JsonNode& json);
  static int ParseWearID(const engine::JsonNode& json);
};
