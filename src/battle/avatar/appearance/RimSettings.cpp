/*
 * Remembers the rim values of materials, lets them pulse for a while and puts them back. Begin
 * waits a frame, stores the values of each rim material together with its renderer and enables the
 * component. OnFrame then writes a changing power until the time is over and disables the
 * component, and OnDisabled restores what was stored.
 */
#include "battle/avatar/appearance/RimSettings.h"

#include <cmath>

#include "battle/presentation/loaders/TextureLoadManager.h"
#include "engine/core/Time.h"

REGISTER(RespawnShaderAnimator)

RimSettings RimSettings::ForCharacters() {
  const bool isInBattle = TextureLoadManager::GetTextureLoadMode(true);
  return isInBattle ? RimSettings{0.8f, 1, nullptr} : RimSettings{0.25f, 0.6f, nullptr};
}

void RimSettings::SetupMaterial(const engine::Ref<engine::Material>& material, float rimPower, float rimShift) {
  if (material) {
    material->SetFloat(RimPowerFloatName, rimPower);
    material->SetFloat(RimShiftFloatName, rimShift);
  }
}

void RespawnShaderAnimator::Init(float respawnTime) {
  StartRoutine(Begin(respawnTime));
}

engine::Routine RespawnShaderAnimator::Begin(float respawnTime) {
  // By then he wears the skin of his side.
  co_await engine::NextFrame();
  _blinkTime = respawnTime;
  for (const engine::Ref<engine::Renderer>& renderer : GetAllInDescendants<engine::Renderer>(true)) {
    const engine::Ref<engine::Material> shared = renderer->SharedMaterial();
    if (shared && shared->Shader().find("Rim") != std::string::npos) {
      const engine::Ref<engine::Material> own = renderer->Material();
      // An id that is already there keeps its entry, so a second start in the middle of a pulse
      // doesn't take the pulsing values for the material's own.
      _rimSettings.try_emplace(own->InstanceId(), RimSettings{own->GetFloat(RimSettings::RimPowerFloatName),
                                                              own->GetFloat(RimSettings::RimShiftFloatName), renderer});
    }
  }
  _glowed = 0;
  SetEnabled(true);
}

void RespawnShaderAnimator::OnFrame() {
  _glowed += engine::Time::Frame();
  if (_glowed > _blinkTime) {
    SetEnabled(false);
    return;
  }
  // The sine plus 1 runs from 0 to 2, so the power swings between 0 and _rimPower. With a
  // frequency of 10, one pulse takes about 0.63 seconds.
  const float power = (std::sin(_glowed * _blinkFrequency) + 1) * _rimPower * 0.5f;
  for (const auto& [id, own] : _rimSettings) {
    if (own.Renderer) {
      RimSettings::SetupMaterial(own.Renderer->Material(), power, _rimShift);
    }
  }
}

// Also when the body goes to the pool in the middle of it.
void RespawnShaderAnimator::OnDisabled() {
  // The map is emptied as it is read, so the next start stores fresh values.
  for (const auto& [id, own] : std::exchange(_rimSettings, {})) {
    if (own.Renderer) {
      RimSettings::SetupMaterial(own.Renderer->Material(), own.RimPower, own.RimShift);
    }
  }
}
