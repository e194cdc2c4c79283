/*
 * Signs the player in at Game Center, obtains a signature for his identity and sends both to the
 * web server through the base class. Control runs from StartAuthorize to RequestSignature, by way
 * of OnAuthFinished if nobody is signed in yet, and a missing signature leads back there after a
 * pause. The platform's answers pass through Then, so that none of them acts once the attempt is
 * over. A binding is remembered as the login type in AuthIos, which IsReadyToUse reads again.
 */
#include "boot/accounts/AuthorizeGameCenter.h"

#include "boot/Auth.h"
#include "boot/AuthIos.h"
#include "foundation/Utils.h"
#include "network/web/WebUrls.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

namespace SocialPlatformAuthorizations {

REGISTER(AuthorizeGameCenter)

using engine::GamePlatform;

// Being signed in at the platform isn't enough: a guest who has a Game Center user still counts as
// not bound.
bool AuthorizeGameCenter::IsReadyToUse() const {
  return GamePlatform::Instance().User() && AuthIos::Instance().UsedLoginType() == AuthIos::LoginType::GameCenter;
}

AuthBase& AuthorizeGameCenter::Registration() const {
  return AuthIos::Instance();
}

void AuthorizeGameCenter::StartAuthorize() {
  Begin(MAX_TIMEOUT);
  // Begin doesn't touch this counter. Without the reset a second attempt would inherit the tries
  // used up by the first.
  _signatureAttempts = 0;
  GamePlatform& platform = GamePlatform::Instance();
  if (platform.User()) {
    RequestSignature();
  } else {
    platform.Initialise(false, nullptr);
    platform.Authenticate(Then(&AuthorizeGameCenter::OnAuthFinished));
  }
}

void AuthorizeGameCenter::OnAuthFinished(bool success) {
  if (success) {
    RequestSignature();
    return;
  }
  ThrowError("The player isn't signed in at Game Center");
  if (const auto popup = GameUI::PopupManager::Instance()->ShowErrorPopup()) {
    popup->FillWithLocalization("IOSNativePopups/CANT_LOGIN_TO_GC_TITLE", "IOSNativePopups/CANT_LOGIN_TO_GC_DESC",
                                "Gui/btnOk", false);
  }
}

void AuthorizeGameCenter::RequestSignature() {
  // CallLater comes here by name, without the test that Then makes, and the attempt may have timed
  // out during the pause.
  if (IsInProgress()) {
    ++_signatureAttempts;
    GamePlatform::Instance().RequestIdentity(Then(&AuthorizeGameCenter::OnSignature));
  }
}

void AuthorizeGameCenter::OnSignature(std::optional<engine::IdentitySignature> signature) {
  const std::optional<engine::PlatformUser> player = GamePlatform::Instance().User();
  if (signature && player) {
    const AuthIos::Identity identity = AuthIos::Identity::Of(*signature);
    Connect(WebUrls::AUTH_CONNECT_GAME_CENTER(), {{"data[did]", Vexil::Utils::GetDeviceID()},
                                                  {"data[playerId]", player->Id},
                                                  {"data[sig]", identity.AuthSignature},
                                                  {"data[slt]", identity.AuthSalt},
                                                  {"data[pku]", identity.AuthPublicKeyUrl},
                                                  {"data[tst]", identity.AuthTimestamp}});
  } else if (_signatureAttempts < MAX_SIGNATURE_ATTEMPTS) {
    // With a limit of 5, a failure of requests 1 to 4 leads to another one after 2 seconds; that
    // of the fifth ends the attempt.
    CallLater("RequestSignature", SIGNATURE_PAUSE_SEC);
  } else {
    ThrowError("Cannot get signature");
  }
}

void AuthorizeGameCenter::OnConnected() {
  AuthIos::Instance().SetUsedLoginType(AuthIos::LoginType::GameCenter);
}

void AuthorizeGameCenter::OnConfirmDisconnectAccount() {
  Auth::SetIsGuest(true);
  AuthIos::Instance().Clear();
  // The login type must change here, or IsReadyToUse would go on reporting a binding as long as
  // the platform has a user.
  AuthIos::Instance().SetUsedLoginType(AuthIos::LoginType::Guest);
  RestartGame("Account disconnection!");
}

}  // namespace SocialPlatformAuthorizations
