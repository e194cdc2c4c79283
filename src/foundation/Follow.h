#pragma once

#include <string>

#include "foundation/TransformVersion.h"

// Keeps its object at the pose of another one.
class Follow : public engine::Component {
 public:
  // The offset is in the target's own axes.
  void SetTarget(const engine::Ref<engine::Object>& target, const engine::Vec3& positionOffset);
  void Disable() { _target = nullptr; }

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;
  TransformVersion _initialOffset;
  engine::Vec3 _positionOffset;

  COMPONENT(Follow, engine::Component)
  FIELDS(_target, _initialOffset, _positionOffset)
};

// Takes over the position of another object, on the chosen axes only. The game itself doesn't use it.
class Follow2D : public engine::Component {
 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;
  // The name of a target beside its object; searched until it is found.
  std::string _findTarget;
  bool _followX = true;
  bool _followY = false;
  bool _followZ = true;
  engine::Vec3 _shift;

  COMPONENT(Follow2D, engine::Component)
  FIELDS(FIELD_AS(_target, "Target"), FIELD_AS(_findTarget, "FindTarget"), FIELD_AS(_followX, "FollowX"),
         FIELD_AS(_followY, "FollowY"), FIELD_AS(_followZ, "FollowZ"), FIELD_AS(_shift, "Shift"))
};
