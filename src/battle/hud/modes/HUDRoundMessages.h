#pragma once

#include <memory>

#include "battle/hud/BaseHUDObject.h"
#include "engine/math/Colour.h"

namespace GameLogic::GameMods::Bomb {
class BombGameMode;
}

namespace GameUI::Battle::HUD {

// Counts down the warm-up of the bomb mode, and announces each round.
class HUDWarmupMessage : public BaseHUDObject {
 public:
  void Init(const std::shared_ptr<BaseGameMode>& gm);
  void ShowAsWarmup();
  // While the HUD is hidden it waits.
  void ShowAsRoundBeginning(int currentRound, int totalRounds);
  void Hide();
  void OnTweenAlphaDoneHandler() { Hide(); }

 protected:
  void OnEnabled() override;

 private:
  struct WarmingUpPanel {
    engine::Ref<engine::Object> _mainGO;
    engine::Ref<engine::Object> _warmupPanel;
    engine::Ref<engine::LocalisedParams> _warmingUpTimerLabelParams;
    engine::Ref<engine::Object> _beReadyPanel;
    engine::Ref<engine::Label> _countingDownLabel;
    FIELDS(_mainGO, _warmupPanel, _warmingUpTimerLabelParams, _beReadyPanel, _countingDownLabel)
  };
  struct RoundBeginningPanel {
    engine::Ref<engine::Object> _panelGO;
    engine::Ref<engine::LocalisedParams> _params;
    FIELDS(_panelGO, _params)
  };

  void StartTimer();
  engine::Routine RunTimer();

  engine::Ref<engine::AlphaTween> _tweenAlpha;
  WarmingUpPanel _warmingUpPanel;
  RoundBeginningPanel _roundBeginningPanel;

  std::shared_ptr<GameLogic::GameMods::Bomb::BombGameMode> _gm;
  engine::RoutineHandle _timer;

  COMPONENT(HUDWarmupMessage, BaseHUDObject)
  FIELDS(_tweenAlpha, _warmingUpPanel, _roundBeginningPanel)
  METHODS(OnTweenAlphaDoneHandler)
};

// Tells who has won a round, in blue for the player's team and in red for the other.
class HUDWinnerTeamMsgPanel : public engine::Component {
 public:
  // Hard plays the tween; else it is there at once, or fades in when it is next shown.
  void Show(BattleTeam winnerTeam, BattleTeam localPlayerTeam, bool hard);
  void Hide() { Owner().SetActive(false); }
  void OnTweenAlphaDoneHandler() {}

 protected:
  void OnEnabled() override;

 private:
  engine::Ref<engine::LocalisedLabel> _locLabel;
  engine::Ref<engine::Widget> _background;
  engine::Ref<engine::AlphaTween> _tweenAlpha;
  engine::Colour _blueTeamWinBackColor{0, 0, 1};
  engine::Colour _redTeamWinBackColor{1, 0, 0};

  bool _playTweenAlphaOnEnable = false;

  COMPONENT(HUDWinnerTeamMsgPanel, engine::Component)
  FIELDS(_locLabel, _background, _tweenAlpha, _blueTeamWinBackColor, _redTeamWinBackColor)
  METHODS(OnTweenAlphaDoneHandler)
};

}  // namespace GameUI::Battle::HUD
