/*
 * Shows one waiting popup at a time and asks its condition once at opening and then in each frame,
 * until the condition fails or the time runs out.
 */
#include "ui/framework/popups/WaitingPopup.h"

#include "engine/core/Time.h"
#include "engine/ui/Anchor.h"
#include "engine/ui/Panel.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI::Popups {

REGISTER(WaitingPopup)

namespace {
engine::Ref<WaitingPopup> current;
}

engine::Ref<WaitingPopup> WaitingPopup::ShowPopupWhile(std::function<bool()> whileFunc, float maxDurationSec) {
  if (current) {
    current->Destroy();
  }
  const engine::Ref<WaitingPopup> popup = PopupManager::Instance()->ShowPopup<WaitingPopup>(PopupType::WaitingPopup);
  if (popup) {
    current = popup;
    popup->_whileFunc = std::move(whileFunc);
    popup->_secondsLeft = maxDurationSec;
    // Asked at once, so a wait that is already over closes before its first frame; whileFunc must
    // therefore not be empty.
    if (!popup->_whileFunc()) {
      popup->Destroy();
    }
  }
  return popup;
}

void WaitingPopup::OnFrame() {
  if (_whileFunc) {
    _secondsLeft -= engine::Time::Frame();
    // The time is checked first, so the condition isn't called once it has run out. Exactly 0
    // seconds left still counts as waiting.
    if (_secondsLeft < 0 || !_whileFunc()) {
      Destroy();
    }
  }
}

void WaitingPopup::OnParentPanelSet(const engine::Ref<engine::Panel>& panel) {
  if (_loadingAnchor) {
    _loadingAnchor->SetContainer(engine::Ref<engine::Object>(panel->Owner()));
    _loadingAnchor->SetEnabled(true);
  }
}

}  // namespace GameUI::Popups
