#pragma once

#include "engine/physics/Collider.h"

namespace engine {

// Which parts of a character touched something during a move.
enum class CollisionFlags { None = 0, Sides = 1, Above = 2, Below = 4 };
constexpr CollisionFlags operator|(CollisionFlags a, CollisionFlags b) {
  return static_cast<CollisionFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool Has(CollisionFlags flags, CollisionFlags flag) {
  return (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
}

// An upright capsule that the game moves by offsets: it slides along walls, climbs steps and gentle slopes, and is
// stopped by the rest. Between moves its object may be put anywhere.
class CharacterController : public Collider {
 public:
  Vec3 Centre() const { return _centre; }
  void SetCentre(const Vec3& centre);
  // From the feet to the top.
  float Height() const { return _height; }
  void SetHeight(float height);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  // The highest step that it climbs.
  float StepOffset() const { return _stepOffset; }
  void SetStepOffset(float offset) { _stepOffset = offset; }
  // The steepest slope that it climbs, in degrees.
  float SlopeLimit() const { return _slopeLimit; }
  void SetSlopeLimit(float degrees) { _slopeLimit = degrees; }

  // In passes: up if the offset rises, then sideways, and last down if it falls. All components of the object hear
  // OnControllerContact during the call, with the direction of the pass that met something.
  CollisionFlags Move(const Vec3& offset);

 private:
  friend class CapsuleMove;
  void Describe(ColliderGeometry& geometry) const override;

  Vec3 _centre;
  float _height = 2;
  float _radius = 0.5f;
  float _stepOffset = 0.3f;
  float _slopeLimit = 45;

  COMPONENT(CharacterController, Collider)
  FIELDS(FIELD_AS(_centre, "Centre"), FIELD_AS(_height, "Height"), FIELD_AS(_radius, "Radius"),
         FIELD_AS(_stepOffset, "StepOffset"), FIELD_AS(_slopeLimit, "SlopeLimit"))
};

}  // namespace engine
