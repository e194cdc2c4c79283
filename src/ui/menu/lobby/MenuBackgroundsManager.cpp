#include "ui/menu/lobby/MenuBackgroundsManager.h"

#include <set>

#include "engine/render/Texture.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(MenuBackgroundsManager)

void MenuBackgroundsManager::OnEnabled() {
  engine::Component::OnEnabled();
  Vexil::Utils::StretchMainBackgroundTex(_texture, Owner());
}

void MenuBackgroundsManager::OnStarted() {
  engine::Component::OnStarted();
  WindowsManager::Instance()->OnWindowOpened.Add(this, &MenuBackgroundsManager::OnWindowOpened);
  UpdateBackground();
}

void MenuBackgroundsManager::OnWindowOpened(const engine::Ref<WindowBase>& window) {
  if (window) {
    _currentWindow = window->Type();
    UpdateBackground();
  }
}

void MenuBackgroundsManager::UpdateBackground() {
  using enum WindowType;
  static const std::set IN_HANGAR = {Lobby,    Equipment,   Weapons,     WeaponUpgrades,           WeaponParts,
                                     Boosters, KillStreaks, WearsWindow, GrenadesAndBoostersWindow};
  bool isMirrored = true;
  float alpha = 0.6f;
  if (_currentWindow == Lobby || _currentWindow == Equipment || _currentWindow == Subscription) {
    isMirrored = false;
    alpha = 1;
  }
  Vexil::Utils::ChangeGameObjectActiveState(_tapeObj, false);
  _texture->SetTexture(IN_HANGAR.contains(_currentWindow) ? _lobbyTexture : _otherTexture);
  _texture->SetMirrored(isMirrored ? engine::Mirroring::Horizontally : engine::Mirroring::None);
  _texture->SetAlpha(alpha);
}

}  // namespace GameUI
