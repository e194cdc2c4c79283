/*
 * Times the wait for a reward: AwaitAnswer disables the button and sets a deadline, and OnFrame
 * goes on without the answer if the button is still disabled by then.
 */
#include "ui/progression/popups/RewardRequestPopup.h"

#include "engine/core/Time.h"
#include "ui/menu/MenuSceneManager.h"

namespace GameUI::Popups {

REGISTER(RewardRequestPopup)

void RewardRequestPopup::AwaitAnswer(const engine::Ref<engine::Button>& pressed) {
  pressed->SetIsEnabled(false);
  _pressed = pressed;
  _patienceEnd = engine::Time::Now() + MenuSceneManager::PATIENCE_SEC;
}

void RewardRequestPopup::OfferNext(const engine::Ref<engine::Button>& button) {
  button->SetIsEnabled(true);
  _pause->ResetToStart();
  _pause->PlayForward();
}

void RewardRequestPopup::OnFrame() {
  if (_pressed && !_pressed->IsEnabled() && engine::Time::Now() >= _patienceEnd) {
    // Cleared first, so that one press gives up just once.
    _pressed = nullptr;
    GoOnWithoutAnswer();
  }
}

}  // namespace GameUI::Popups
