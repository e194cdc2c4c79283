#include "ui/framework/windows/BaseSideActionMenu.h"

#include "engine/ui/Tween.h"
#include "foundation/Utils.h"

namespace GameUI::Additional {

REGISTER(BaseSideActionMenu)

void BaseSideActionMenu::OnCreated() {
  engine::Component::OnCreated();
  Vexil::Utils::ChangeGameObjectActiveState(_fullScreenCloseWidget, _isShown);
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
