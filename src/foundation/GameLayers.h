#pragma once

// The game's layers, by the numbers that masks and stored scenes know.
namespace GameLayers {

enum Layer : int {
  DEFAULT = 0,         // the map
  IGNORE_RAYCAST = 2,  // what moves players, and fences that only they feel
  SMOKE = 4,           // blocks sight, but neither the shots of players nor grenades
  UI = 5,
  WEAPON_CAMERA = 8,  // first-look models, drawn over the world
  IGNORE_MY_PHYSICS = 9,
  IGNORE_PHYSICS = 10,  // remote bodies, units and the far sky: hit by shots, never in anyone's way
  POPUPS = 12,
  MENU_TUTORIAL = 13,
  DROPPED_WEAPON = 21,
  AI_RESERVE_1 = 23,
  AI_RESERVE_8 = 30,
};

// A mask of all layers but these.
constexpr int AllBut(auto... layers) {
  return ~((1 << layers) | ...);
}

// Names the layers, says which of them collide, and what queries without a mask see. Once, at the start.
void SetUp();

}  // namespace GameLayers
