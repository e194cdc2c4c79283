#pragma once

#include "engine/ui/Button.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// A popup whose button asks the web server for a reward. A server that hangs is given minutes to answer: the player
// gets his reward whenever it comes, and isn't held for so long.
class RewardRequestPopup : public PopupInfo {
 protected:
  // Disables the button. Whoever hears the answer enables it again, or closes the popup.
  void AwaitAnswer(const engine::Ref<engine::Button>& pressed);
  virtual void GoOnWithoutAnswer() = 0;

  // A routine would end when another popup covers this one.
  void OnFrame() override;

 private:
  engine::Ref<engine::Button> _pressed;
  float _patienceEnd = 0;

  COMPONENT(RewardRequestPopup, PopupInfo)
  FIELDS()
};

}  // namespace GameUI::Popups
