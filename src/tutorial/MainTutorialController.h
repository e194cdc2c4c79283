#pragma once

#include <string>

#include "foundation/ComponentSingleton.h"

namespace Tutorial {

// Teaches new players, in a battle of their own and in the menu.
class MainTutorialController : public ComponentSingleton<MainTutorialController> {
 public:
  bool IsTutorialActive() const { return _isTutorialActive; }
  void SetIsTutorialActive(bool isActive) { _isTutorialActive = isActive; }
  // The game starts anew.
  void OnRestartGame(const std::string& reason);

 private:
  bool _isTutorialActive = false;

  COMPONENT(MainTutorialController, engine::Component)
  FIELDS()
};

}  // namespace Tutorial
