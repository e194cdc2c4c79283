/*
 * Offers the Facebook login inside the popup and follows its result. A click subscribes to the
 * shared Facebook authorizer and starts it; completion or failure takes both subscriptions off
 * again, and only a failure is shown to the player.
 */
#include "boot/accounts/LogInIOSPopup.h"

#include "boot/accounts/AuthorizerByButtonFactory.h"
#include "engine/ui/Button.h"
#include "platform/social_platforms/FacebookWrapper.h"

namespace GameUI::Popups {

REGISTER(LogInIOSPopup)

// Facebook takes a while to be ready.
void LogInIOSPopup::OnFrame() {
  PopupInfo::OnFrame();
  _fbBtn->SetIsEnabled(FacebookWrapper::IsInitialized());
}

void LogInIOSPopup::OnLoginWithFacebookBtnClicked() {
  if (FacebookWrapper::IsInitialized()) {
    Listen(true);
    AuthorizerByButtonFactory::GetFacebook().StartAuthorize();
  }
}

void LogInIOSPopup::OnConnected() {
  Listen(false);
}

void LogInIOSPopup::OnConnectionError(const std::string&) {
  OnConnected();
  AuthorizerByButtonFactory::ShowFailure();
}

// It removes before it adds, so that a second click during an attempt doesn't make each handler
// run twice.
void LogInIOSPopup::Listen(bool on) {
  auto& facebook = AuthorizerByButtonFactory::GetFacebook();
  facebook.OnCompletedEvent.Remove(this, &LogInIOSPopup::OnConnected);
  facebook.OnErrorEvent.Remove(this, &LogInIOSPopup::OnConnectionError);
  if (on) {
    facebook.OnCompletedEvent.Add(this, &LogInIOSPopup::OnConnected);
    facebook.OnErrorEvent.Add(this, &LogInIOSPopup::OnConnectionError);
  }
}

}  // namespace GameUI::Popups
