/*
 * Gives the local player's killstreaks their pool group, their first-person models and the rule
 * for which of them outlast his death, and passes skins on to the views of the kit's killstreaks.
 * A loaded model hangs under the owner's hands container and is returned with its skin set up and
 * hidden. The skin calls reach only killstreaks that have a view at the time of the call.
 */
#include "battle/units/killstreaks/FirstLookBattleKillstreaksController.h"

#include "battle/avatar/players/HandsContainers.h"
#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/item_views/BaseItemViewController.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

namespace Battle::Killstreaks {

GroupKey FirstLookBattleKillstreaksController::PoolGroup() const {
  return GroupKey::FirstLookKillstreak;
}

engine::Ref<BaseItemViewController> FirstLookBattleKillstreaksController::LoadView(KillStreakType type) {
  const auto hands = _owner->Owner().Get<FirstLookBattlePlayerHandsContainer>();
  const engine::Ref<engine::Object> model = PersonModelLoader::LoadKillstreakFirstLook(
      GetModelName(type), hands->HandsContainer(), GameLayers::WEAPON_CAMERA);
  if (!model) {
    engine::Log::Error(Format("killstreak model for type:{0} not found in resource folder", type));
    return nullptr;
  }
  const auto view = model->Get<BaseItemViewController>();
  // Without its view component the model is of no use to the caller, who gets null, so it is
  // destroyed here rather than left hanging under the hands.
  if (!view) {
    engine::Log::Error(
        Format("killstreak model is finded for type:{0}, butt view component is missing, please check prefab", type));
    engine::Destroy(model);
    return nullptr;
  }
  view->InitSkin();
  view->Hide();
  return view;
}

bool FirstLookBattleKillstreaksController::SurvivesOwnerDeath(const BattleKillstreakBase& killstreak) const {
  // Both conditions must hold: a killstreak still being launched does not survive, even when its
  // data lets it run on.
  return killstreak.CurrentState() == KillstreakState::Activated && !killstreak.InterruptOnOwnerDeath();
}

void FirstLookBattleKillstreaksController::SetActiveSkin(SkinType skinType) {
  for (const auto& [slot, killstreak] : KitKillstreaks()) {
    if (killstreak->KillstreakView()) {
      killstreak->KillstreakView()->EnableSkin(skinType);
    }
  }
}

void FirstLookBattleKillstreaksController::SetSkinAsset(SkinType skinType,
                                                        const engine::Ref<FirstLookSkinAsset>& skinAsset) {
  for (const auto& [slot, killstreak] : KitKillstreaks()) {
    // A null asset leaves the present textures in place.
    if (killstreak->KillstreakView() && skinAsset) {
      killstreak->KillstreakView()->SetSkinDiffuseTexture(skinType, skinAsset->DiffuseTexture());
    }
  }
}

}  // namespace Battle::Killstreaks
