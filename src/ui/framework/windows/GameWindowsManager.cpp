/*
 * Shows windows as copies of those the base class provides. GetWindowBase makes an inactive copy,
 * ShowInstantly anchors the shown window to the panel, and HideActiveWindow destroys it once the
 * base class has hidden it. ShowPrevWindow takes the last type from the base class's queue; when
 * that leads to no window, the head and the current window are hidden instead.
 */
#include "ui/framework/windows/GameWindowsManager.h"

#include "engine/ui/EventCamera.h"
#include "engine/ui/Widget.h"
#include "ui/framework/popups/GlobalUIFader.h"

namespace GameUI {

REGISTER(GameWindowsManager)

WindowsManager::WindowRef GameWindowsManager::GetWindowBase(WindowType type) {
  const WindowRef source = WindowsManager::GetWindowBase(type);
  if (!source) {
    return {};
  }
  const WindowRef copy = source->Instantiate(engine::Ref<engine::Object>(Owner()));
  copy->Owner().SetActive(false);
  return copy;
}

WindowsManager::WindowRef GameWindowsManager::ShowInstantly(WindowType type) {
  // Cleared before the window opens: a handler of the last window can't act on this one, and one
  // set while the new window opens survives.
  SetHeadBackBtnClickHandler(nullptr);
  const WindowRef shown = WindowsManager::ShowInstantly(type);
  if (shown) {
    if (const engine::Ref<engine::Widget> widget = shown->Get<engine::Widget>()) {
      widget->AnchorTo(_panelObj);
    }
  }
  return shown;
}

void GameWindowsManager::PrepareHeadForNewWindow(const WindowRef& win, ViewState /*customHeadType*/) {
  WindowsManager::PrepareHeadForNewWindow(win, ViewState::Game);
}

WindowsManager::WindowRef GameWindowsManager::HideActiveWindow(bool saveInPrevQueue, const WindowRef& newWindow,
                                                               bool fireEvent) {
  const WindowRef hidden = WindowsManager::HideActiveWindow(saveInPrevQueue, newWindow, fireEvent);
  // Destroyed only after the base class is done with it. The returned reference tells that
  // something was hidden; it is not for showing again.
  Discard(hidden);
  return hidden;
}

void GameWindowsManager::Discard(const WindowRef& win) {
  if (win) {
    engine::Destroy(engine::Ref<engine::Managed>(win->Owner()));
  }
}

WindowsManager::WindowRef GameWindowsManager::ShowPrevWindow() {
  const WindowType type = PopPrevWindow();
  // A type that yields no window is treated like an empty queue.
  const WindowRef shown = type == WindowType::None ? WindowRef() : Show(type, false, ViewState::NotInited);
  if (!shown) {
    HideCurrent();
  }
  return shown;
}

void GameWindowsManager::SetHeadBackBtnClickHandler(std::function<void()> handler) {
  if (Head()) {
    Head()->SetBackBtnClickHandler(std::move(handler));
  }
}

void GameWindowsManager::HideCurrent() {
  if (Head()) {
    Head()->SetVisibility(false);
  }
  // The first argument keeps the window out of the queue, so going back doesn't lead to it.
  HideActiveWindow(false, nullptr, true);
}

void GameWindowsManager::MakeRoomForPopup() {
  if (const auto windows = WindowsManager::Instance().As<GameWindowsManager>()) {
    windows->HideCurrent();
    windows->Unfade();
  }
}

void GameWindowsManager::Fade(std::function<void()> onDone) {
  GlobalUIFader::Instance().Fade(std::move(onDone));
}
void GameWindowsManager::Unfade(std::function<void()> onDone) {
  GlobalUIFader::Instance().Unfade(std::move(onDone));
}

}  // namespace GameUI
