#pragma once

#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// Closes itself after it was shown for its life time.
class TimedPopup : public PopupInfo {
 protected:
  void SetLifeTime(float seconds) { _lifeTime = _currentLifeTime = seconds; }
  float SecondsLeft() const { return _currentLifeTime; }

  void OnEnabled() override { _currentLifeTime = _lifeTime; }
  void OnFrame() override;

 private:
  float _lifeTime = 5;
  float _currentLifeTime = 5;

  COMPONENT(TimedPopup, PopupInfo)
  FIELDS()
};

}  // namespace GameUI::Popups
