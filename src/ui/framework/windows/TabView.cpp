/*
 * Switches a page on or off through its content object. A TabView also switches its selector
 * sprite and, if it has a label, gives the caption the matching colour.
 */
#include "ui/framework/windows/TabView.h"

#include "foundation/Utils.h"

namespace GameUI {

REGISTER(TabViewBase)
REGISTER(TabView)

void TabViewBase::SetContentState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_content, active);
}

void TabView::SetState(bool active) {
  SetContentState(active);
  SetSpriteState(_selectorSprite, active);
  if (_textLabel) {
    _textLabel->SetColour(active ? _activeTextColor : _inactiveTextColor);
  }
}

void TabView::SetSpriteState(const engine::Ref<engine::SpriteWidget>& sprite, bool active) {
  Vexil::Utils::ChangeComponentEnableState(sprite, active);
}

}  // namespace GameUI
