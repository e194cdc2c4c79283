#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/hud/popups/BattleScoresPopup.h"

namespace GameUI::Popups {

class KillerCard;
class RoundWinnerView;

// Right after the local player's death: who did it and with what, or, after the bomb, who won the round.
class KillerInfoPopup : public BattleScoresPopup {
 public:
  // With his death, where the score's feed may not have it; else it waits for one.
  void Init(BattleManager& battle, const std::shared_ptr<FragKill>& death);

 private:
  std::shared_ptr<FragKill> LatestDeathInFeed() const;
  void Fill(const std::shared_ptr<FragKill>& death);

  engine::Ref<KillerCard> _killedByPlayerState;
  engine::Ref<RoundWinnerView> _killedByBombState;

  engine::Ref<BattleManager> _battle;
  std::shared_ptr<FragKill> _shownDeath;

  COMPONENT(KillerInfoPopup, BattleScoresPopup)
  FIELDS(_killedByPlayerState, _killedByBombState)
};

}  // namespace GameUI::Popups
