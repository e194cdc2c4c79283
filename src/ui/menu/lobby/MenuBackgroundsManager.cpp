/*
 * Keeps one texture widget behind the menu's windows and dresses it to suit the window opened
 * last. An opened window sets _currentWindow and leads to UpdateBackground, which picks the
 * picture, its mirroring and its alpha. A change of the screen leads to Stretch, which deals with
 * size and anchors alone. Both are subscribed on start.
 */
#include "ui/menu/lobby/MenuBackgroundsManager.h"

#include <set>

#include "engine/core/App.h"
#include "engine/render/Texture.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/chests/ChestOpeningWindow.h"

namespace GameUI {

REGISTER(MenuBackgroundsManager)

void MenuBackgroundsManager::OnEnabled() {
  engine::Component::OnEnabled();
  Stretch();
}

void MenuBackgroundsManager::Stretch() {
  using engine::AnchorSide;
  // Up to 16:9 the height decides.
  _texture->SetAspect(engine::AspectMode::ByHeight);
  // The sides are left unanchored, so that the width can follow from the height.
  _texture->SetAnchor(AnchorSide::Left, nullptr);
  _texture->SetAnchor(AnchorSide::Right, nullptr);
  _texture->SetAnchor(AnchorSide::Top, Owner(), 2);
  _texture->SetAnchor(AnchorSide::Bottom, Owner(), -2);
  _texture->ResetAndUpdateAnchors();
  Vexil::Utils::StretchMainBackgroundTex(_texture, Owner());
  _texture->Owner().SetLocalPosition({});
}

void MenuBackgroundsManager::OnStarted() {
  engine::Component::OnStarted();
  WindowsManager::Instance()->OnWindowOpened.Add(this, &MenuBackgroundsManager::OnWindowOpened);
  engine::App::OnScreenChanged().Add(this, &MenuBackgroundsManager::Stretch);
  // Gives a picture even when no window is active yet: OnWindowOpened ignores null, and
  // _currentWindow is then still Lobby.
  UpdateBackground();
  OnWindowOpened(WindowsManager::Instance()->ActiveWindow());  // after a battle a squad's window is there already
}

void MenuBackgroundsManager::OnWindowOpened(const engine::Ref<WindowBase>& window) {
  if (window) {
    _currentWindow = window->Type();
    UpdateBackground();
  }
}

void MenuBackgroundsManager::UpdateBackground() {
  using enum WindowType;
  // This set chooses the picture only; mirroring and alpha are decided apart from it. Weapons gets
  // the lobby picture mirrored at 0.6, Subscription the other picture unmirrored at 1.
  static const std::set IN_HANGAR = {Lobby,    Equipment,   Weapons,     WeaponUpgrades,           WeaponParts,
                                     Boosters, KillStreaks, WearsWindow, GrenadesAndBoostersWindow};
  bool isMirrored = true;
  float alpha = 0.6f;
  if (_currentWindow == Lobby || _currentWindow == Equipment || _currentWindow == Subscription) {
    isMirrored = false;
    alpha = 1;
  } else if (const auto window = WindowsManager::Instance()->ActiveWindow().As<ChestOpeningWindow>()) {
    // Here the chest decides, not the type of the window: the two supply kinds give an unmirrored
    // picture at 0.65, other chests a mirrored one at 0.27.
    isMirrored =
        window->ChestType() != Chests::ChestType::SUPPLY && window->ChestType() != Chests::ChestType::SUPPLY_VIDEO;
    alpha = isMirrored ? 0.27f : 0.65f;
  }
  Vexil::Utils::ChangeGameObjectActiveState(_tapeObj, false);
  _texture->SetTexture(IN_HANGAR.contains(_currentWindow) ? _lobbyTexture : _otherTexture);
  _texture->SetMirrored(isMirrored ? engine::Mirroring::Horizontally : engine::Mirroring::None);
  _texture->SetAlpha(alpha);
}

}  // namespace GameUI
