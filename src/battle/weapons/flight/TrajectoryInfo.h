#pragma once

#include <span>
#include <vector>

#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

struct TrajectoryKeyInfo {
  engine::Vec3 position;
  engine::Vec3 direction;
};

// The way of a thrown thing, as points that follow each other in equal times.
class TrajectoryInfo {
 public:
  TrajectoryInfo() = default;
  explicit TrajectoryInfo(const engine::Table& table) { FromHashtable(table); }

  const std::vector<TrajectoryKeyInfo>& TrajectoryKeys() const { return _keys; }
  // Where it bounced, with the normals there.
  const std::vector<TrajectoryKeyInfo>& Rebounds() const { return _rebounds; }
  void AddKey(const TrajectoryKeyInfo& key) { _keys.push_back(key); }
  void AddRebound(const TrajectoryKeyInfo& rebound) { _rebounds.push_back(rebound); }

  // All give zero without keys.
  engine::Vec3 Final() const { return _keys.empty() ? engine::Vec3() : _keys.back().position; }
  engine::Vec3 SampleKeys(float progress) const { return SampleKeys(progress, _keys); }
  static engine::Vec3 SampleKeys(float progress, std::span<const TrajectoryKeyInfo> keys);

  // Only the positions travel.
  std::vector<engine::Table> ToHashtable() const;
  // From the table that holds that array. A damaged one is refused with an error line, and leaves no keys.
  bool FromHashtable(const engine::Table& table);

 private:
  std::vector<TrajectoryKeyInfo> _keys;
  std::vector<TrajectoryKeyInfo> _rebounds;
};
