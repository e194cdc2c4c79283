#include "ui/framework/windows/BaseSideActionMenu.h"

#include "engine/ui/Tween.h"
#include "foundation/Utils.h"

namespace GameUI::Additional {

REGISTER(BaseSideActionMenu)

void BaseSideActionMenu::OnCreated() {
  engine::Component::OnCreated();
  Vexil::Utils::ChangeGameObjectActiveState(_fullScreenCloseWidget, _isShown);
}

// Who leaves the window beside an open menu, as the back key does, finds it closed when he returns, also when it was
// still sliding out.
void BaseSideActionMenu::OnDisabled() {
  engine::Component::OnDisabled();
  if (_posTween) {
    Hide();
    _posTween->Sample(0);
  }
}

void BaseSideActionMenu::Show() {
  Slide(true);
}
void BaseSideActionMenu::Hide() {
  Slide(false);
}

void BaseSideActionMenu::Slide(bool in) {
  if (_isShown != in) {
    _isShown = in;
    _posTween->Play(in);
    Vexil::Utils::ChangeGameObjectActiveState(_fullScreenCloseWidget, in);
  }
}

}  // namespace GameUI::Additional
