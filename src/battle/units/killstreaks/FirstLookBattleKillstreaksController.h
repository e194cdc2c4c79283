#pragma once

#include "battle/avatar/appearance/IFirstLookSkinManager.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"

namespace Battle::Killstreaks {

// That of the local player. What he has activated outlives him, unless its data says otherwise.
class FirstLookBattleKillstreaksController : public BattleKillstreaksController, public IFirstLookSkinManager {
 public:
  using BattleKillstreaksController::BattleKillstreaksController;

  void SetActiveSkin(SkinType skinType) override;
  void SetSkinAsset(SkinType skinType, const engine::Ref<FirstLookSkinAsset>& skinAsset) override;

 protected:
  GroupKey PoolGroup() const override;
  engine::Ref<BaseItemViewController> LoadView(KillStreakType type) override;
  bool SurvivesOwnerDeath(const BattleKillstreakBase& killstreak) const override;
};

}  // namespace Battle::Killstreaks
