#pragma once

#include <memory>
#include <optional>

#include "engine/render/Lines.h"
#include "engine/render/Sprite.h"

struct WeaponViewStateContext;

// A laser sight: its owner sees the dot where it hits, the others see the beam.
class LaserSightEffectController : public engine::Component {
 public:
  void Init(const std::shared_ptr<WeaponViewStateContext>& context);
  // After each frame.
  void UpdateEffect();

 private:
  engine::Vec3 BeamEnd() const { return engine::Vec3::Forward() * _rayLength; }
  engine::Vec3 DotDirection() const;
  void UpdateDot();
  void UpdateBeam();

  engine::Ref<engine::LineRenderer> _beam;
  engine::Ref<engine::SpriteRenderer> _dot;
  float _rayLength = 1.7f;
  float _dotEffectSizeMultiplier = 0.06f;
  std::shared_ptr<WeaponViewStateContext> _context;
  std::optional<engine::Vec3> _originalScale;  // of the dot

  COMPONENT(LaserSightEffectController, engine::Component)
  FIELDS(FIELD_AS(_beam, "effect"), FIELD_AS(_dot, "dot_effect"), FIELD_AS(_rayLength, "RayLength"),
         FIELD_AS(_dotEffectSizeMultiplier, "DotEffectSizeMultiplier"))
};
