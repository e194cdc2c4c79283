#pragma once

#include "battle/units/killstreaks/BattleKillstreaksController.h"

namespace Battle::Killstreaks {

// That of a remote player or a bot.
class ThirdLookBattleKillstreaksController : public BattleKillstreaksController {
 public:
  using BattleKillstreaksController::BattleKillstreaksController;

 protected:
  GroupKey PoolGroup() const override;
  engine::Ref<BaseItemViewController> LoadView(KillStreakType type) override;
};

}  // namespace Battle::Killstreaks
