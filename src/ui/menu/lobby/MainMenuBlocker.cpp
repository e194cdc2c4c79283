#include "ui/menu/lobby/MainMenuBlocker.h"

namespace GameUI {

REGISTER(MainMenuBlocker)

void MainMenuBlocker::OnClick() {
  if (const std::function<void()> action = _clickOnBlocker) {
    action();  // it may clear itself
  }
}

}  // namespace GameUI
