#pragma once

#include "ui/framework/windows/WindowBase.h"

namespace engine {
class Texture;
class TextureWidget;
}  // namespace engine

namespace GameUI {

// The picture behind the windows of the menu: the hangar where something stands in it, else a quiet one.
class MenuBackgroundsManager : public engine::Component {
 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  void OnWindowOpened(const engine::Ref<WindowBase>& window);
  void Stretch();
  void UpdateBackground();

  engine::Ref<engine::TextureWidget> _texture;
  engine::Ref<engine::Texture> _lobbyTexture;
  engine::Ref<engine::Texture> _otherTexture;
  engine::Ref<engine::Object> _tapeObj;
  WindowType _currentWindow = WindowType::Lobby;

  COMPONENT(MenuBackgroundsManager, engine::Component)
  FIELDS(_texture, _lobbyTexture, _otherTexture, _tapeObj)
};

}  // namespace GameUI
