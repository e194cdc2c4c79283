#pragma once

#include <memory>

#include "engine/ui/Tween.h"
#include "foundation/SoundManager.h"

class Weapon;

// What many parts of the HUD do alike.
namespace GameUI::Battle::HUD {

// From its beginning; none is skipped.
void Replay(const engine::Ref<engine::Tween>& tween);
// Stops it, at its beginning or its end.
void Freeze(const engine::Ref<engine::Tween>& tween, float factor);
void PlayUISound(BattleSoundEventType sound);
// None when the catalogue doesn't have it.
std::shared_ptr<Weapon> FindCatalogueWeapon(int weaponID);

}  // namespace GameUI::Battle::HUD
