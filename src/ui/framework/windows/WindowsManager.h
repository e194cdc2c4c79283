#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/windows/WindowBase.h"

namespace engine {
class Camera;
class EventCamera;
}  // namespace engine

namespace GameUI {

// Shows the windows of its scene, one at a time, and remembers the way back:
//
//   const engine::Ref<WindowBase> window = WindowsManager::Instance()->Show(WindowType::PlayerInfo);
//   window.Cast<PlayerInfoWindow>()->LoadAndFill(userID);
//
// Show covers the screen first, so the window is shown later than it is returned; ShowInstantly changes at once. Both
// throw InvalidOperation for a window that the scene doesn't have.
class WindowsManager : public engine::Component {
 protected:
  using WindowRef = engine::Ref<WindowBase>;
  using ViewState = MainMenuHead::ViewState;
  using FadedHandler = std::function<void(const WindowRef&)>;

 public:
  // Of the scene loaded last; none in a scene without windows.
  static engine::Ref<WindowsManager> Instance();
  static void SetInstance(const engine::Ref<WindowsManager>& manager);

  engine::Event<const WindowRef&> OnWindowOpened;
  // (type, closing result)
  engine::Event<WindowType, const std::string&> OnWindowClosed;

  // ---- behind the fader. The handler gets the window once it is shown, still covered. Input is blocked until the
  // screen is free again.
  WindowRef Show(WindowType type, FadedHandler onFaded = nullptr);
  WindowRef Show(WindowType type, ViewState customHeadType, FadedHandler onFaded = nullptr);
  WindowRef Show(WindowType type, bool saveInPrevQueue, ViewState customHeadType, FadedHandler onFaded = nullptr);
  // Input stays blocked until somebody calls Block(false).
  WindowRef ShowAndBlock(WindowType type, bool saveInPrevQueue, ViewState customHeadType,
                         FadedHandler onFaded = nullptr);

  // ---- at once
  virtual WindowRef ShowInstantly(WindowType type);
  virtual WindowRef ShowInstantlyWithoutAddingToStack(WindowType type);
  virtual WindowRef ShowInstantly(WindowType type, ViewState customHeadType);
  WindowRef ShowInstantly(const WindowRef& win, bool saveInPrevQueue, ViewState customHeadType, bool fireEvent);
  // Answers the hidden window, or none.
  virtual WindowRef HideActiveWindow(bool saveInPrevQueue, const WindowRef& newWindow, bool fireEvent);

  // ---- the way back
  // To the lobby when there is none.
  virtual WindowRef ShowPrevWindow();
  // None when there is none. No event is raised.
  virtual WindowRef ShowPrevWindowInstantly();
  WindowRef PeekPrevWindow() const { return _prevWindows.empty() ? WindowRef() : _prevWindows.back(); }

  virtual WindowRef GetWindowBase(WindowType type);
  virtual void PrepareHeadForNewWindow(const WindowRef& win, ViewState customHeadType);
  const engine::Ref<MainMenuHead>& Head() const { return _head; }
  const WindowRef& ActiveWindow() const { return _activeWindow; }
  void SetActiveWindow(const WindowRef& window) { _activeWindow = window; }
  // Another one is on its way to the screen.
  bool IsChanging() const { return _changes > 0; }

  // Keeps touches from the windows. While a window changes, they stay blocked whatever is asked.
  virtual void Block(bool block);
  engine::Ref<engine::Camera> Cam() const;
  // The layers that take touches.
  virtual void SetCameraLayerMask(int mask);
  virtual void ResetCameraLayerMaskToDefault() { SetCameraLayerMask(_cameraDefaultLayerMask); }

 protected:
  void OnCreated() override;
  // Takes the last window off the way back; None when there is none.
  WindowType PopPrevWindow();
  // Nobody sees the window any more, or ever will. It may be none.
  virtual void Discard(const WindowRef& /*win*/) {}

 private:
  class Change;
  WindowRef Begin(WindowType type, bool saveInPrevQueue, ViewState customHeadType, FadedHandler onFaded,
                  bool staysBlocked);

  engine::Ref<engine::Object> _blockerObj;
  engine::Ref<MainMenuHead> _head;
  std::vector<WindowRef> _windows;
  engine::Ref<engine::EventCamera> _uiCamera;
  int _cameraDefaultLayerMask = -1;

  WindowRef _activeWindow;
  // Both hold the same way. The windows of a battle are gone by then, so that only their types lead back.
  std::vector<WindowRef> _prevWindows;
  std::vector<WindowType> _prevWindowsTypes;
  bool _isBlocked = false;  // as it was last asked for
  int _changes = 0;         // on their way

  COMPONENT(WindowsManager, engine::Component)
  FIELDS(_blockerObj, _head, _windows, _uiCamera, _cameraDefaultLayerMask)
};

}  // namespace GameUI
