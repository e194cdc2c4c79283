#pragma once

#include <vector>

#include "battle/core/modes/ControlPoint.h"
#include "battle/core/modes/TeamDeathmatchMode.h"

// A fight of two teams with lettered zones on the map, which the first state places.
class ZonesGameMode : public TeamDeathmatchMode {
 public:
  using PointRef = engine::Ref<ControlPoint>;

  // With its number from 1.
  engine::Event<const PointRef&, int> OnNewPointHasBeenSpawnedEvent;
  // The point, its index from 0, its state, the team that has or takes it, and the progress from 0 to 1.
  engine::Event<const PointRef&, int, ControlPointState, int, float> OnPointStateChangedEvent;

  ZonesGameMode(const engine::Ref<BattleManager>& battleMngr, const engine::Ref<BattleNetworkManager>& battleNetMngr,
                const engine::Ref<engine::Object>& parent)
      : TeamDeathmatchMode(battleMngr, battleNetMngr), _parent(parent) {}

  int PointsCount() const { return static_cast<int>(_points.size()); }
  // From 0; none outside.
  PointRef GetPoint(int index) const { return index >= 0 && index < PointsCount() ? _points[index] : nullptr; }
  // With its index; the first among equally near ones. -1 and none when there are no points.
  std::pair<int, PointRef> GetClosestPoint(const engine::Vec3& position) const;

 protected:
  void SpawnControlPoint(const engine::Vec3& position, float radius);

 private:
  engine::Ref<engine::Object> _parent;
  std::vector<PointRef> _points;
};
