#pragma once

#include "battle/units/boosters/BoosterController.h"

// That of a remote player or a bot: the model hangs on one of his hands.
class ThirdLookBoosterController : public BoosterController {
 protected:
  GroupKey PoolGroup() const override { return GroupKey::ThirdLookBooster; }
  engine::Ref<BaseItemViewController> LoadView(const BattleBooster& booster) override;

 private:
  engine::Ref<engine::Object> _rightHandContainer;
  engine::Ref<engine::Object> _leftHandContainer;

  COMPONENT(ThirdLookBoosterController, BoosterController)
  FIELDS(_rightHandContainer, _leftHandContainer)
};
