#include "boot/CustomSceneManager.h"
#include "engine/core/App.h"
#include "engine/input/Input.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/WindowsManager.h"

using GameUI::PopupManager;
using GameUI::PopupPriority;
using GameUI::WindowsManager;

void CustomSceneManager::OnFrame() {
  ComponentSingleton::OnFrame();
  CheckAndroidBackButton();
}

void CustomSceneManager::CheckAndroidBackButton() {
  if (engine::App::Platform() != engine::RuntimePlatform::Android || !engine::Input::KeyDown(engine::Key::Escape)) {
    return;
  }
  try {
    const engine::Ref<GameUI::PopupInfo> popup =
        PopupManager::HasInstance() ? PopupManager::Instance()->GetCurrentPopup(PopupPriority::Low) : nullptr;
    const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
    if (popup && popup->CurrentType() != GameUI::PopupType::RespawnPopup) {
      popup->OnCloseBtnClicked();
    } else if (!windows) {
      return;
    } else if (!windows->ActiveWindow() || windows->ActiveWindow()->Type() == GameUI::WindowType::Lobby) {
      AskToQuit();
    } else if (windows->Head()) {
      windows->Head()->OnBackBtnClicked();
    } else {
      windows->ShowPrevWindow();
    }
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException(
        "[CustomSceneManager.CheckAndroidBackButton] CurrentScene={0}, Message={1}, StackTrace={2}",
        CurrentScene().Name(), error.Message(), error.StackTrace());
  }
}

void CustomSceneManager::AskToQuit() {
  // A battle has a way out of its own.
  if (!IsCurrentSceneIsMenu()) {
    return;
  }
  using GameUI::Popups::PromptPopup;
  const auto popup = PopupManager::Instance()->ShowPopup<PromptPopup>(GameUI::PopupType::PromptPopup);
  if (!popup) {
    return;
  }
  popup->SetMainBtn(false);
  popup->FillWithLocalization("Popups/titleAttention", "Popups/txtExitPopup");
  popup->FillButtonsWithLocalization("Gui/btnOk", "Gui/btnCancel");
  popup->AddDestroyEventListener(this, &CustomSceneManager::OnQuitAnswered);
}

void CustomSceneManager::OnQuitAnswered(const std::string& result, const std::any&) {
  if (result == GameUI::Popups::PromptPopup::YES_BTN_CLICKED) {
    CloseTheGame("[CheckAndroidBackButton] YES_BTN_CLICKED");
  }
}
