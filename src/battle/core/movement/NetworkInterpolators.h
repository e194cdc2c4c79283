#pragma once

#include "battle/core/movement/NetworkTransformData.h"
#include "battle/core/movement/SampleBuffer.h"
#include "engine/core/Component.h"

// A battle unit that is moved by samples. Its class derives from EventTarget.
class IInterpolatedUnit {
 public:
  virtual ~IInterpolatedUnit() = default;
  // The rotation is in degrees.
  virtual void ProcessInterpolationResults(const engine::Vec3& position, const engine::Vec3& rotation) = 0;
};

// Draws a battle unit where it was a moment ago, in each physics step. A unit's view carries one of the three below.
class INetworkInterpolator : public engine::Component {
 public:
  void Init(const engine::Ref<IInterpolatedUnit>& affectedUnit) { _affectedUnit = affectedUnit; }
  // Needs the unit.
  void StartReceiving(const engine::Vec3& startPos, const engine::Vec3& startRot);
  // Dropped while it isn't receiving.
  void ReceiveTransform(const NetworkTransformData& sample);
  // With force, a unit whose samples all lie in the past jumps to the newest.
  void UpdateInterpolator(bool useForceIfNeed);
  virtual void StopReceiving();
  // Forgets the samples and the unit.
  void Clean();

 protected:
  static constexpr float CATCH_UP_SHARE = 0.2f;

  // The names are those of its lines in the log.
  INetworkInterpolator(int bufferSize, const char* logName, const char* logStep)
      : _samples(bufferSize), _logName(logName), _logStep(logStep) {}

  void OnPhysicsStep() override { UpdateInterpolator(false); }
  virtual engine::Vec3 BlendRotations(const engine::Vec3& from, const engine::Vec3& to, float share) const;
  // What is drawn for a pose that lies between two samples.
  virtual void Follow(const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation);
  // Takes the drawn pose so much of the way to this one.
  void Approach(const std::optional<engine::Vec3>& position, float positionShare,
                const std::optional<engine::Vec3>& rotation, float rotationShare);

  bool _isRunning = false;

 private:
  void Interpolate(std::int64_t time);

  int _interpolationBackTime = 400;  // milliseconds
  SampleBuffer<NetworkTransformData> _samples;
  engine::Vec3 _lastPosition;
  engine::Vec3 _lastRotation;
  engine::Ref<IInterpolatedUnit> _affectedUnit;
  const char* _logName;
  const char* _logStep;

  COMPONENT(INetworkInterpolator, engine::Component)
  FIELDS(_interpolationBackTime)
};

// For what is steered: it also smooths from step to step, and keeps its samples when it is stopped.
class NetworkInterpolatorDoubleLerp : public INetworkInterpolator {
 public:
  NetworkInterpolatorDoubleLerp() : INetworkInterpolator(20, "NetworkInterpolator", "Update") {}
  void StopReceiving() override { _isRunning = false; }

 protected:
  void Follow(const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation) override {
    Approach(position, _lerpSmooth, rotation, CATCH_UP_SHARE);
  }

 private:
  float _lerpSmooth = 0.2f;

  COMPONENT(NetworkInterpolatorDoubleLerp, INetworkInterpolator)
  FIELDS(_lerpSmooth)
};

// For what flies along a known way.
class NetworkInterpolatorSimple : public INetworkInterpolator {
 public:
  NetworkInterpolatorSimple() : INetworkInterpolator(50, "NetworkInterpolatorMoveTowards", "FixedUpdate") {}

  COMPONENT(NetworkInterpolatorSimple, INetworkInterpolator)
  FIELDS()
};

// The same for what tumbles: it turns the short way, not angle by angle.
class NetworkInterpolatorQuaternion : public NetworkInterpolatorSimple {
 protected:
  engine::Vec3 BlendRotations(const engine::Vec3& from, const engine::Vec3& to, float share) const override;

  COMPONENT(NetworkInterpolatorQuaternion, NetworkInterpolatorSimple)
  FIELDS()
};
