#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Random.h"
#include "engine/math/Colour.h"
#include "engine/math/Curve.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Batch;

NAMED_ENUM(ParticleValueKind, Constant, Curve, BetweenCurves, BetweenBounds)

// A value that particles are born with: between two bounds, or along the system's duration. In a template [0.2, 0.5].
struct ParticleCurve {
  float ConstantMin = 0;
  float ConstantMax = 0;
  ParticleValueKind Mode = ParticleValueKind::Constant;
  float Multiplier = 1;  // of the curves
  Curve CurveMin;
  Curve CurveMax;
  FIELDS(ConstantMin, ConstantMax, Mode, Multiplier, CurveMin, CurveMax)

  ParticleCurve() = default;
  ParticleCurve(float value) : ConstantMin(value), ConstantMax(value) {}
  ParticleCurve(float lowest, float highest)
      : ConstantMin(lowest), ConstantMax(highest), Mode(ParticleValueKind::BetweenBounds) {}
  // Both from 0 to 1.
  float Evaluate(float time, float random) const;
};

NAMED_ENUM(ParticleShape, Point, Sphere, Cone, Box)

struct ParticleBurst {
  float Time = 0;
  int Count = 10;
  FIELDS(Time, Count)
};

// Smoke, sparks, flames. Its life is the same with and without a screen, since effects return to their pools by it:
// alive from Play on, dead when its duration is over and its last particle gone; a looping one lives until stopped.
class ParticleSystem : public Renderer {
 public:
  // All of these act on the systems below it too, unless told otherwise.
  void Play(bool withChildren = true);
  // What is in the air lives on.
  void StopEmitting(bool withChildren = true);
  void StopAndClear(bool withChildren = true);
  void Clear(bool withChildren = true);
  void Pause(bool withChildren = true);
  // Back to time 0 without particles; goes on playing if it did.
  void Rewind(bool withChildren = true);

  // At once, also when it isn't playing; they then live and die as others.
  void Emit(int count);
  // Runs it by so much at once.
  void Step(float seconds);

  bool IsPlaying(bool withChildren = true) const;
  bool IsEmitting(bool withChildren = true) const;
  bool IsAlive(bool withChildren = true) const;
  int ParticleCount() const { return static_cast<int>(_particles.size()); }

  // Seconds since it began, within the duration for a looping one.
  float Time() const { return _time; }
  void SetTime(float time) { _time = time; }
  float Duration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }
  bool Looping() const { return _looping; }
  void SetLooping(bool looping) { _looping = looping; }
  void SetPlaysWhenActivated(bool plays) { _playsWhenActivated = plays; }
  void SetLifetime(const ParticleCurve& seconds) { _lifetime = seconds; }

  const ParticleCurve& StartSize() const { return _startSize; }
  void SetStartSize(const ParticleCurve& size) { _startSize = size; }
  float StartSpeedMultiplier() const { return _startSpeed.ConstantMax; }
  void SetStartSpeedMultiplier(float speed);
  float GravityMultiplier() const { return _gravity; }
  void SetGravityMultiplier(float gravity) { _gravity = gravity; }
  float ShapeRadius() const { return _radius; }
  void SetShapeRadius(float radius) { _radius = radius; }
  Vec3 ShapeScale() const { return _shapeScale; }
  void SetShapeScale(const Vec3& scale) { _shapeScale = scale; }
  void SetStartColour(const Colour& colour) { _startColour = colour; }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum class State : std::uint8_t { Stopped, Playing, Paused };
  bool Any(bool withChildren, bool (*test)(const ParticleSystem&)) const;

  struct Particle {
    Vec3 Position;
    Vec3 Velocity;
    float Age;
    float Life;
    float Size;
    float Angle;
    float Spin;
  };
  template <class Action>
  void Each(bool withChildren, Action action);
  void Move(float seconds);
  void EmitNow(int count);

  float _duration = 5;
  bool _looping = false;
  bool _playsWhenActivated = true;
  float _rate = 10;
  std::vector<ParticleBurst> _bursts;
  int _maximum = 500;
  ParticleCurve _lifetime = 1;
  ParticleCurve _startSize = 0.2f;
  ParticleCurve _startSpeed = 2;
  float _gravity = 0;
  float _drag = 0;
  float _growth = 1;  // size at the end of life, against that at birth
  float _spin = 0;    // degrees a second, either way
  Colour _startColour = Colour::White();
  Colour _endColour{1, 1, 1, 0};
  ParticleShape _shape = ParticleShape::Cone;
  float _radius = 0.1f;
  float _angle = 25;
  Vec3 _shapeScale = Vec3::One();
  bool _worldSpace = true;
  bool _followsScale = false;  // sizes and speeds grow with the object
  bool _additive = false;
  float _stretch = 0;  // seconds of flight that a particle is drawn long
  float _nearest = 0;  // metres from the camera at which it can't be seen any more; it is whole at twice that

  State _state = State::Stopped;
  bool _stopped = true;  // emits no more
  float _time = 0;
  float _due = 0;  // of the next particle, as a part of one
  std::vector<Particle> _particles;
  std::shared_ptr<Batch> _batch;

  COMPONENT(ParticleSystem, Renderer)
  FIELDS(FIELD_AS(_duration, "Duration"), FIELD_AS(_looping, "Looping"),
         FIELD_AS(_playsWhenActivated, "PlaysWhenActivated"), FIELD_AS(_rate, "Rate"), FIELD_AS(_bursts, "Bursts"),
         FIELD_AS(_maximum, "Maximum"), FIELD_AS(_lifetime, "Lifetime"), FIELD_AS(_startSize, "StartSize"),
         FIELD_AS(_startSpeed, "StartSpeed"), FIELD_AS(_gravity, "Gravity"), FIELD_AS(_drag, "Drag"),
         FIELD_AS(_growth, "Growth"), FIELD_AS(_spin, "Spin"), FIELD_AS(_startColour, "StartColour"),
         FIELD_AS(_endColour, "EndColour"), FIELD_AS(_shape, "Shape"), FIELD_AS(_radius, "Radius"),
         FIELD_AS(_angle, "Angle"), FIELD_AS(_shapeScale, "ShapeScale"), FIELD_AS(_worldSpace, "WorldSpace"),
         FIELD_AS(_followsScale, "FollowsScale"), FIELD_AS(_additive, "Additive"), FIELD_AS(_stretch, "Stretch"),
         FIELD_AS(_nearest, "Nearest"))
  METHODS(Play, StopEmitting, StopAndClear, Emit)
};

}  // namespace engine
