/*
 * Turns the tables of a kit's wears into a list of type and system name, reading each table on its
 * own.
 */
#include "battle/avatar/appearance/WearData.h"

#include "engine/core/Log.h"
#include "network/realtime/battle/Keys.h"

std::optional<std::vector<KitWear>> ReadWears(const WearData& wears) {
  using Key = TarskWearKeys;
  if (!wears) {
    engine::Log::Error("wear data collection is null");
    return std::nullopt;
  }
  std::vector<KitWear> result;
  for (const auto& [index, wear] : *wears) {
    // Both values are read before anything is added, so a failed read leaves no half-filled wear.
    engine::Guarded([&] {
      result.push_back({static_cast<JexWearType>(wear.Get<std::int32_t>(Key::WearTypeID)),
                        wear.Get<std::string>(Key::WearSystemName)});
    });
  }
  return result;
}
