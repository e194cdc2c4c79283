/*
 * Switches the spawn button between ready and waiting looks, shows the countdown and turns the
 * waiting circle.
 */
#include "battle/hud/popups/UIStartBattleButton.h"

#include "engine/core/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI {

REGISTER(UIStartBattleButton)

void UIStartBattleButton::SetButtonViewState(Mode mode) {
  const bool isActive = mode == Mode::Active;
  if (_battleBtn->IsEnabled() != isActive) {
    _battleBtn->SetIsEnabled(isActive);
  }
  _activeState->SetActive(isActive);
  _waitingState->SetActive(!isActive);
  // Anything but WaitingTimer shows the text panel, Active included, but then its waiting state is
  // off.
  _textModePanel->SetActive(mode != Mode::WaitingTimer);
  _timerModePanel->SetActive(mode == Mode::WaitingTimer);
}

void UIStartBattleButton::Fill(int seconds) {
  const std::string text = std::to_string(std::max(seconds, 0));
  _battleBtnTimerLabel->SetText(text);
  // One number feeds both labels. At -2 they get "0", and the auto-spawn line is hidden.
  _autoSpawnParams->Set("TIME", text);
  _autoSpawnParams->Owner().SetActive(seconds > 0);
}

void UIStartBattleButton::OnFrame() {
  if (_waitingState->ActiveSelf()) {
    _circleToRotateTr->SetLocalAngles(_circleToRotateTr->LocalAngles() +
                                      engine::Vec3(0, 0, _rotationSpeed * engine::Time::Frame()));
  }
}

}  // namespace GameUI
