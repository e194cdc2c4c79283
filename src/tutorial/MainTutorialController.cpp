#include "tutorial/MainTutorialController.h"

namespace Tutorial {

REGISTER(MainTutorialController)

void MainTutorialController::OnRestartGame(const std::string& reason) {
  engine::Log::Info("[BATTLE LYFECIRCLE] The tutorial ends. " + reason);
  _isTutorialActive = false;
}

}  // namespace Tutorial
