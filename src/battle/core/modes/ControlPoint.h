#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace engine {
class Material;
class TrailRenderer;
}  // namespace engine

NAMED_ENUM(ControlPointState, None = 0, Capture = 1, Captured = 2)

// The badge with the letter of a zone.
class ControlPointPill : public engine::Component {
 public:
  // "A" for 1, up to "C"; else "UNKNOWN".
  static std::string GetLetter(int index);

  const std::string& Letter() const { return _letter; }
  void SetLetter(int index);

 private:
  std::string _letter;
  engine::Ref<engine::Material> Aletter;
  engine::Ref<engine::Material> Bletter;
  engine::Ref<engine::Material> Cletter;

  COMPONENT(ControlPointPill, engine::Component)
  FIELDS(Aletter, Bletter, Cletter)
};

// A zone on the map: one that teams capture, or a site for the bomb.
class ControlPoint : public engine::Component {
 public:
  // A new one from the pool, lettered by its number from 1. None, and logged, when the pool has none.
  static engine::Ref<ControlPoint> Place(const engine::Ref<engine::Object>& parent, const engine::Vec3& position,
                                         float radius, int number);

  ControlPointState State() const { return _state; }
  void SetState(ControlPointState state) { _state = state; }
  // Percent.
  std::int16_t Progress() const { return _progress; }
  void SetProgress(std::int16_t progress) { _progress = progress; }
  // 0 while nobody owns it.
  int GetTeam() const { return _team; }
  void SetTeam(int team, int localPlayerTeam);
  void UpdateTeamColor(int team, int localPlayerTeam);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  void SetLeterOnPill(int index);
  // May be none.
  const engine::Ref<ControlPointPill>& Pill() const { return pill; }

 private:
  // Nobody's, the enemy's, the local player's team's.
  std::vector<engine::Colour> teamColors{{160 / 255.0f, 160 / 255.0f, 160 / 255.0f, 1}, {1, 0, 0, 1}, {0, 0, 1, 1}};
  engine::Ref<engine::TrailRenderer> trail;  // circles the zone
  engine::Ref<ControlPointPill> pill;
  ControlPointState _state = ControlPointState::None;
  std::int16_t _progress = 0;
  int _team = 0;
  float _radius = 1;

  COMPONENT(ControlPoint, engine::Component)
  FIELDS(teamColors, trail, pill)
};
