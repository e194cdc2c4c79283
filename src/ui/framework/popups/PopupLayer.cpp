/*
 * Puts popups under their layer's object and hands them the layer's panel to anchor to. The panel
 * is laid out again one frame after the layer is enabled, resumed or focused, and the popups in
 * this layer's queue then get it once more.
 */
#include "ui/framework/popups/PopupLayer.h"

#include "engine/ui/Panel.h"
#include "foundation/Utils.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

REGISTER(PopupLayer)

void PopupLayer::AddPopup(PopupInfo& popup) {
  popup.SetParentPanel(_panel);
  // DestroyPopup() searches the queue of this priority, so it has to match the queue that Open()
  // uses.
  popup._priority = _layertype;
  engine::Object& object = popup.Owner();
  object.SetParent(engine::Ref<engine::Object>(Owner()));
  object.SetPosition({});
  object.SetLocalScale({1, 1, 1});
}

void PopupLayer::PrepareAnchorsToUse() {
  _panel->ResetAndUpdateAnchors();
  // A copy: popups may close others when they hear of it.
  for (const engine::Ref<PopupInfo>& popup : std::vector(PopupManager::Instance()->GetQueue(_layertype))) {
    if (popup) {
      popup->SetParentPanel(_panel);
    }
  }
}

void PopupLayer::SetState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(Owner()), active);
}

void PopupLayer::OnEnabled() {
  engine::Component::OnEnabled();
  PrepareLater();
}

void PopupLayer::OnPaused(bool paused) {
  if (!paused) {
    PrepareLater();
  }
}

void PopupLayer::OnFocused(bool focused) {
  if (focused) {
    PrepareLater();
  }
}

void PopupLayer::PrepareLater() {
  // Enabling, resuming and focus may come close together; restarting the wait leaves one pass for
  // them.
  StopRoutine(_waiting);
  if (Owner().ActiveInHierarchy()) {
    _waiting = StartRoutine(PrepareInNextFrame());
  }
}

engine::Routine PopupLayer::PrepareInNextFrame() {
  co_await engine::NextFrame();
  PrepareAnchorsToUse();
}

}  // namespace GameUI
