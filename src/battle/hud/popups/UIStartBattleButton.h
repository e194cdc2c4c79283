#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"

namespace GameUI {

// The button that spawns the player, and what stands in its place while he must wait.
class UIStartBattleButton : public engine::Component {
 public:
  enum class Mode { Active, WaitingText, WaitingTimer };

  void SetButtonViewState(Mode mode);
  // Until he may spawn, or once he may, until he must.
  void Fill(int seconds);

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Button> _battleBtn;
  engine::Ref<engine::Object> _activeState;
  engine::Ref<engine::LocalisedParams> _autoSpawnParams;
  engine::Ref<engine::Object> _waitingState;
  engine::Ref<engine::Object> _textModePanel;
  engine::Ref<engine::Object> _timerModePanel;
  engine::Ref<engine::Label> _battleBtnTimerLabel;
  engine::Ref<engine::Object> _circleToRotateTr;
  float _rotationSpeed = 2;  // degrees in a second

  COMPONENT(UIStartBattleButton, engine::Component)
  FIELDS(_battleBtn, _activeState, _autoSpawnParams, _waitingState, _textModePanel, _timerModePanel,
         _battleBtnTimerLabel, _circleToRotateTr, _rotationSpeed)
};

}  // namespace GameUI
