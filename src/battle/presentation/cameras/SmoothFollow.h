#pragma once

#include "engine/core/Object.h"

// Keeps a camera behind a target and out of the walls. Dragging the pointer turns it around the target.
class SmoothFollow : public engine::Component {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  const ObjectRef& Target() const { return _target; }
  // Of the offset only y counts: it is the distance.
  void SetTarget(const ObjectRef& target, const engine::Vec3& positionOffset);
  void SetTargetImmidiate(const ObjectRef& target, const engine::Vec3& positionOffset);
  // The camera stands behind this one and looks past it at the target.
  void SetTroughTarget(const ObjectRef& target, const engine::Vec3& positionOffset);
  void Abort();

 protected:
  void OnStarted() override;
  void OnAfterFrame() override;

 private:
  const ObjectRef& Pivot() const { return _troughtTarget ? _troughtTarget : _target; }
  void ReadPointer();
  float FreeYaw() const;  // were there no walls
  float WantedYaw() const;
  void AvoidWallBehindPivot();
  float RoomBehindPivot(float yaw) const;
  engine::Vec3 Eyes() const;  // of the pivot
  engine::Vec3 PlaceBehindPivot(float yaw, float height) const;
  engine::Vec3 BeforeObstacles(const engine::Vec3& position) const;

  ObjectRef _target;
  ObjectRef _troughtTarget;
  float _distance = 8;
  float _heightShift = 1.5f;  // of the point that it looks at
  float _height = 2;
  float _heightDamping = 2;
  float _rotationDamping = 3;
  float _obstacleOffset = 0.25f;
  engine::Vec3 _targetDestinationOffset;
  float _rotation = 0;  // degrees, by dragging
  float _detour = 0;    // degrees, around a wall
  engine::Vec2 _lastPointerPosition;

  COMPONENT(SmoothFollow, engine::Component)
  FIELDS(FIELD_AS(_target, "target"), FIELD_AS(_distance, "distance"), FIELD_AS(_heightShift, "heightShift"),
         FIELD_AS(_height, "height"), FIELD_AS(_heightDamping, "heightDamping"),
         FIELD_AS(_rotationDamping, "rotationDamping"), FIELD_AS(_obstacleOffset, "ObstacleOffset"),
         FIELD_AS(_targetDestinationOffset, "targetDestinationOffset"))
};
