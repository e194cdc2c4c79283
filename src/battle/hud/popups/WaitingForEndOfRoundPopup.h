#pragma once

#include "battle/hud/popups/RoundWinnerView.h"
#include "battle/hud/popups/SpectatorPopup.h"

namespace GameUI::Popups {

// Who died in a round watches until its end.
class WaitingForEndOfRoundPopup : public SpectatorPopup {
 public:
  void Fill() { Refill(); }

 protected:
  void Refill() override;

 private:
  engine::Ref<RoundWinnerView> _winnerView;

  COMPONENT(WaitingForEndOfRoundPopup, SpectatorPopup)
  FIELDS(_winnerView)
};

}  // namespace GameUI::Popups
