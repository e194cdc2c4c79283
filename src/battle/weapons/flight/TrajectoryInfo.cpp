/*
 * Holds the keys of a throw, samples positions between them and converts them to and from network
 * tables. The tables carry no directions or rebounds, so keys that were read back have a zero
 * direction.
 */
#include "battle/weapons/flight/TrajectoryInfo.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"

using Key = TarskTransformKeys;

engine::Vec3 TrajectoryInfo::SampleKeys(float progress, std::span<const TrajectoryKeyInfo> keys) {
  if (keys.empty()) {
    return {};
  }
  // Each key covers an equal share of the progress, the last one included. With 4 keys, 0.3 gives
  // place 1.2, a fifth of the way from the second key to the third; from 0.75 on the last key
  // holds. Negative progress gives the first key.
  const float place = static_cast<float>(keys.size()) * std::max(progress, 0.0f);
  const auto index = static_cast<std::size_t>(engine::FloorToInt(place));
  if (index + 1 >= keys.size()) {
    return keys.back().position;
  }
  return engine::Lerp(keys[index].position, keys[index + 1].position, place - static_cast<float>(index));
}

std::vector<engine::Table> TrajectoryInfo::ToHashtable() const {
  std::vector<engine::Table> tables;
  for (const auto& [position, direction] : _keys) {
    tables.push_back({{Key::X, position.x}, {Key::Y, position.y}, {Key::Z, position.z}});
  }
  return tables;
}

bool TrajectoryInfo::FromHashtable(const engine::Table& table) {
  _keys.clear();
  try {
    for (const engine::Table& key : table.Get<std::vector<engine::Table>>(Key::Trajectory)) {
      AddKey({{key.Get<float>(Key::X), key.Get<float>(Key::Y), key.Get<float>(Key::Z)}, {}});
    }
    return true;
  } catch (const engine::BadCast& error) {
    engine::Log::Error(Format("[TrajectoryInfo.FromHashtable] The trajectory is damaged: {0}", error.what()));
    // Keys read before the damaged one go too, so no half path remains.
    _keys.clear();
    return false;
  }
}
