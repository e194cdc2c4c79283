/*
 * Turns one effect request from an animation clip into something seen or heard. A muzzle effect
 * becomes a pooled object attached to the muzzle, a sound goes to the audio source, and other
 * effect types are passed over.
 */
#include "battle/presentation/first_look/FirstLookEffects.h"

#include "battle/presentation/animator_events/WeaponDescription.h"
#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/weapons/ShotController.h"
#include "engine/core/Log.h"
#include "foundation/GameLayers.h"
#include "foundation/SoundManager.h"
#include "foundation/Utils.h"

void FirstLookEffects::Play(const AnimationEffectData& effect) const {
  if (effect.EffectType == WeaponEffectType::MuzzleEffect) {
    const auto flash = BattleEffectManager::Instance().WeaponEffectsPool().GetAttached(effect.EffectName, Muzzle);
    // Set at each use and for the children too, as the flash comes from a pool shared by the whole
    // battle.
    Vexil::Utils::SetLayerRecursively(flash->Owner(), GameLayers::WEAPON_CAMERA);
  } else if (effect.EffectType == WeaponEffectType::SoundEffect) {
    PlaySound(effect.EffectName);
  }
}

void FirstLookEffects::PlaySound(const std::string& name) const {
  if (!Source) {
    engine::Log::Error(Format("{0} audio source is missing or not initialized!", ItemKind));
    return;
  }
  // The pitch rises from 1 by a random share of SoundPitch: with 0.2 and a draw of 0.5 it becomes
  // 0.2 * 0.5 + 1 = 1.1. At 0 the source keeps the pitch it has.
  if (ShotController::SoundPitch != 0) {
    Source->SetPitch(ShotController::SoundPitch *
                         static_cast<float>(BattleEffectManager::Instance().RandomGenerator().Double()) +
                     1);
  }
  const EffectPath folder = WeaponEditorDescription::WeaponDescription::GetPathToEffect(
      "", WeaponEffectType::SoundEffect, AnimationBindType::FirtsLook, "");
  SoundManager::Instance().PlayEffect(Source, name, folder.path,
                                      ShotController::SoundPlayStop ? AudioPlayMode::PlayStop : AudioPlayMode::Play);
}
