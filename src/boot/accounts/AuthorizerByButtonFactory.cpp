/*
 * Picks the authorizer behind each button in one place, so that callers hold only the interface,
 * and shows the error popup that they share.
 */
#include "boot/accounts/AuthorizerByButtonFactory.h"

#include "boot/accounts/AuthorizeFacebook.h"
#include "boot/accounts/AuthorizeGoogle.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using namespace SocialPlatformAuthorizations;

ISocialPlatformAuthorizer& AuthorizerByButtonFactory::Get() {
  return AuthorizeGoogle::Instance();
}

ISocialPlatformAuthorizer& AuthorizerByButtonFactory::GetFacebook() {
  return AuthorizeFacebook::Instance();
}

void AuthorizerByButtonFactory::ShowFailure() {
  // There may be no popup to fill, and then the failure goes unshown.
  if (const auto popup = GameUI::PopupManager::Instance()->ShowErrorPopup()) {
    popup->FillWithLocalization("Errors/defaultTitle", "Popups/txtSignInFailed", "Gui/btnOk", false);
  }
}
