/*
 * Binds a Facebook account to the player, unbinds it again and invites friends. StartAuthorize
 * passes through OnInitialized and OnLoggedIn to Connect, each step started by the callback of the
 * one before, and a step that fails ends in ThrowError. Unbinding also initialises the wrapper
 * first, then clears the registration and restarts the game.
 */
#include "boot/accounts/AuthorizeFacebook.h"

#include "boot/Auth.h"
#include "boot/AuthIos.h"
#include "engine/text/Format.h"
#include "network/web/WebUrls.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

namespace SocialPlatformAuthorizations {

REGISTER(AuthorizeFacebook)

using engine::Log;

AuthBase& AuthorizeFacebook::Registration() const {
  // Before the first log-in there is only the platform that players of Facebook come from.
  return Auth::CurrentAuth() ? *Auth::CurrentAuth() : AuthIos::Instance();
}

void AuthorizeFacebook::StartAuthorize() {
  Begin(MAX_TIMEOUT);
  FacebookWrapper::Instance().Init(Then(&AuthorizeFacebook::OnInitialized));
}

void AuthorizeFacebook::OnInitialized() {
  // The callback alone doesn't mean success, so the state of the wrapper is asked before the
  // log-in begins.
  if (FacebookWrapper::IsInitialized()) {
    FacebookWrapper::Instance().LogIn(Then(&AuthorizeFacebook::OnLoggedIn));
  } else {
    ThrowError("[AuthorizeFacebook.StartAuthorize init_callback] Failed to Initialize the Facebook SDK");
  }
}

void AuthorizeFacebook::OnLoggedIn(const std::optional<FacebookWrapper::AccessTokenData>& token) {
  // The order of these tests matters: the token's text may be read only after the test before it
  // has shown that there is a token.
  if (!FacebookWrapper::IsLoggedIn()) {
    ThrowError("[AuthorizeFacebook.LoginToFB login_callback] User cancelled login");
  } else if (!token) {
    ThrowError("[AuthorizeFacebook.OnAuthenticate] accessToken is null!");
  } else if (token->Text.empty()) {
    ThrowError("[AuthorizeFacebook.OnAuthenticate] TokenString is null or empty!");
  } else {
    AuthIos::Instance().SetPlayerId(token->UserId);
    Connect(WebUrls::AUTH_CONNECT_FACEBOOK(), {{"data[token]", token->Text}, {"data[playerId]", token->UserId}});
  }
}

void AuthorizeFacebook::OnAccountExists(const GameLogic::JSON::JSON_ConnectSocial& json) {
  // An account that already exists but is the local player's own is no conflict, so it counts as
  // success and the base class isn't involved.
  if (IsLocalUser(json)) {
    Log::Info("[AuthorizeFacebook] The same account came back");
    ThrowOk();
  } else {
    BaseAuthorizer::OnAccountExists(json);
  }
}

void AuthorizeFacebook::OnOverrideRefused() {
  // The player keeps his present account, so the Facebook session that belongs to the other one is
  // closed. A refusal is still a regular end and not an error.
  FacebookWrapper::Instance().LogOut();
  ThrowOk();
}

void AuthorizeFacebook::OnConfirmDisconnectAccount() {
  // DisconnectAccount works through the wrapper, so that is initialised first. The answer may come
  // after this object is gone, hence the check of self.
  FacebookWrapper::Instance().Init([self = engine::Ref<AuthorizeFacebook>(this)] {
    if (self) {
      self->DisconnectAccount();
    }
  });
}

void AuthorizeFacebook::DisconnectAccount() {
  if (!IsReadyToUse()) {
    Log::Error("[AuthorizeFacebook.OnUserConfirmedAccountDisconnection] User isn't logged in FB! Will logged out!");
    ThrowOk();
    return;
  }
  // The guest flag, the registration and the Facebook session are all dealt with before the
  // restart, so that the new run doesn't begin with the old account.
  Auth::SetIsGuest(true);
  Registration().Clear();
  FacebookWrapper::Instance().LogOut();
  RestartGame("Account disconnection!");
}

void AuthorizeFacebook::InviteFriendsToGame(const std::string& message) {
  if (IsReadyToUse()) {
    // The outcome is only logged, with "no answer" in place of a missing result; the player isn't
    // told.
    FacebookWrapper::Instance().AppRequest(message, [](const std::optional<std::string>& result) {
      Log::Info("[AuthorizeFacebook.InviteFriendsToGame] " + result.value_or("no answer"));
    });
  } else if (const auto popup = GameUI::PopupManager::Instance()->ShowErrorPopup()) {
    // The two values in the text show whether the initialisation or the log-in is what is lacking.
    popup->FilltWithText("Error!",
                         Format("Facebook isn't initialized or logged in. FacebookWrapper.Instance.IsInitialized={0}, "
                                "FacebookWrapper.Instance.IsLoggedIn={1}",
                                FacebookWrapper::IsInitialized(), FacebookWrapper::IsLoggedIn()),
                         false);
    popup->DisableForceUpperCaseModifying();
  }
}

}  // namespace SocialPlatformAuthorizations
