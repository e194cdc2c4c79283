#pragma once

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {

NAMED_ENUM(LightKind, Directional, Point)

// The first directional one is the sun and casts shadows. Of the others, the nearest few shine.
class Light : public Component {
 public:
  LightKind Kind() const { return _kind; }
  void SetKind(LightKind kind) { _kind = kind; }
  float Intensity() const { return _intensity; }
  void SetIntensity(float intensity) { _intensity = intensity; }
  engine::Colour Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour) { _colour = colour; }
  // Metres, of a point light.
  float Range() const { return _range; }
  void SetRange(float range) { _range = range; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  LightKind _kind = LightKind::Directional;
  float _intensity = 1;
  engine::Colour _colour = engine::Colour::White();
  float _range = 8;

  COMPONENT(Light, Component)
  FIELDS(FIELD_AS(_kind, "Kind"), FIELD_AS(_intensity, "Intensity"), FIELD_AS(_colour, "Colour"),
         FIELD_AS(_range, "Range"))
};

// The air of a scene: sky, light from all sides, fog. Without one, a clear day.
class Environment : public Component {
 public:
  Colour SkyTop{0.30f, 0.56f, 0.86f};
  Colour SkyHorizon{0.82f, 0.90f, 0.96f};
  Colour Ground{0.52f, 0.50f, 0.47f};
  // Light from above and from below.
  Colour AmbientTop{0.54f, 0.59f, 0.68f};
  Colour AmbientBottom{0.38f, 0.35f, 0.35f};
  // Metres; fog has the colour of the horizon.
  float FogStart = 60;
  float FogEnd = 350;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  COMPONENT(Environment, Component)
  FIELDS(SkyTop, SkyHorizon, Ground, AmbientTop, AmbientBottom, FogStart, FogEnd)
};

}  // namespace engine
