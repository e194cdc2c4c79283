/*
 * Shared steps for HUD parts: restarting or pinning tweens, playing UI sounds, and finding a
 * weapon by ID in the shop's list.
 */
#include "battle/hud/HUDHelpers.h"

#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"

namespace GameUI::Battle::HUD {

void Replay(const engine::Ref<engine::Tween>& tween) {
  if (tween) {
    tween->ResetToStart();
    tween->PlayForward();
  }
}

void Freeze(const engine::Ref<engine::Tween>& tween, float factor) {
  // Stop first, or the running tween would move on from the sampled value.
  tween->Stop();
  tween->Sample(factor);
}

void PlayUISound(BattleSoundEventType sound) {
  SoundManager& sounds = SoundManager::Instance();
  sounds.PlayEventFromConfig(sounds.UIEffectsSource(), sound);
}

std::shared_ptr<Weapon> FindCatalogueWeapon(int weaponID) {
  return ShopManager::Find(ShopManager::Instance().Weapons(), weaponID);
}

}  // namespace GameUI::Battle::HUD
