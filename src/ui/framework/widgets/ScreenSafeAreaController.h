#pragma once

#include "engine/core/Component.h"

namespace engine {
class Widget;
}

// Lays out the frame of a screen's usable area anew when the screen appears, and after a pause.
class ScreenSafeAreaController : public engine::Component {
 public:
  void Process();

 protected:
  void OnCreated() override { Process(); }
  void OnStarted() override;
  void OnPaused(bool paused) override;

 private:
  engine::Routine ProcessLater();

  engine::Ref<engine::Widget> _safeAreaWidget;

  COMPONENT(ScreenSafeAreaController, engine::Component)
  FIELDS(_safeAreaWidget)
};
