/*
 * Swaps the single active window of a scene, either at once or behind the fader, and keeps a stack
 * of types for the way back. The fading calls meet in Begin, which ties the input block to a
 * shared Change object and does the swap through ShowInstantly once the screen is covered.
 * ShowInstantly hides the old window, fills the head, shows the new one and raises the events, in
 * that order. The blocker follows both the last request and the number of running changes, so
 * overlapping changes can't free the input too early.
 */
#include "ui/framework/windows/WindowsManager.h"

#include <algorithm>

#include "boot/CustomSceneManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/EventCamera.h"
#include "foundation/Utils.h"
#include "profile/DefaultUserKitReserveInitializer.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

REGISTER(WindowsManager)

namespace {
engine::Ref<WindowsManager> instance;
}

engine::Ref<WindowsManager> WindowsManager::Instance() {
  return instance;
}
void WindowsManager::SetInstance(const engine::Ref<WindowsManager>& manager) {
  instance = manager;
}

void WindowsManager::OnCreated() {
  engine::Component::OnCreated();
  instance = this;
}

// ---- behind the fader

// A window on its way to the screen. The handlers that wait for the fader hold it, and the fader may run them early, or
// drop them for a newer run: whatever becomes of them, the input is free again after the last change, and nothing stays
// behind of a window that nobody got to see.
class WindowsManager::Change {
 public:
  // The count goes up before Block is called, so the blocker comes on even when the request is
  // false. Without a popup and with staysBlocked false, _isBlocked becomes false, yet _changes is
  // 1 and touches are held.
  Change(WindowsManager& manager, bool staysBlocked) : _manager(manager), _staysBlocked(staysBlocked) {
    ++manager._changes;
    manager.Block(staysBlocked || (PopupManager::HasInstance() && PopupManager::Instance()->IsAnyPopupOpen()));
  }
  // Runs when the last handler holding the change is gone, whether it ran or was dropped. Finish
  // comes first to settle the input; a window that never reached BeginShowing is then handed to
  // Discard.
  ~Change() {
    Finish();
    if (_manager && !_isShown) {
      _manager->Discard(_window);
    }
  }
  Change(const Change&) = delete;
  Change& operator=(const Change&) = delete;

  const engine::Ref<WindowsManager>& Manager() const { return _manager; }
  void SetWindow(const WindowRef& window) { _window = window; }
  const WindowRef& BeginShowing() {
    _isShown = true;
    return _window;
  }
  // Whoever wants the input free may say so from the showing on.
  bool LeavesBlocked() const { return _staysBlocked && _isShown && _window; }

  // Works once only, since both the handlers and the destructor call it and a second decrement
  // would spoil the count for other changes. The count drops before Block, which reads it.
  // Normally the last request is applied again; a blocking change that showed nothing falls back
  // to whether a popup is open now.
  void Finish() {
    if (_manager && !_isFinished) {
      --_manager->_changes;
      // A window that nobody got to see can't ask for the input to be free.
      const bool isVoid = _staysBlocked && !LeavesBlocked();
      _manager->Block(isVoid ? PopupManager::HasInstance() && PopupManager::Instance()->IsAnyPopupOpen()
                             : _manager->_isBlocked);
    }
    _isFinished = true;
  }

 private:
  engine::Ref<WindowsManager> _manager;  // none once its scene is gone
  WindowRef _window;
  bool _staysBlocked;
  bool _isShown = false;
  bool _isFinished = false;
};

WindowsManager::WindowRef WindowsManager::Begin(WindowType type, bool saveInPrevQueue, ViewState customHeadType,
                                                FadedHandler onFaded, bool staysBlocked) {
  // Created before the window is looked up: if GetWindowBase throws, the destructor takes the
  // count and the block back.
  const auto change = std::make_shared<Change>(*this, staysBlocked);
  const WindowRef win = GetWindowBase(type);
  change->SetWindow(win);
  GlobalUIFader::Instance().Fade([change, saveInPrevQueue, customHeadType, onFaded = std::move(onFaded)] {
    const auto uncover = [&change] {
      // A change that leaves the input blocked ends before the uncovering, so that a Block(false)
      // during the unfade works at once. The Finish after the unfade then does nothing.
      if (change->LeavesBlocked()) {
        change->Finish();
      }
      GlobalUIFader::Instance().Unfade([change] { change->Finish(); });
    };
    try {
      if (change->Manager()) {
        const WindowRef shown =
            change->Manager()->ShowInstantly(change->BeginShowing(), saveInPrevQueue, customHeadType, true);
        // The caller's handler goes first, so the window can be filled before it learns that it is
        // about to be uncovered. With no window the handler still runs and gets none.
        if (onFaded) {
          onFaded(shown);
        }
        if (shown) {
          shown->OnShowFadingIsDone();
        }
      }
    } catch (...) {
      uncover();  // the player sees what there is
      throw;
    }
    uncover();
  });
  return win;
}

WindowsManager::WindowRef WindowsManager::Show(WindowType type, FadedHandler onFaded) {
  return Show(type, true, ViewState::NotInited, std::move(onFaded));
}
WindowsManager::WindowRef WindowsManager::Show(WindowType type, ViewState customHeadType, FadedHandler onFaded) {
  return Show(type, true, customHeadType, std::move(onFaded));
}
WindowsManager::WindowRef WindowsManager::Show(WindowType type, bool saveInPrevQueue, ViewState customHeadType,
                                               FadedHandler onFaded) {
  return Begin(type, saveInPrevQueue, customHeadType, std::move(onFaded), false);
}
WindowsManager::WindowRef WindowsManager::ShowAndBlock(WindowType type, bool saveInPrevQueue, ViewState customHeadType,
                                                       FadedHandler onFaded) {
  return Begin(type, saveInPrevQueue, customHeadType, std::move(onFaded), true);
}

// ---- at once

WindowsManager::WindowRef WindowsManager::ShowInstantly(WindowType type) {
  return ShowInstantly(GetWindowBase(type), true, ViewState::NotInited, true);
}
WindowsManager::WindowRef WindowsManager::ShowInstantlyWithoutAddingToStack(WindowType type) {
  return ShowInstantly(GetWindowBase(type), false, ViewState::NotInited, true);
}
WindowsManager::WindowRef WindowsManager::ShowInstantly(WindowType type, ViewState customHeadType) {
  return ShowInstantly(GetWindowBase(type), true, customHeadType, true);
}

WindowsManager::WindowRef WindowsManager::ShowInstantly(const WindowRef& win, bool saveInPrevQueue,
                                                        ViewState customHeadType, bool fireEvent) {
  if (!win) {
    return {};
  }
  const WindowRef shown = win;  // the caller's may be the active one, which is cleared
  // Showing the active window again hides and reshows it, but doesn't put it on the way back to
  // itself.
  HideActiveWindow(saveInPrevQueue && shown != _activeWindow, shown, fireEvent);
  // Comes after the hiding, so a head state set by a listener of OnWindowHidden still counts.
  PrepareHeadForNewWindow(shown, customHeadType);
  shown->Show();
  // Set before OnWindowOpened, so its listeners already find the new window as the active one.
  _activeWindow = shown;
  if (fireEvent) {
    OnWindowOpened(shown);
  }
  return shown;
}

WindowsManager::WindowRef WindowsManager::HideActiveWindow(bool saveInPrevQueue, const WindowRef& newWindow,
                                                           bool fireEvent) {
  if (!_activeWindow) {
    return {};
  }
  const WindowRef hidden = _activeWindow;
  // The window's own OnWindowHidden is raised here whatever fireEvent says; that flag governs the
  // manager's event only.
  hidden->Hide(newWindow);
  const WindowType type = hidden->Type();
  // The same type isn't stored twice in a row: with Lobby on top, hiding Lobby again leaves one
  // entry. Both vectors grow together, because PopPrevWindow shortens both.
  if (saveInPrevQueue && (_prevWindowsTypes.empty() || _prevWindowsTypes.back() != type)) {
    _prevWindowsTypes.push_back(type);
    _prevWindows.push_back(hidden);
  }
  _activeWindow = nullptr;
  if (fireEvent) {
    OnWindowClosed(type, hidden->ClosingResult());
  }
  return hidden;
}

void WindowsManager::PrepareHeadForNewWindow(const WindowRef& win, ViewState customHeadType) {
  if (_head) {
    // NotInited stands for no wish of the caller, and the window's own state is taken.
    _head->Fill(customHeadType == ViewState::NotInited ? win->HeadViewState() : customHeadType);
  }
}

// Answers the first window of the type. In a scene that is neither menu nor game it logs and gives
// none, while a type missing from a proper scene throws. Empty entries are logged and skipped.
WindowsManager::WindowRef WindowsManager::GetWindowBase(WindowType type) {
  if (!CustomSceneManager::IsCurrentSceneIsMenu() && !CustomSceneManager::IsCurrentSceneIsGame()) {
    engine::Log::Error(
        Format("ERROR! [WindowsManager.GetWindowBase] You can use WindowsManager only on menu and game scenes! "
               "CurrentScene={0}",
               CustomSceneManager::CurrentScene().Name()));
    return {};
  }
  for (const WindowRef& window : _windows) {
    if (!window) {
      engine::Log::Error("ERROR! [WindowsManager.GetWindowBase(...)] Must not contain null in windows array!");
    } else if (window->Type() == type) {
      return window;
    }
  }
  throw engine::InvalidOperation(
      Format("Window with type {0} does not exist. UserID={1}, scene={2}, count={3}, first w={4}. Has default user kit "
             "backup?={5}",
             type, LocalUser::UserID(), CustomSceneManager::CurrentScene().Name(), _windows.size(),
             _windows.empty() || !_windows.front() ? "null" : _windows.front()->ToText(),
             DefaultUserKitReserveInitializer::Backup != nullptr));
}

// ---- the way back

WindowType WindowsManager::PopPrevWindow() {
  if (_prevWindowsTypes.empty()) {
    return WindowType::None;
  }
  const WindowType type = _prevWindowsTypes.back();
  _prevWindowsTypes.pop_back();
  _prevWindows.pop_back();
  return type;
}

WindowsManager::WindowRef WindowsManager::ShowPrevWindow() {
  WindowType type = PopPrevWindow();
  if (type == WindowType::None) {
    engine::Log::Error(
        "[WindowsManager.ShowPrevWindow] Can't show prev windows because it`s null. Lobby will be shown instead!");
    type = WindowType::Lobby;
  }
  // Not saved, so that going back doesn't lengthen the way. From Lobby to PlayerInfo the stack is
  // [Lobby]; going back pops it, and PlayerInfo isn't pushed.
  return Show(type, false, ViewState::NotInited);
}

WindowsManager::WindowRef WindowsManager::ShowPrevWindowInstantly() {
  const WindowType type = PopPrevWindow();
  // With nothing to go back to, the active window stays as it is.
  return type == WindowType::None ? WindowRef()
                                  : ShowInstantly(GetWindowBase(type), false, ViewState::NotInited, false);
}

// ---- input

void WindowsManager::Block(bool block) {
  // The request is kept even if a running change overrides it. Block(false) during a change leaves
  // the blocker on, and Finish applies the stored false afterwards.
  _isBlocked = block;
  if (_blockerObj) {
    Vexil::Utils::ChangeGameObjectActiveState(_blockerObj, block || _changes > 0);
  } else {
    engine::Log::Info(Format("_blockerObj is null! new state={0}", block));
  }
}

engine::Ref<engine::Camera> WindowsManager::Cam() const {
  return _uiCamera ? _uiCamera->Camera() : nullptr;
}

void WindowsManager::SetCameraLayerMask(int mask) {
  _uiCamera->SetMask(mask);
}

}  // namespace GameUI
