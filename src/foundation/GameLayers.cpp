/*
 * Names the layers and decides which of them collide. Masks hold one bit for each layer, so a set
 * of layers is built by joining shifted ones.
 */
#include "foundation/GameLayers.h"

#include <string>

#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"

namespace GameLayers {

void SetUp() {
  using engine::Layers;
  using engine::Physics;
  Layers::SetName(DEFAULT, "Default");
  Layers::SetName(IGNORE_RAYCAST, "Ignore Raycast");
  Layers::SetName(SMOKE, "Smoke");
  Layers::SetName(UI, "UI");
  Layers::SetName(WEAPON_CAMERA, "WeaponCamera");
  Layers::SetName(IGNORE_MY_PHYSICS, "Ignore My Physics");
  Layers::SetName(IGNORE_PHYSICS, "Ignore Physics");
  Layers::SetName(POPUPS, "Popups");
  Layers::SetName(MENU_TUTORIAL, "MenuTutorial");
  Layers::SetName(14, "TopHover");  // the notices above the menu; only the content speaks of it
  Layers::SetName(DROPPED_WEAPON, "DroppedWeapon");

  // Collects what DEFAULT collides with, itself included; the loop below adds the reserved AI
  // layers.
  int withMap = 1 << DEFAULT | 1 << IGNORE_RAYCAST | 1 << IGNORE_PHYSICS | 1 << DROPPED_WEAPON;
  for (int layer = AI_RESERVE_1; layer <= AI_RESERVE_8; ++layer) {
    // Numbered from one: AI_RESERVE_1 becomes "AIReserve1".
    Layers::SetName(layer, "AIReserve" + std::to_string(layer - AI_RESERVE_1 + 1));
    withMap |= 1 << layer;
  }
  // Clears the collisions of all 32 layers first; run later, this would wipe the masks set below.
  for (int layer = 0; layer < 32; ++layer) {
    Physics::SetCollides(layer, 0);
  }
  Physics::SetCollides(DEFAULT, withMap);
  Physics::SetCollides(IGNORE_RAYCAST, 1 << DEFAULT | 1 << IGNORE_RAYCAST);
  // All bits but one are set, so queries that use the default mask pass over IGNORE_RAYCAST.
  Physics::SetDefaultMask(~(1 << IGNORE_RAYCAST));
}

}  // namespace GameLayers
