/*
 * Loads the booster's model for a player seen from outside and hangs it on the hand that its view
 * asks for.
 */
#include "battle/units/boosters/ThirdLookBoosterController.h"

#include "battle/presentation/item_views/BoosterViewControllers.h"
#include "battle/presentation/loaders/PersonModelLoader.h"
#include "foundation/GameLayers.h"

REGISTER(ThirdLookBoosterController)

engine::Ref<BaseItemViewController> ThirdLookBoosterController::LoadView(const BattleBooster& booster) {
  const engine::Ref<engine::Object> model =
      PersonModelLoader::LoadBooster(booster.ModelName(), nullptr, GameLayers::IGNORE_PHYSICS);
  const auto view = model ? model->GetInDescendants<ThirdLookViewBoosterController>(true) : nullptr;
  if (!view) {
    DiscardModel(model, booster);
    return nullptr;
  }
  // Loaded without a parent, because the hand is known only once the view component has been
  // found.
  model->SetParent(view->IsUseRightHand() ? _rightHandContainer : _leftHandContainer, false);
  view->Adjust();
  return view;
}
