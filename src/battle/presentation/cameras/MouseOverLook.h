#pragma once

#include "engine/core/Component.h"

// A camera that touches turn around its parent; the wheel and two keys move it nearer and farther.
// No camera of the game has it: SmoothFollow does the job.
class MouseOverLook : public engine::Component {
 public:
  static float ClampAngle(float angle, float min, float max);
  void SetRotationEnabled(bool enabled) { _rotationEnabled = enabled; }

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Zoom();
  void Turn();
  void AvoidObstacles(const engine::Vec3& centre);

  float _sensitivityX = 15;
  float _minimumX = -360;
  float _maximumX = 360;
  float _minimumY = -60;
  float _maximumY = 60;
  float _maxZ = 11;
  float _minZ = -8;
  float _minY = 2;
  bool _rotationEnabled = true;
  engine::Vec2 _rotation;
  engine::Quat _originalRotation;
  engine::Vec3 _offset;  // from the parent, in the camera's own axes

  COMPONENT(MouseOverLook, engine::Component)
  FIELDS(_sensitivityX, _minimumX, _maximumX, _minimumY, _maximumY, _maxZ, _minZ, _minY, _rotationEnabled)
};
