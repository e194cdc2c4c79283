#pragma once

#include "engine/core/Object.h"

// Glues its object to a target. The game itself doesn't use it: SmoothFollow does the job.
class SimpleCameraFollow : public engine::Component {
 public:
  // The offset is in the target's own axes.
  void SetTarget(const engine::Ref<engine::Object>& target, const engine::Vec3& positionOffset);
  void Disable() { _target = nullptr; }

 protected:
  // With a target from its template it keeps the pose that it has there.
  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;
  engine::Vec3 _positionOffset;
  engine::Quat _rotationOffset;

  COMPONENT(SimpleCameraFollow, engine::Component)
  FIELDS(_target)
};
