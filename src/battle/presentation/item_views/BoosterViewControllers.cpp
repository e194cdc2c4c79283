/*
 * Gives the local player's heal animation its speed at each launch, and puts a character's booster
 * into its pose; showing, reporting and hiding are left to the base.
 */
#include "battle/presentation/item_views/BoosterViewControllers.h"

#include "engine/animation/Animator.h"

REGISTER(BoosterViewController)
REGISTER(ThirdLookViewBoosterController)

void BoosterViewController::Launch(Callback onComplete) {
  BaseItemViewController::Launch(std::move(onComplete));
  if (Animator()) {
    Animator()->SetFloat("HealSpeed", 1.2f);
  }
}

void ThirdLookViewBoosterController::Adjust() {
  Owner().SetLocalPosition(_additionalBoosterTransform.position);
  Owner().SetLocalRotation(_additionalBoosterTransform.rotation);
}
