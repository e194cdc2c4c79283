#pragma once

#include <deque>

#include "engine/core/Object.h"

// A place that follows another one softly.
class SmoothFollower {
 public:
  explicit SmoothFollower(float smoothingTime = 0.5f) : _smoothingTime(smoothingTime) {}
  // Starts at the first place that it is given.
  engine::Vec3 Update(const engine::Vec3& target, float seconds);

 private:
  float _smoothingTime;
  std::optional<engine::Vec3> _position;
  engine::Vec3 _velocity;
};

// Base of the cameras that the mouse turns. The key H shows and hides the cursor.
// The game itself doesn't use it: LookController and SmoothFollow do the job.
class CameraLookController : public engine::Component {
 public:
  NAMED_ENUM_IN_CLASS(RotationAxes, MouseXAndY, MouseX, MouseY)

  static float ClampAngle(float angle, float min, float max);

 protected:
  void OnStarted() override;
  void OnFrame() override;
  // Which of the mouse's axes count in this frame.
  virtual void Turn(bool horizontal, bool vertical) = 0;

  float _sensitivityX = 15;
  float _sensitivityY = 15;
  float _minimumX = -360;
  float _maximumX = 360;
  float _minimumY = -60;
  float _maximumY = 60;
  int _frameCounter = 20;
  engine::Quat _originalRotation;
  SmoothFollower _follower;

 private:
  RotationAxes _axes = RotationAxes::MouseXAndY;
  float _smoothingTime = 0.5f;

  COMPONENT(CameraLookController, engine::Component)
  FIELDS(_axes, _sensitivityX, _sensitivityY, _minimumX, _maximumX, _minimumY, _maximumY, _frameCounter, _smoothingTime)
};

// Looks around by the mean of the last frames. The game itself doesn't use it: LookController does the job.
class SmoothMouseLook : public CameraLookController {
 protected:
  void Turn(bool horizontal, bool vertical) override;

 private:
  struct Axis {
    float Angle = 0;
    std::deque<float> Recent;

    // Gives the new mean.
    float Add(float degrees, int frames);
  };

  Axis _yaw;
  Axis _pitch;

  COMPONENT(SmoothMouseLook, CameraLookController)
  FIELDS()
};

// Circles a target; the wheel changes the distance. The game itself doesn't use it: SmoothFollow does the job.
class SmoothRotateAround : public CameraLookController {
 public:
  void FollowImmidiate() { Owner().SetPosition(_target->Position()); }

 protected:
  void Turn(bool horizontal, bool vertical) override;

 private:
  engine::Vec3 Orbit();

  engine::Ref<engine::Object> _target;
  float _distance = 5;
  float _distanceMin = 0.5f;
  float _distanceMax = 15;
  float _yaw = 0;
  float _pitch = 0;

  COMPONENT(SmoothRotateAround, CameraLookController)
  FIELDS(_target, _distance, _distanceMin, _distanceMax)
};
