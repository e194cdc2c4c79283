/*
 * Switches its own object on and off, and checks the pointer in OnFrame so that a press puts the
 * tip away, wherever it lands.
 */
#include "ui/framework/widgets/TipsController.h"

#include "engine/input/Input.h"
#include "foundation/Utils.h"

namespace GameUI::Additional {

REGISTER(TipsController)

void TipsController::Show() {
  Vexil::Utils::ChangeGameObjectActiveState(Owner(), true);
}
void TipsController::Hide() {
  Vexil::Utils::ChangeGameObjectActiveState(Owner(), false);
}

void TipsController::OnFrame() {
  if (engine::Input::PointerDown()) {
    Hide();
  }
}

}  // namespace GameUI::Additional
