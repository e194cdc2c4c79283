/*
 * Shows a help button once its screen has been enabled for 40 seconds, and opens the user
 * reporting popup when it is clicked. Until then the button is transparent and disabled.
 */
#include "boot/CustomSceneManager.h"
#include "engine/ui/Button.h"
#include "foundation/ExceptionAnalytic.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

// Offers to report a problem to whom a screen keeps waiting.
class HelpButton : public engine::Component {
 public:
  void OnBtnClicked() {
    try {
      // The button can be clicked before there is a popup manager, so one is set up first.
      if (!PopupManager::HasInstance()) {
        PopupManager::Instance()->Init();
      }
      PopupManager::Instance()->ShowPopup(PopupType::UserReportingPopup, PopupPriority::Critical, false);
    } catch (const engine::Error& error) {
      // Asks HasInstance again, which tells whether the manager existed when the error came.
      // Errors not derived from engine::Error pass through.
      ExceptionAnalytic::Instance().AddException(
          "[JXR-1213] {0}. PopupManager.HasInstance={1}, StackTrace={2}. Scene={3}", error.TypeName(),
          PopupManager::HasInstance(), error.StackTrace(), CustomSceneManager::CurrentScene().Name());
    }
  }

 protected:
  void OnEnabled() override { StartRoutine(AppearLater()); }

 private:
  engine::Routine AppearLater() {
    SetVisible(false);
    co_await engine::Seconds(40);
    SetVisible(true);
  }

  // Alpha hides the widget and disabling stops clicks; with alpha alone an unseen button could
  // still be pressed.
  void SetVisible(bool visible) {
    _btn->SetTintTarget(nullptr);
    _btn->SetIsEnabled(visible);
    _mainWidget->SetAlpha(visible ? 1 : 0);
  }

  engine::Ref<engine::Button> _btn;
  engine::Ref<engine::Widget> _mainWidget;

  COMPONENT(HelpButton, engine::Component)
  FIELDS(_btn, _mainWidget)
  METHODS(OnBtnClicked)
};

REGISTER(HelpButton)

}  // namespace GameUI
