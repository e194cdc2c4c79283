#pragma once

#include "engine/render/Texture.h"

class Weapon;
class WeaponPart;

namespace GameUI {

// In the skin that it has on, or comes with.
engine::Ref<engine::Texture> PictureOf(const Weapon& weapon);
// A skin fits many weapons, and its own picture shows only the first of them.
engine::Ref<engine::Texture> PictureOf(const Weapon& weapon, const WeaponPart& skin);

}  // namespace GameUI
