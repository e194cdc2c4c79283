/*
 * Keeps one open popup per type and forgets it when it closes. The lock is recursive because
 * closing a popup under Dispose can lead back into Decompose on the same thread.
 */
#include "ui/framework/popups/ComposedPopupsController.h"

namespace GameUI::Additional {

void ComposedPopupsController::Compose(const engine::Ref<PopupInfo>& popup,
                                       std::function<void(const std::string&)> onPopupDestroyHandler) {
  if (!popup) {
    return;
  }
  const std::scoped_lock lock(_lock);
  if (_dict.contains(popup->CurrentType())) {
    return;
  }
  _dict[popup->CurrentType()] = popup;
  popup->OnPopupClosed.Add(
      this, "composed",
      [this, popup, handler = std::move(onPopupDestroyHandler)](const std::string& result, const std::any&) {
        // Forgotten before the handler runs, so the handler may compose another popup of the same
        // type.
        Decompose(popup);
        if (handler) {
          handler(result);
        }
      });
}

void ComposedPopupsController::Decompose(const engine::Ref<PopupInfo>& popup) {
  if (popup) {
    const std::scoped_lock lock(_lock);
    _dict.erase(popup->CurrentType());
  }
}

void ComposedPopupsController::Dispose() {
  const std::scoped_lock lock(_lock);
  // The map is emptied first, so a Decompose during the loop doesn't touch what is being walked.
  for (const auto& [type, popup] : std::exchange(_dict, {})) {
    if (popup && !popup->IsDestroyed()) {
      popup->Destroy();
    }
  }
}

}  // namespace GameUI::Additional
