#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/navigation/Navigation.h"

namespace engine {

// Ways that lead over places without mesh.
NAMED_ENUM(LinkType, Manual, DropDown, JumpAcross)

struct LinkData {
  Vec3 Start;
  Vec3 End;
  LinkType Type = LinkType::Manual;
};

struct AgentState;

// Walks its object along the navigation mesh, around other agents. The game may move the object itself between frames.
class Agent : public Component {
 public:
  Agent();
  ~Agent() override;

  // Enabled near the mesh it stands on it.
  bool IsOnMesh() const;
  // False when there is no mesh near the point; the object goes there all the same.
  bool Warp(const Vec3& position);

  // Metres per second, reached at once.
  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }
  // Degrees per second.
  float AngularSpeed() const { return _angularSpeed; }
  void SetAngularSpeed(float speed) { _angularSpeed = speed; }
  float Radius() const { return _radius; }
  void SetRadius(float radius) { _radius = radius; }
  // How far the object's origin lies above the ground.
  float BaseOffset() const { return _baseOffset; }
  void SetBaseOffset(float offset) { _baseOffset = offset; }
  // Whether it turns its object along the way, and leans it with the ground.
  bool UpdateRotation() const { return _updateRotation; }
  void SetUpdateRotation(bool update) { _updateRotation = update; }
  bool UpdateUpAxis() const { return _updateUpAxis; }
  void SetUpdateUpAxis(bool update) { _updateUpAxis = update; }
  // Looks for another way when the present one has become invalid.
  bool AutoRepath() const { return _autoRepath; }
  void SetAutoRepath(bool repath) { _autoRepath = repath; }

  // The path is there at once, or once a link is crossed. Off the mesh: a log line, and false.
  bool SetDestination(const Vec3& destination);
  Vec3 Destination() const;
  bool SetPath(const NavigationPath& path);
  void ClearPath();
  bool HasPath() const;
  bool PathPending() const;
  // Along the path; 0 without one.
  float RemainingDistance() const;
  Vec3 Velocity() const;

  // Stands at the start of a link, or crosses it.
  bool OnLink() const;
  engine::LinkData LinkData() const;
  // Goes on from the far side of the link.
  void CompleteLink();
  // Without it the game moves the object across and then completes the link.
  bool AutoTraverse() const { return _autoTraverse; }
  void SetAutoTraverse(bool traverse) { _autoTraverse = traverse; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Crowd;
  std::unique_ptr<AgentState> _state;

  float _speed = 3.5f;
  float _angularSpeed = 120;
  float _radius = 0.5f;
  float _height = 2;
  float _baseOffset = 0;
  bool _updateRotation = true;
  bool _updateUpAxis = false;
  bool _autoRepath = true;
  bool _autoTraverse = true;

  COMPONENT(Agent, Component)
  FIELDS(FIELD_AS(_speed, "Speed"), FIELD_AS(_angularSpeed, "AngularSpeed"), FIELD_AS(_radius, "Radius"),
         FIELD_AS(_height, "Height"), FIELD_AS(_baseOffset, "BaseOffset"), FIELD_AS(_updateRotation, "UpdateRotation"),
         FIELD_AS(_updateUpAxis, "UpdateUpAxis"), FIELD_AS(_autoRepath, "AutoRepath"),
         FIELD_AS(_autoTraverse, "AutoTraverse"))
};

}  // namespace engine
