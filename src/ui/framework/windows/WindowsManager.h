#pragma once

#include "engine/core/Component.h"

namespace GameUI {

// Shows the windows of its scene, one at a time.
class WindowsManager : public engine::Component {
 public:
  // Of the scene loaded last; none in a scene without windows.
  static engine::Ref<WindowsManager> Instance();

  // Keeps touches from the windows.
  virtual void Block(bool block);

 protected:
  void OnCreated() override;

 private:
  engine::Ref<engine::Object> _blockerObj;

  COMPONENT(WindowsManager, engine::Component)
  FIELDS(_blockerObj)
};

}  // namespace GameUI
