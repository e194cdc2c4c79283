#pragma once

#include "engine/core/Component.h"

// Runs the menu scene: covers the screen until the first window is there.
class MenuSceneManager : public engine::Component {
 public:
  void OnBattleBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;

  COMPONENT(MenuSceneManager, engine::Component)
  FIELDS()
  METHODS(OnBattleBtnClicked)
};
