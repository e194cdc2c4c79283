#pragma once

#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

// The windows over a battle. Each showing makes a fresh copy, which is destroyed when it is hidden; the way back from
// the first window leads to the battle.
class GameWindowsManager : public WindowsManager {
 public:
  using WindowsManager::ShowInstantly;
  WindowRef ShowInstantly(WindowType type) override;
  WindowRef GetWindowBase(WindowType type) override;
  void PrepareHeadForNewWindow(const WindowRef& win, ViewState customHeadType) override;
  WindowRef HideActiveWindow(bool saveInPrevQueue, const WindowRef& newWindow, bool fireEvent) override;
  WindowRef ShowPrevWindow() override;
  // A battle has neither a blocker nor a mask for its windows.
  void Block(bool) override {}
  void SetCameraLayerMask(int) override {}
  void ResetCameraLayerMaskToDefault() override {}

  void SetHeadBackBtnClickHandler(std::function<void()> handler);
  void HideCurrent();
  // Popups lie under the windows of a battle, and under the cover of who waits for his next life: who opens one that
  // must be seen first does this. Nothing happens in the menu.
  static void MakeRoomForPopup();
  void Fade(std::function<void()> onDone = nullptr);
  void Unfade(std::function<void()> onDone = nullptr);

 protected:
  void Discard(const WindowRef& win) override;

 private:
  engine::Ref<engine::Object> _panelObj;

  COMPONENT(GameWindowsManager, WindowsManager)
  FIELDS(_panelObj)
};

}  // namespace GameUI
