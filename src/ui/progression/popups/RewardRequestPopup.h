#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Tween.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// A popup whose button asks the web server for a reward. A server that hangs is given minutes to answer: the player
// gets his reward whenever it comes, and isn't held for so long.
class RewardRequestPopup : public PopupInfo {
 protected:
  // Disables the button. Whoever hears the answer offers the next reward, or closes the popup.
  void AwaitAnswer(const engine::Ref<engine::Button>& pressed);
  // In the place of the last one, whose second tap must not take this one unseen.
  void OfferNext(const engine::Ref<engine::Button>& button);
  virtual void GoOnWithoutAnswer() = 0;

  // A routine would end when another popup covers this one.
  void OnFrame() override;

 private:
  engine::Ref<engine::AlphaTween> _pause;
  engine::Ref<engine::Button> _pressed;
  float _patienceEnd = 0;

  COMPONENT(RewardRequestPopup, PopupInfo)
  FIELDS(_pause)
};

}  // namespace GameUI::Popups
