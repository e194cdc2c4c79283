#pragma once

#include <functional>
#include <memory>

#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

// The clock and the score at the top of the HUD, in the form that suits the mode.
class BaseHUDScores : public BaseHUDObject {
 public:
  virtual void Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
                    std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
                    const engine::Ref<FirstLookBattlePlayer>& localPlayer) = 0;
  virtual void SetOnClickHandler(std::function<void()> onClickHandler) = 0;
  virtual void OnPanelClick() = 0;
  virtual void UpdateFully() = 0;
  virtual void UpdateTeamScore(BattleTeam team, int score) = 0;
  virtual void UpdateScores() = 0;
  virtual void UpdateTimer() = 0;

  COMPONENT(BaseHUDScores, BaseHUDObject)
  FIELDS()
  METHODS(OnPanelClick)
};

}  // namespace GameUI::Battle::HUD
