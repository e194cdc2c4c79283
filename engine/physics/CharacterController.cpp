/*
 * Moves an upright capsule by an offset and lets it slide, climb and step among the colliders
 * around it. Move builds one CapsuleMove, which gathers the nearby colliders, frees the capsule
 * from what it overlaps and then runs the passes up, sideways and down on its own copy of the
 * position. Each pass asks Nearest for the first obstacle and decides from its normal whether to
 * stop or go on. The object itself is moved once, after the passes, and the contacts they noted
 * are reported after that.
 */
#include "engine/physics/CharacterController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Object.h"
#include "engine/physics/Collision.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/World.h"

namespace engine {

REGISTER(CharacterController)

namespace {

// The capsule keeps this distance from everything, so that rounding never lets it touch.
constexpr float SKIN = 0.01f;
// Degrees. Nobody stands on anything steeper: not on a wall that leans a little, nor with the edge of the foot.
constexpr float STEEPEST_STAND = 70;

// A unit normal's y is the cosine of the slope's angle, so limits in degrees become plain
// comparisons: 45 gives 0.707 and 70 gives 0.342.
float CosineOf(float degrees) {
  return std::cos(degrees * 3.14159265f / 180);
}

Vec3 Flat(const Vec3& v) {
  return {v.x, 0, v.z};
}

}  // namespace

// One move of a character controller.
class CapsuleMove {
 public:
  CapsuleMove(CharacterController& controller, const Vec3& offset);

  void Up(float way);
  void Sideways(Vec3 way, bool mayStep);
  void Down(float way);
  void LeaveOverlaps();

  Vec3 Moved() const { return _axis.Centre - _start; }
  CollisionFlags Flags() const { return _flags; }
  void Report();

 private:
  // Collider is null when the way is free, and At means nothing then.
  struct Obstacle {
    engine::Collider* Collider = nullptr;
    Impact At;
  };

  Obstacle Nearest(const Vec3& direction, float length) const;
  void Note(const Obstacle& obstacle, const Vec3& direction, float length);
  bool IsWalkable(const Vec3& normal) const { return normal.y >= _flattest; }
  bool CanStandAt(const Obstacle& ground) const;
  bool StepOnto(const Obstacle& obstacle, Vec3& way);
  void Slide(Vec3 offset);

  CharacterController& _controller;
  // Filled once by the constructor. Nothing outside this list can stop a pass.
  std::vector<Collider*> _near;
  // The working position. The passes change it while the object stays where it was until Move
  // applies Moved().
  CapsuleAxis _axis;
  Vec3 _start;
  float _radius;
  float _stepOffset;
  float _flattest;  // the least upward part of a walkable normal
  // Set by StepOnto and read by Down, so the sideways pass has to come first.
  bool _stepped = false;
  CollisionFlags _flags = CollisionFlags::None;
  std::vector<ControllerContact> _contacts;
};

CapsuleMove::CapsuleMove(CharacterController& controller, const Vec3& offset) : _controller(controller) {
  const Object& owner = controller.Owner();
  const Vec3 scale = owner.WorldScale();
  _radius = controller._radius * std::max(std::abs(scale.x), std::abs(scale.z));
  _stepOffset = controller._stepOffset * std::abs(scale.y);
  _axis = {owner.PointToWorld(controller._centre),
           std::max(0.0f, controller._height * std::abs(scale.y) / 2 - _radius)};
  _start = _axis.Centre;
  // The allowance keeps a slope of just the limit walkable despite rounding: 45 degrees gives
  // 0.7061 instead of 0.7071.
  _flattest = CosineOf(controller._slopeLimit) - 1e-3f;

  // Leaving another character takes it up to both their radii further.
  const float around = 3 * _radius + _stepOffset + 4 * SKIN;
  const Vec3 reach = Vec3(std::abs(offset.x), std::abs(offset.y), std::abs(offset.z));
  // Sliding can turn the way between x and z, so both count for either side. The height gets them
  // too, because slopes turn a sideways way into climbing. For radius 0.5 and step 0.3 the margin
  // around is 1.84.
  const float side = reach.x + reach.z + around;
  World::Shared().FindIn({_start, {side, reach.y + reach.x + reach.z + _axis.Half + around, side}}, _near);
  std::erase_if(_near, [&](const Collider* other) {
    return other->IsTrigger() || !World::Collide(controller, *other) ||
           other->Owner().IsChildOf(Ref<Object>(controller.Owner()));
  });
}

// The sweep is wider than the capsule by SKIN, so the capsule halts that far from what it meets.
// The length shrinks to the nearest hit so far; at equal distance the surface that faces the
// movement more squarely wins.
CapsuleMove::Obstacle CapsuleMove::Nearest(const Vec3& direction, float length) const {
  Obstacle nearest;
  for (Collider* collider : _near) {
    const auto met = World::GeometryOf(*collider).Sweep(_axis, _radius + SKIN, direction, length);
    if (met && (nearest.Collider == nullptr || met->Distance < length ||
                Dot(met->Normal, direction) < Dot(nearest.At.Normal, direction))) {
      nearest = {collider, *met};
      length = met->Distance;
    }
  }
  return nearest;
}

void CapsuleMove::Note(const Obstacle& obstacle, const Vec3& direction, float length) {
  ControllerContact contact;
  contact.Collider = obstacle.Collider;
  const Ref<RigidBody> body = obstacle.Collider->Body();
  contact.Object = body ? body->Owner() : obstacle.Collider->Owner();
  contact.Point = obstacle.At.Point;
  contact.Normal = obstacle.At.Normal;
  // Direction and length are those of the whole pass, not of the piece of it that ended at this
  // obstacle.
  contact.Direction = direction;
  contact.Distance = length;
  _contacts.push_back(contact);
}

void CapsuleMove::Report() {
  const Ref<Object> object(_controller.Owner());
  // The list belongs to this one move, so a handler that moves the character again fills another
  // one.
  for (const ControllerContact& contact : _contacts) {
    if (contact.Collider) {
      PhysicsCallbacks::Contact(object, contact);
    }
  }
}

// The game may have put the character into something, or something into it.
void CapsuleMove::LeaveOverlaps() {
  std::vector<Separation> separations;
  // Leaving one collider can push into the next, so the overlaps are measured again after each
  // push, for at most eight rounds.
  for (int i = 0; i < 8; ++i) {
    separations.clear();
    for (Collider* collider : _near) {
      World::GeometryOf(*collider).Separations(_axis, _radius, separations);
    }
    if (separations.empty()) {
      return;
    }
    const Separation& deepest = *std::ranges::min_element(separations, {}, &Separation::Distance);
    // Goes out to SKIN beyond touching: with radius 0.5 and a distance of 0.3 the push is 0.21. It
    // slides, so that the push doesn't lead through a neighbour.
    Slide(deepest.Normal * (_radius + SKIN - deepest.Distance));
  }
}

// As far as it gets, along whatever it meets.
void CapsuleMove::Slide(Vec3 offset) {
  for (int i = 0; i < 3 && offset.SquaredLength() > 1e-10f; ++i) {
    const float length = offset.Length();
    const Obstacle obstacle = Nearest(offset / length, length);
    const float part = obstacle.Collider == nullptr ? 1 : obstacle.At.Distance / length;
    _axis.Centre += offset * part;
    offset *= 1 - part;
    // What is left loses its part into the surface and runs along it in the next round.
    offset -= obstacle.At.Normal * Dot(offset, obstacle.At.Normal);
  }
}

void CapsuleMove::Up(float way) {
  const Obstacle ceiling = Nearest(Vec3::Up(), way);
  if (ceiling.Collider != nullptr) {
    _flags = _flags | CollisionFlags::Above;
    Note(ceiling, Vec3::Up(), way);
    way = ceiling.At.Distance;
  }
  _axis.Centre.y += way;
}

// The ground below the place where the foot rests: on the edge of a step the contact's own normal is steep.
bool CapsuleMove::CanStandAt(const Obstacle& ground) const {
  if (IsWalkable(ground.At.Normal)) {
    return true;
  }
  constexpr float INWARDS = 0.02f;
  constexpr float HIGHER = 0.05f;
  // Starts the ray 2 cm further into the obstacle and 5 cm above the contact, and looks down 10
  // cm. At the edge of a step it so finds the flat top, although the round foot touched the edge
  // with a slanted normal.
  const Vec3 above = ground.At.Point - Flat(ground.At.Normal).Normalised() * INWARDS + Vec3::Up() * HIGHER;
  const auto face = World::GeometryOf(*ground.Collider).Raycast(above, -Vec3::Up(), 2 * HIGHER);
  return face && IsWalkable(face->Normal);
}

// Tries the way from above the obstacle. What it went is taken off the way.
bool CapsuleMove::StepOnto(const Obstacle& obstacle, Vec3& way) {
  const float feet = _axis.Centre.y - _axis.Half - _radius;
  // Higher than a step above the feet. With a step of 0.3, an edge at 0.25 is tried and one at 0.4
  // is refused.
  if (obstacle.At.Point.y - feet > _stepOffset + SKIN) {
    return false;
  }
  const Vec3 before = _axis.Centre;
  const Obstacle ceiling = Nearest(Vec3::Up(), _stepOffset + SKIN);
  const float rise = ceiling.Collider == nullptr ? _stepOffset + SKIN : ceiling.At.Distance;
  // Up, forward, and down again by no more than the rise. A low ceiling shortens the rise, and the
  // way down shrinks with it.
  _axis.Centre.y += rise;
  const float length = way.Length();
  const Vec3 direction = way / length;
  const Obstacle next = Nearest(direction, length);
  const float gone = next.Collider == nullptr ? length : next.At.Distance;
  _axis.Centre += direction * gone;
  const Obstacle ground = Nearest(-Vec3::Up(), rise);
  // No progress, or ground too steep to stand on: the position is put back and the way is left
  // untouched, so the caller can treat the obstacle as a wall.
  if (gone < 1e-4f || (ground.Collider != nullptr && !CanStandAt(ground))) {
    _axis.Centre = before;
    return false;
  }
  _axis.Centre.y -= ground.Collider == nullptr ? rise : ground.At.Distance;
  _stepped = true;
  way = direction * (length - gone);
  return true;
}

// The way must be flat and not zero, as it is divided by its length. Each round goes up to the
// next obstacle and then bends the rest of the way: up a walkable slope, over a step, or along a
// wall.
void CapsuleMove::Sideways(Vec3 way, bool mayStep) {
  const float wanted = way.Length();
  const Vec3 pass = way / wanted;
  std::vector<Vec3> slopes;
  std::vector<Vec3> walls;
  for (int i = 0; i < 8 && way.SquaredLength() > 1e-10f; ++i) {
    // Uphill the pace over the ground stays the same.
    Vec3 steepest;
    float climb = 0;
    for (const Vec3& slope : slopes) {
      // The height that keeps the way within the slope's plane. For the normal (-0.6, 0.8, 0) and
      // the way (1, 0, 0) it is 0.6 / 0.8 = 0.75, so the flat part stays whole. Of several slopes
      // the one that demands most counts.
      if (-Dot(way, Flat(slope)) / slope.y > climb) {
        climb = -Dot(way, Flat(slope)) / slope.y;
        steepest = slope;
      }
    }
    const Vec3 step = way + Vec3::Up() * climb;
    const float length = step.Length();
    const Obstacle obstacle = Nearest(step / length, length);
    if (obstacle.Collider == nullptr) {
      _axis.Centre += step;
      return;
    }
    _axis.Centre += step * (obstacle.At.Distance / length);
    way *= 1 - obstacle.At.Distance / length;
    Note(obstacle, pass, wanted);
    const Vec3& normal = obstacle.At.Normal;
    if (IsWalkable(normal)) {
      slopes.push_back(normal);
      continue;
    }
    _flags = _flags | CollisionFlags::Sides;
    // Surfaces that lean over the character are no steps. Move also forbids stepping while the
    // offset rises.
    if (mayStep && normal.y > -0.1f && way.SquaredLength() > 1e-10f && StepOnto(obstacle, way)) {
      // The slopes belonged to the ground before the step.
      slopes.clear();
      continue;
    }
    // Too steep ground and low ceilings are walls; where the two meet, the slope leads along.
    Vec3 wall = Flat(normal);
    if (wall.SquaredLength() < 1e-4f) {
      wall = Flat(steepest);
    }
    wall = wall.Normalised();
    way -= wall * std::min(0.0f, Dot(way, wall));
    walls.push_back(wall);
    // Following the last wall may lead back into an earlier one. That is a corner, and going on
    // would only swing between the two.
    const bool corner = std::ranges::any_of(walls, [&](const Vec3& other) { return Dot(way, other) < -1e-6f; });
    if (corner || wall.SquaredLength() == 0 || Dot(way, pass) <= 0) {
      return;
    }
  }
}

void CapsuleMove::Down(float way) {
  const float wanted = way;
  // After a step the foot may rest on the edge with a steep normal. The low limit lets it stay
  // there instead of sliding back down.
  const float stand = _stepped ? 0.01f : CosineOf(STEEPEST_STAND);
  Vec3 direction = -Vec3::Up();
  std::vector<Vec3> sides;
  for (int i = 0; i < 6 && way > 1e-5f; ++i) {
    const Obstacle ground = Nearest(direction, way);
    if (ground.Collider == nullptr) {
      _axis.Centre += direction * way;
      return;
    }
    _axis.Centre += direction * ground.At.Distance;
    way -= ground.At.Distance;
    const Vec3& normal = ground.At.Normal;
    // Straight down without the part into the surface, which is the line of steepest descent. The
    // normal (0.96, 0.28, 0) gives (0.28, -0.96, 0).
    direction = (normal * normal.y - Vec3::Up()).Normalised();
    // Also what holds it from two sides carries it.
    const bool wedged = std::ranges::any_of(sides, [&](const Vec3& side) { return Dot(direction, side) < -1e-3f; });
    if (normal.y >= stand || wedged) {
      _flags = _flags | CollisionFlags::Below;
      Note(ground, -Vec3::Up(), wanted);
      return;
    }
    sides.push_back(normal);
  }
}

// Returns which sides were met. A zero offset runs no pass but can still move the object out of an
// overlap.
CollisionFlags CharacterController::Move(const Vec3& offset) {
  constexpr float FARTHEST = 1e4f;
  if (!ActiveAndEnabled() || !(offset.SquaredLength() < FARTHEST * FARTHEST)) {  // nor when it is no number
    return CollisionFlags::None;
  }
  CapsuleMove move(*this, offset);
  // Comes before the passes, so that their sweeps start from a free place.
  move.LeaveOverlaps();
  if (offset.y > 0) {
    move.Up(offset.y);
  }
  if (Flat(offset).SquaredLength() > 1e-12f) {
    move.Sideways(Flat(offset), offset.y <= 0);
  }
  if (offset.y < 0) {
    move.Down(-offset.y);
  }
  if (move.Moved().SquaredLength() > 0) {
    Owner().Move(move.Moved());
  }
  const CollisionFlags flags = move.Flags();
  move.Report();
  return flags;
}

// The object's rotation is left out, as CapsuleMove also keeps the axis vertical. Both must derive
// the same radius and half height, or others would meet a different capsule than the one that
// moves.
void CharacterController::Describe(ColliderGeometry& geometry) const {
  const Object& owner = Owner();
  const Vec3 scale = owner.WorldScale();
  const float radius = _radius * std::max(std::abs(scale.x), std::abs(scale.z));
  geometry.SetCapsule(owner.PointToWorld(_centre), {}, std::max(0.0f, _height * std::abs(scale.y) / 2 - radius),
                      radius);
}
void CharacterController::SetCentre(const Vec3& centre) {
  _centre = centre;
  Refresh();
}
void CharacterController::SetHeight(float height) {
  _height = height;
  Refresh();
}
void CharacterController::SetRadius(float radius) {
  _radius = radius;
  Refresh();
}

}  // namespace engine
