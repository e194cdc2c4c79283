#pragma once

#include "engine/core/Component.h"

// Moves a first-look model between the pose that it starts with and another one.
// The game itself doesn't use it: CameraZoomController does the job.
class WeaponZoomTweener : public engine::Component {
 public:
  // The speed is ways a second.
  void Setup(bool forward, const engine::Vec3& position, const engine::Vec3& rotation, float speed);

 protected:
  void OnStarted() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  struct Pose {
    engine::Vec3 Position;
    engine::Vec3 Angles;
  };

  bool _hasBase = false;
  Pose _base;
  Pose _target;
  bool _forward = false;
  float _speed = 0;
  float _timeFactor = 0;

  COMPONENT(WeaponZoomTweener, engine::Component)
  FIELDS()
};
