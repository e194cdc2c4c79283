#pragma once

#include <vector>

#include "engine/core/Object.h"

namespace engine {
class EventCamera;
}

namespace GameUI::Battle {

// Lets a developer see, in a battle, what lies under the finger.
class UIInGameCameraController : public engine::Component {
 public:
  // None outside of a battle.
  static engine::Ref<UIInGameCameraController> Instance() { return _instance; }

  std::vector<engine::Ref<engine::EventCamera>> GetCameras() const;
  // Of any camera; set on all.
  bool IsDebugModeEnabled() const;
  void SetIsDebugModeEnabled(bool enabled);

 protected:
  void OnCreated() override { _instance = engine::Ref<UIInGameCameraController>(this); }

 private:
  inline static engine::Ref<UIInGameCameraController> _instance;

  COMPONENT(UIInGameCameraController, engine::Component)
  FIELDS()
};

}  // namespace GameUI::Battle
