/*
 * Reads and sets the debug mode of the event cameras as if it were one switch. The cameras are
 * looked up anew at each call and no mode is kept here, so a camera that appears later has its own
 * setting until the next change.
 */
#include "battle/hud/input/UIInGameCameraController.h"

#include <algorithm>

#include "engine/ui/EventCamera.h"

namespace GameUI::Battle {

using engine::EventCamera;
using engine::Ref;

REGISTER(UIInGameCameraController)

std::vector<Ref<EventCamera>> UIInGameCameraController::GetCameras() const {
  return engine::Object::FindAll<EventCamera>();
}

bool UIInGameCameraController::IsDebugModeEnabled() const {
  // False when there are no cameras.
  return std::ranges::any_of(GetCameras(), [](const Ref<EventCamera>& camera) { return camera->Debug(); });
}

void UIInGameCameraController::SetIsDebugModeEnabled(bool enabled) {
  for (const Ref<EventCamera>& camera : GetCameras()) {
    camera->SetDebug(enabled);
  }
}

}  // namespace GameUI::Battle
