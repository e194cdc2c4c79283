/*
 * Runs the log-in check as a loading step and turns its outcome into Complete or Error. OnLoad
 * subscribes to Auth's two events and starts the check, whose answer arrives in one of the two
 * handlers.
 */
#include "boot/loading/AuthLoadManager.h"

#include "boot/Auth.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "platform/analytics/Analytic.h"
#include "ui/framework/popups/PopupManager.h"

namespace Vexil::FirstLoading::LoadManager {

void AuthLoadManager::Unsubscribe() {
  Auth::OnValid.Remove(this, &AuthLoadManager::OnValidAuth);
  Auth::OnError.Remove(this, &AuthLoadManager::OnAuthError);
}

void AuthLoadManager::OnLoad() {
  Unsubscribe();
  Auth::OnValid.Add(this, &AuthLoadManager::OnValidAuth);
  Auth::OnError.Add(this, &AuthLoadManager::OnAuthError);
  Auth::Check();
}

void AuthLoadManager::OnValidAuth() {
  Unsubscribe();
  Complete();
}

void AuthLoadManager::OnAuthError(ErrorInfo::CODE error) {
  if (error == ErrorInfo::CODE::NEED_UPDATE) {
    // Neither Complete nor Error follows, so the step stops here and isn't loaded again.
    GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::UpdateGamePopup);
    Analytic::Analytic::NeedUpdateGame(engine::App::Version());
    return;
  }
  engine::Log::Error("OnAuthError  errorObj   " + NameOf(error));
  // This must come before Error, which loads again at once after the first error: done later, it
  // would remove the handlers that the new load has just added.
  Unsubscribe();
  Error(NameOf(error));
}

}  // namespace Vexil::FirstLoading::LoadManager
