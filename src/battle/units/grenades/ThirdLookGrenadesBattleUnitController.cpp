/*
 * Serves a remote player's grenades without loading models: it connects the weapon effects to the
 * given audio source, and on cleaning gives back the views that grenades hold.
 */
#include "battle/units/grenades/ThirdLookGrenadesBattleUnitController.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/third_look/WeaponEffectController.h"
#include "battle/weapons/BattleGrenade.h"

void ThirdLookGrenadesBattleUnitController::InitGrenadesViews(const engine::Ref<engine::Object>& /*grenadeTarget*/,
                                                              const engine::Ref<engine::Object>& /*grenadeContainer*/,
                                                              int /*weaponLayer*/,
                                                              const engine::Ref<engine::AudioSource>& audio) {
  // It hears the events of the body's animator, wherever that sits.
  if (const auto effects = _owner->Owner().GetInDescendants<WeaponEffectController>(true)) {
    effects->Init(_owner->WeaponController(), audio, _owner);
  }
}

void ThirdLookGrenadesBattleUnitController::CleanGrenades() {
  for (const auto& [slot, grenade] : _grenadesSlots) {
    // A grenade without a view is skipped. The view is cleared only after pooling, and the grenade
    // itself stays in its slot.
    if (grenade->GrenadeView()) {
      grenade->AddToPool();
      grenade->SetWeaponView(nullptr);
    }
  }
}
