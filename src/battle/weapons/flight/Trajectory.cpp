/*
 * Builds a closed path node by node and finds points on it. AddNode stores the length so far with
 * each node, and FinalizeTrajectory adds the closing side, which GetPosition needs to reach the
 * way back. Move keeps its own place in _currentNodeIndex, independent of GetPosition.
 */
#include "battle/weapons/flight/Trajectory.h"

#include "engine/math/Scalars.h"

using engine::Vec3;

void Trajectory::AddNode(const Vec3& position) {
  if (!_nodes.empty()) {
    _length += engine::Distance(_nodes.back().WorldPosition, position);
  }
  _nodes.push_back({position, _length});
}

// Call it once, after the last AddNode: a second call would count the closing side twice, and a
// later node would be placed too far along.
void Trajectory::FinalizeTrajectory() {
  if (!_nodes.empty()) {
    _length += engine::Distance(_nodes.back().WorldPosition, _nodes.front().WorldPosition);
  }
}

Vec3 Trajectory::Move(const Vec3& current, float speed) {
  if (_nodes.size() < 2) {
    return _nodes.empty() ? current : _nodes.front().WorldPosition;
  }
  const std::size_t next = (_currentNodeIndex + 1) % _nodes.size();
  const Vec3 way = _nodes[next].WorldPosition - current;
  if (speed < way.Length()) {
    return current + way.Normalised() * speed;
  }
  _currentNodeIndex = next;
  return _nodes[next].WorldPosition + way.Normalised() * (speed - way.Length());
}

Vec3 Trajectory::GetPosition(float fraction) const {
  if (_nodes.empty()) {
    return {};
  }
  const float wanted = _length * fraction;
  std::size_t next = 1;
  while (next < _nodes.size() && _nodes[next].PathPosition < wanted) {
    ++next;
  }
  const TrajectoryNode& from = _nodes[next - 1];
  // The closing side has no node of its own, so its end is made here. On a square with sides of 1,
  // a fraction of 0.875 is 3.5 of 4: halfway from the fourth node back to the first.
  const TrajectoryNode to = next < _nodes.size() ? _nodes[next] : TrajectoryNode{_nodes.front().WorldPosition, _length};
  return engine::Lerp(from.WorldPosition, to.WorldPosition,
                      engine::InverseLerp(from.PathPosition, to.PathPosition, wanted));
}
