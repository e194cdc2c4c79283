#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"

namespace GameUI::Battle::HUD {
class HUDWinnerTeamMsgPanel;
}

namespace GameUI::Popups {

// Names the winner of a bomb round as soon as there is one. In other modes it shows nothing.
class RoundWinnerView : public engine::Component {
 public:
  void Follow(BaseGameMode& gameMode, BattleTeam localPlayerTeam, bool hard);

 private:
  engine::Ref<Battle::HUD::HUDWinnerTeamMsgPanel> _winnerTeamMsgPanel;

  COMPONENT(RoundWinnerView, engine::Component)
  FIELDS(_winnerTeamMsgPanel)
};

}  // namespace GameUI::Popups
