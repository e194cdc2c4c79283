#pragma once

#include <map>

#include "engine/render/Renderer.h"

// The light on the rim of a material.
struct RimSettings {
  static constexpr std::string_view RimPowerFloatName = "_RimPower";
  static constexpr std::string_view RimShiftFloatName = "_RimShift";

  float RimPower = 0;
  float RimShift = 0;
  engine::Ref<engine::Renderer> Renderer;  // whose values they are

  // Strong in a battle, faint in the menu.
  static RimSettings ForCharacters();
  // Nothing happens without a material.
  static void SetupMaterial(const engine::Ref<engine::Material>& material, float rimPower, float rimShift);
};

// Lets the rim of a player pulse after his spawn.
class RespawnShaderAnimator : public engine::Component {
 public:
  // Seconds.
  void Init(float respawnTime);

 protected:
  void OnFrame() override;
  void OnDisabled() override;

 private:
  engine::Routine Begin(float respawnTime);

  float _blinkTime = 5;
  float _blinkFrequency = 10;
  float _rimPower = 2;
  float _rimShift = 1;

  float _glowed = 0;  // seconds
  // The own values of each material, by its instance id.
  std::map<int, RimSettings> _rimSettings;

  COMPONENT(RespawnShaderAnimator, engine::Component)
  FIELDS(FIELD_AS(_blinkFrequency, "BlinkFrequency"), FIELD_AS(_rimPower, "RimPower"), FIELD_AS(_rimShift, "RimShift"))
};
