#include "ui/framework/popups/PopupInfo.h"

#include "engine/text/Format.h"
#include "engine/ui/Panel.h"
#include "foundation/Utils.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

REGISTER(PopupInfo)

void PopupInfo::AddDestroyEventListener(std::function<void(const std::string&, const std::any&)> handler) {
  OnPopupClosed.Add(this, "opener", std::move(handler));
}

void PopupInfo::Destroy() {
  Destroy(_closingResult);
}

void PopupInfo::Destroy(std::string closingResult, std::any data) {
  _closingResult = std::move(closingResult);
  if (PopupManager::HasInstance()) {  // not while the game quits
    PopupManager::Instance()->DestroyPopup(engine::Ref<PopupInfo>(this), data);
  }
}

void PopupInfo::Enable() {
  Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(Owner()), true);
}

void PopupInfo::Disable() {
  Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(Owner()), false);
}

std::string PopupInfo::ToText() const {
  return Format("[PopupInfo] Type={0}, ClosingResult={1}, Priority={2}", NameOf(_currentType), _closingResult,
                NameOf(_priority));
}

void PopupInfo::SetParentPanel(const engine::Ref<engine::Panel>& panel) {
  _parentPanel = panel;
  StopRoutine(_panelWait);
  // Taller than wide: the display still turns. A hidden popup can't wait, and follows its anchors anyway.
  if (panel->Width() > panel->Height() || !Owner().ActiveInHierarchy()) {
    OnParentPanelSet(panel);
  } else {
    _panelWait = StartRoutine(ReportPanelLater());
  }
}

engine::Routine PopupInfo::ReportPanelLater() {
  co_await engine::NextFrame();
  OnParentPanelSet(_parentPanel);
}

void PopupInfo::ReportClosed(const std::any& data) {
  _isDestroyed = true;
  OnPopupWasDestroyed();
  if (IsAlive()) {
    OnPopupClosed(std::string(_closingResult), data);  // a listener may close it once more, with another result
  }
}

}  // namespace GameUI
