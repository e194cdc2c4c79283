#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/ItemTypes.h"
#include "engine/realtime/Values.h"

// The wears of a kit as the battle server tells them: a table for each.
using WearData = std::optional<engine::Dictionary<std::int32_t, engine::Table>>;

struct KitWear {
  JexWearType Type = JexWearType::None;
  std::string SystemName;
};

// In the order of the data. None, and logged, without data; a wear that can't be read is logged and left out.
std::optional<std::vector<KitWear>> ReadWears(const WearData& wears);
