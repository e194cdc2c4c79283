/*
 * Simulates particle systems on the CPU and turns their particles into quads that face the camera.
 * A frame hook steps the enabled systems; a step moves and ages the old particles, then emits
 * bursts and the steady rate along the system's timeline. Two values steer playback: _state says
 * whether time runs, _stopped whether emission is over, so a system can be Playing while it merely
 * lets its last particles die. Draw rebuilds one reused batch for the camera at hand.
 */
#include "engine/render/Particles.h"

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Batch.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/Live.h"

namespace engine {

REGISTER(ParticleSystem)

namespace {

constexpr float GRAVITY = -9.81f;

const FrameHook HOOK(Frame::Stage::Effects, [] {
  for (ParticleSystem* system : LiveOf<ParticleSystem>()) {
    system->Step(Time::Frame());
  }
});

}  // namespace

float ParticleCurve::Evaluate(float time, float random) const {
  switch (Mode) {
    case ParticleValueKind::Constant:
    case ParticleValueKind::BetweenBounds:
      return Lerp(ConstantMin, ConstantMax, random);
    case ParticleValueKind::Curve:
      return CurveMax.Evaluate(time) * Multiplier;
    case ParticleValueKind::BetweenCurves:
      return Lerp(CurveMin.Evaluate(time), CurveMax.Evaluate(time), random) * Multiplier;
  }
  return 0;
}

// Acts on this system first, then on those below it. The comparison keeps action from running
// twice on this one, should the list hold it as well.
template <class Action>
void ParticleSystem::Each(bool withChildren, Action action) {
  action(*this);
  if (withChildren) {
    for (const Ref<ParticleSystem>& system : GetAllInDescendants<ParticleSystem>(true)) {
      if (system && !(system == this)) {
        action(*system);
      }
    }
  }
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  LiveOf<ParticleSystem>().push_back(this);
  if (_playsWhenActivated) {
    Play(false);
  }
}

void ParticleSystem::OnDisabled() {
  std::erase(LiveOf<ParticleSystem>(), this);
  Renderer::OnDisabled();
  StopAndClear(false);
}

void ParticleSystem::Play(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) {
    // An emitting system is left as it is, so a second Play doesn't restart it. A paused one keeps
    // its time and goes on from there; one that was only letting its last particles die begins
    // again at 0 and keeps them.
    if (!system.Owner().ActiveInHierarchy() || system.IsEmitting(false)) {
      return;
    }
    if (system._state != State::Paused) {
      system._time = 0;
      system._due = 0;
    }
    system._state = State::Playing;
    system._stopped = false;
  });
}

void ParticleSystem::StopEmitting(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) {
    system._stopped = true;
    if (system._particles.empty()) {
      system._state = State::Stopped;
    } else if (system._state == State::Paused) {
      // A paused system doesn't step, so its particles would hang there and IsAlive would stay
      // true. Playing lets them die out.
      system._state = State::Playing;
    }
  });
}

void ParticleSystem::StopAndClear(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) {
    system._stopped = true;
    system._state = State::Stopped;
    system._time = 0;
    system._particles.clear();
  });
}

void ParticleSystem::Clear(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) { system._particles.clear(); });
}

void ParticleSystem::Pause(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) {
    if (system._state == State::Playing) {
      system._state = State::Paused;
    }
  });
}

void ParticleSystem::Rewind(bool withChildren) {
  Each(withChildren, [](ParticleSystem& system) {
    system._particles.clear();
    system._time = 0;
    system._due = 0;
  });
}

bool ParticleSystem::Any(bool withChildren, bool (*test)(const ParticleSystem&)) const {
  return test(*this) || (withChildren && std::ranges::any_of(GetAllInDescendants<ParticleSystem>(),
                                                             [test](const auto& system) { return test(*system); }));
}

bool ParticleSystem::IsPlaying(bool withChildren) const {
  return Any(withChildren, [](const ParticleSystem& system) { return system._state == State::Playing; });
}

bool ParticleSystem::IsEmitting(bool withChildren) const {
  return Any(withChildren, [](const ParticleSystem& system) { return system.IsPlaying(false) && !system._stopped; });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
  return Any(withChildren, [](const ParticleSystem& system) {
    return system.IsEmitting(false) || system._state == State::Paused || !system._particles.empty();
  });
}

void ParticleSystem::SetStartSpeedMultiplier(float speed) {
  // Keeps the spread in proportion and must come before ConstantMax changes: bounds of 1 and 2
  // with a speed of 4 become 2 and 4.
  _startSpeed.ConstantMin *= Div(speed, _startSpeed.ConstantMax, 1.0f);
  _startSpeed.ConstantMax = speed;
  _startSpeed.Multiplier = speed;
}

void ParticleSystem::Emit(int count) {
  if (!Owner().ActiveInHierarchy()) {
    return;
  }
  EmitNow(count);
  if (_state == State::Stopped && !_particles.empty()) {
    // Time must run for the new particles to move and die. _stopped is still true here, so Step
    // emits nothing more and goes back to Stopped after the last one.
    _state = State::Playing;
  }
}

void ParticleSystem::EmitNow(int count) {
  const float along = Div(_time, _duration, 0.0f);
  const Matrix& place = Owner().LocalToWorld();
  const float scale = _followsScale ? Owner().WorldScale().x : 1;
  for (int i = 0; i < count && ParticleCount() < _maximum; ++i) {
    Vec3 position;
    Vec3 way = Vec3::Forward();
    switch (_shape) {
      case ParticleShape::Point:
        way = Random::OnUnitSphere();
        break;
      case ParticleShape::Sphere:
        way = Random::OnUnitSphere();
        position = way * (_radius * Random::Value());
        break;
      case ParticleShape::Cone: {
        const Vec2 start = Random::InUnitDisc();
        // A particle leans more the further out it starts: straight ahead from the centre, by
        // _angle from the rim, where 25 degrees give an opening of 0.47. The limit of 89 keeps the
        // tangent from running away near 90.
        const float opening = std::tan(std::min(_angle, 89.0f) * RADIANS);
        position = Vec3(start) * _radius;
        way = Vec3(start.x * opening, start.y * opening, 1).Normalised();
        break;
      }
      case ParticleShape::Box:
        position = {Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)};
        break;
    }
    Particle particle;
    particle.Position = position.Scaled(_shapeScale);
    particle.Velocity = way * _startSpeed.Evaluate(along, Random::Value());
    if (_worldSpace) {
      particle.Position = place.Point(particle.Position);
      particle.Velocity = Owner().Rotation() * particle.Velocity * scale;
    }
    particle.Age = 0;
    // Draw divides by Life, so it must not be 0.
    particle.Life = std::max(_lifetime.Evaluate(along, Random::Value()), 0.001f);
    particle.Size = _startSize.Evaluate(along, Random::Value()) * scale;
    particle.Angle = _spin != 0 ? Random::Range(0.0f, 360.0f) : 0;
    particle.Spin = Random::Range(-_spin, _spin);
    _particles.push_back(particle);
  }
}

void ParticleSystem::Move(float seconds) {
  const Vec3 fall(0, GRAVITY * _gravity * seconds, 0);
  // Exponential, so that drag takes the same share however the time is cut up: with a drag of 1,
  // two steps of 0.25 s keep 0.78 each, together the 0.61 of one step of 0.5 s.
  const float kept = std::exp(-_drag * seconds);
  for (Particle& particle : _particles) {
    particle.Velocity = (particle.Velocity + fall) * kept;
    particle.Position += particle.Velocity * seconds;
    particle.Angle += particle.Spin * seconds;
    particle.Age += seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
}

void ParticleSystem::Step(float seconds) {
  if (_state != State::Playing || seconds < 0) {
    return;
  }
  // Comes before emission, so that new particles end the step at age 0 in the place where they
  // were born.
  Move(seconds);
  if (!_stopped) {
    float left = seconds;
    // A long step may hold several rounds of a looping system.
    while (left > 0 && !_stopped) {
      // Cuts the step at the end of the round: with a duration of 5, a time of 4.9 and 0.3 s left,
      // the first pass takes 0.1 and, if the system loops, the next takes 0.2 from time 0.
      const float part = std::min(left, std::max(_duration - _time, 0.0f));
      for (const ParticleBurst& burst : _bursts) {
        // The start of a part counts and its end doesn't, so a burst on the border of two steps
        // fires once. The case of part 0 lets a system without duration still fire its burst at
        // time 0.
        if (burst.Time >= _time && (burst.Time < _time + part || (burst.Time == _time && part == 0))) {
          EmitNow(burst.Count);
        }
      }
      _time += part;
      left -= part;
      _due += _rate * part;
      // Whole particles are born and the rest waits: a rate of 10 over 0.25 s makes 2.5, so 2 come
      // now and 0.5 is carried over.
      const int count = ToInt(_due);
      _due -= static_cast<float>(count);
      EmitNow(count);
      if (_time >= _duration) {
        if (_looping && _duration > 0) {
          _time = 0;
        } else {
          // A looping system without duration ends here too, as its rounds would never use up the
          // time that is left.
          _stopped = true;
        }
      }
    }
  }
  if (_stopped && _particles.empty()) {
    _state = State::Stopped;
  }
}

Box ParticleSystem::WorldBounds() const {
  const Matrix& place = Owner().LocalToWorld();
  Box bounds{place.Origin, {}};
  float largest = 0;
  for (const Particle& particle : _particles) {
    bounds.Grow(_worldSpace ? particle.Position : place.Point(particle.Position));
    // Size runs evenly from birth to the end of life, so one of the two ends is the largest: 0.2
    // with a growth of 3 counts as 0.6, and the box widens by 0.3 each way.
    largest = std::max(largest, particle.Size * std::max(_growth, 1.0f));
  }
  bounds.Extents += Vec3::One() * (largest / 2);
  return bounds;
}

void ParticleSystem::Draw(const Camera& camera, DrawList& list) {
  if (_particles.empty()) {
    return;
  }
  if (_batch == nullptr) {
    _batch = std::make_shared<Batch>();
    _batch->TestDepth = true;
  }
  // The draw list shares this batch instead of copying it, and the next camera's Draw overwrites
  // it. A list must therefore be drawn before the next one is gathered.
  _batch->Vertices.clear();
  _batch->Indices.clear();
  const Matrix& place = Owner().LocalToWorld();
  const Vec3 right = camera.Owner().Right();
  const Vec3 up = camera.Owner().Up();
  for (const Particle& particle : _particles) {
    const float part = particle.Age / particle.Life;
    const float half = particle.Size * (1 + (_growth - 1) * part) / 2;
    const Vec3 centre = _worldSpace ? particle.Position : place.Point(particle.Position);
    const float turn = particle.Angle * RADIANS;
    Vec3 x = (right * std::cos(turn) + up * std::sin(turn)) * half;
    Vec3 y = (up * std::cos(turn) - right * std::sin(turn)) * half;
    if (_stretch > 0) {
      // Half the stretch lies on each side of the centre: 4 units a second with a stretch of 0.1
      // make a quad 0.4 long.
      const Vec3 flight = (_worldSpace ? particle.Velocity : place.Vector(particle.Velocity)) * (_stretch / 2);
      const Vec3 side = Cross(flight, centre - camera.Owner().Position()).Normalised();
      // A particle at rest, or flying along the line of sight, has no side and keeps the plain
      // quad.
      if (side.SquaredLength() > 0) {
        y = flight;
        x = side * half;
      }
    }
    Colour tint = Lerp(_startColour, _endColour, part);
    if (_nearest > 0) {
      tint.a *= Clamp01(Distance(centre, camera.Owner().Position()) / _nearest - 1);
    }
    const std::uint32_t colour = tint.Packed();
    const auto first = static_cast<std::uint32_t>(_batch->Vertices.size());
    _batch->Vertices.push_back({centre - x - y, {0, 0}, colour});
    _batch->Vertices.push_back({centre - x + y, {0, 1}, colour});
    _batch->Vertices.push_back({centre + x + y, {1, 1}, colour});
    _batch->Vertices.push_back({centre + x - y, {1, 0}, colour});
    for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) {
      _batch->Indices.push_back(first + corner);
    }
  }
  ++_batch->Revision;
  const Ref<engine::Material> paint = SharedMaterial();
  const Ref<Texture> picture = paint ? paint->MainTexture() : nullptr;
  _batch->Picture = picture ? picture->Pixels() : SoftDisc();
  DrawItem& item = list.Items.emplace_back();
  item.Triangles = _batch;
  item.Paint = paint.Get();
  item.Additive = _additive;
  item.Transparent = true;
}

const std::shared_ptr<Image>& SoftDisc() {
  static const auto& disc = *new std::shared_ptr<Image>([] {
    auto image = std::make_shared<Image>();
    constexpr int SIZE = 64;
    image->Width = image->Height = SIZE;
    for (int y = 0; y < SIZE; ++y) {
      for (int x = 0; x < SIZE; ++x) {
        const Vec2 from(static_cast<float>(2 * x + 1) / SIZE - 1, static_cast<float>(2 * y + 1) / SIZE - 1);
        // Solid out to a distance of 0.375 from the middle, where the last argument reaches 0,
        // then fading smoothly to nothing at 1.
        const float solid = SmoothStep(1, 0, from.Length() * 1.6f - 0.6f);
        image->Pixels.insert(image->Pixels.end(), {255, 255, 255, static_cast<std::uint8_t>(solid * 255)});
      }
    }
    return image;
  }());
  return disc;
}

}  // namespace engine
