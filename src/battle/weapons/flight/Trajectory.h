#pragma once

#include <vector>

#include "engine/math/Vectors.h"

struct TrajectoryNode {
  engine::Vec3 WorldPosition;
  float PathPosition = 0;  // metres from the first node
};

// A closed path of straight lines.
class Trajectory {
 public:
  const std::vector<TrajectoryNode>& Nodes() const { return _nodes; }
  float TrajectoryLength() const { return _length; }
  void AddNode(const engine::Vec3& position);
  // Adds the way back to the first node.
  void FinalizeTrajectory();

  // One step of the given length towards the next node.
  engine::Vec3 Move(const engine::Vec3& current, float speed);
  // At a fraction of the length.
  engine::Vec3 GetPosition(float fraction) const;

 private:
  std::vector<TrajectoryNode> _nodes;
  float _length = 0;
  std::size_t _currentNodeIndex = 0;
};
