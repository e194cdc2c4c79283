/*
 * Counts the remaining time down by each frame's length and destroys the popup below zero.
 */
#include "battle/hud/popups/TimedPopup.h"

#include "engine/core/Time.h"

namespace GameUI::Popups {

REGISTER(TimedPopup)

void TimedPopup::OnFrame() {
  _currentLifeTime -= engine::Time::Frame();
  if (_currentLifeTime < 0) {
    Destroy();
  }
}

}  // namespace GameUI::Popups
