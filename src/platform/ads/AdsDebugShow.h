#pragma once

#include "engine/core/Component.h"

// Shows developers the state of each placement, until they close it.
class AdsDebugShow : public engine::Component {
 protected:
  void OnStarted() override;
  void OnDestroyed() override;
  void OnDebugGui() override;

 private:
  bool _wasCursorLocked = false;

  COMPONENT(AdsDebugShow, engine::Component)
  FIELDS()
};
