/*
 * Supplies the pool group and the tablet models for killstreaks of players seen from outside. The
 * model is loaded without a parent, because only its view tells which hand it belongs in. It is
 * then attached to that hand, adjusted and hidden.
 */
#include "battle/units/killstreaks/ThirdLookBattleKillstreaksController.h"

#include "battle/avatar/players/HandsContainers.h"
#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/presentation/item_views/TabletViewControllers.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/GameLayers.h"
#include "foundation/PoolWrapper.h"

namespace Battle::Killstreaks {

GroupKey ThirdLookBattleKillstreaksController::PoolGroup() const {
  return GroupKey::ThirdLookKillstreak;
}

engine::Ref<BaseItemViewController> ThirdLookBattleKillstreaksController::LoadView(KillStreakType type) {
  const engine::Ref<engine::Object> model =
      PersonModelLoader::LoadKillstreak(GetModelName(type), nullptr, GameLayers::IGNORE_PHYSICS);
  if (!model) {
    return nullptr;
  }
  const auto view = model->GetInDescendants<ThirdLookTabletViewController>(true);
  // The model has no parent yet and the caller gets null, so nothing else would clear it away.
  if (!view) {
    engine::Log::Error(Format("KILLSTREAK {0} VIEW IS NULL", type));
    engine::Destroy(model);
    return nullptr;
  }
  const auto hands = _owner->Owner().Get<ThirdLookBattlePlayerHandsContainer>();
  model->SetParent(view->IsUseRightHand() ? hands->RightHandContainer() : hands->LeftHandContainer(), false);
  view->Adjust();
  view->Hide();
  return view;
}

}  // namespace Battle::Killstreaks
