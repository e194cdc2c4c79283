/*
 * Three separate components for trying things out in a scene. One walks its object along a path,
 * one times the cloning of each weapon in its list, and one copies out what its object's shared
 * material holds.
 */
#include "ui/menu/tools/TestComponents.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "engine/text/Format.h"

REGISTER(TestTarget)
REGISTER(TestWeaponPrefabs)
REGISTER(CheckShader)

using engine::Time;
using engine::Vec3;

void TestTarget::InitTargetMove(std::vector<Vec3> path) {
  // A new path replaces the old one; otherwise two walks would both set the position.
  StopAllRoutines();
  StartRoutine(Walk(std::move(path)));
}

engine::Routine TestTarget::Walk(std::vector<Vec3> path) {
  constexpr float NEAR_ENOUGH = 0.5f;
  while (!path.empty()) {
    for (const Vec3& point : path) {
      const Vec3 start = Owner().Position();
      float factor = 0;
      do {
        co_await engine::NextFrame();
        // The factor starts from 0 for each point and grows by time alone, so a long leg is walked
        // faster than a short one.
        factor += Time::Frame();
        Owner().SetPosition(Lerp(start, point, factor));
      } while ((Owner().Position() - point).Length() > NEAR_ENOUGH);
    }
  }
}

void TestWeaponPrefabs::OnStarted() {
  for (const engine::Ref<engine::Object>& weapon : _weapons) {
    const float start = Time::RealNow();
    engine::Clone(weapon, Vec3(34, 4, 287), engine::Quat())->SetActive(true);
    engine::Log::Info(Format("Instantiating weapon: {0} time: {1}.", weapon->Name(), (Time::RealNow() - start) * 1000));
  }
}

void CheckShader::OnPhysicsStep() {
  if (const engine::Ref<engine::Material> material = Get<engine::Renderer>()->SharedMaterial()) {
    _material = material;
    _texture = material->MainTexture();
    _colour = material->MainColour();
    _shader = material->Shader();
  }
}
