#pragma once

#include <functional>

#include "ui/framework/popups/PopupInfo.h"

namespace engine {
class Anchor;
}

namespace GameUI::Popups {

// Keeps the player waiting.
class WaitingPopup : public PopupInfo {
 public:
  // Stays open while the condition holds, but not longer than this; the time counts only while it is shown. There is
  // one such wait in the whole game: a new one ends the old one. None when the popup's template is missing.
  static engine::Ref<WaitingPopup> ShowPopupWhile(std::function<bool()> whileFunc, float maxDurationSec);

  // What the listeners hear when the wait is over.
  void SetCloseResultInfo(std::string info) { SetClosingResult(std::move(info)); }

 protected:
  void OnFrame() override;
  void OnParentPanelSet(const engine::Ref<engine::Panel>& panel) override;

 private:
  std::function<bool()> _whileFunc;  // none when somebody else closes it
  float _secondsLeft = 0;

  engine::Ref<engine::Anchor> _loadingAnchor;

  COMPONENT(WaitingPopup, PopupInfo)
  FIELDS(_loadingAnchor)
};

}  // namespace GameUI::Popups
