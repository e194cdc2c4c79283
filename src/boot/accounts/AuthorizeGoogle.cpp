/*
 * Signs the player in at Google Play Games, takes the server code that the platform hands out and
 * sends it with the player's id to the web server. StartAuthorize leads to OnAuthenticate,
 * directly if a user is present already, and from there to TryToConnect; an empty code costs one
 * more sign-in, which ends in OnAnotherToken. The codes gathered in _debug trace that path for
 * some of the error messages. Refusing another account and disconnecting both sign out of the
 * platform too, because a signed-in user is all that IsReadyToUse looks at.
 */
#include "boot/accounts/AuthorizeGoogle.h"

#include "boot/Auth.h"
#include "boot/AuthAndroidV2.h"
#include "boot/accounts/AuthAndroidHelper.h"
#include "engine/localisation/Localisation.h"
#include "engine/services/GamePlatform.h"
#include "engine/text/Format.h"
#include "network/web/WebUrls.h"
#include "platform/android/AndroidNativeController.h"

namespace SocialPlatformAuthorizations {

REGISTER(AuthorizeGoogle)

using AndroidNativePlugins::AndroidNativeController;
using engine::GamePlatform;
using engine::Log;

bool AuthorizeGoogle::IsAvailable() const {
  return GamePlatform::Instance().IsAvailable();
}

bool AuthorizeGoogle::IsReadyToUse() const {
  return GamePlatform::Instance().User().has_value();
}

AuthBase& AuthorizeGoogle::Registration() const {
  return AuthAndroidV2::Instance();
}

// A first attempt with the user signed in and a code at hand leaves "S1|S3|S25|S26|"; one that has
// to sign in first has S2 in place of S3.
void AuthorizeGoogle::AddDebugAction(const char* code) {
  Log::Info(Format("[AuthorizeGoogle] AddDebugAction: {0}", code));
  _debug += std::string(code) + "|";
}

void AuthorizeGoogle::OfferPlayGames() {
  const auto term = [](const char* part) {
    return engine::Localisation::Translate(std::string("Popups/txtNativePopupWarningAboutPlayGames") + part);
  };
  const auto openPage = [](int id) {
    if (id == PLAY_GAMES_WARNING_POPUP_ID) {
      AndroidNativeController::Instance().PackagesManagerProxy().RedirectToPlayMarket(GOOGLE_PLAY_GAMES_PACKAGE_NAME);
    }
  };
  AndroidNativeController::Instance().NativeUIProxy().ShowInfoPopup(term("Title"), term("Desc"), term("Btn"),
                                                                    PLAY_GAMES_WARNING_POPUP_ID, openPage);
  Log::Error(Format("[AuthorizeGoogle] {0} is not installed!", GOOGLE_PLAY_GAMES_PACKAGE_NAME));
}

void AuthorizeGoogle::StartAuthorize() {
  // This comes before Begin, so that no waiting popup stays open and no timeout runs when there is
  // nothing to sign in with.
  if (!AndroidNativeController::Instance().PackagesManagerProxy().IsAppInstalled(GOOGLE_PLAY_GAMES_PACKAGE_NAME)) {
    OfferPlayGames();
    return;
  }
  GamePlatform::Instance().Initialise(true, nullptr);
  Begin(MAX_TIMEOUT);
  AddDebugAction("S1");
  if (IsReadyToUse()) {
    AddDebugAction("S3");
    OnAuthenticate(true);
  } else {
    AddDebugAction("S2");
    GamePlatform::Instance().Authenticate(Then(&AuthorizeGoogle::OnAuthenticate));
  }
}

void AuthorizeGoogle::OnAuthenticate(bool success) {
  if (!success) {
    AuthAndroidHelper::OnSignInFailed();
    ThrowError(_debug + " Authentication failed");
    return;
  }
  AuthAndroidHelper::OnUserChoosedLoginWithGP();
  AddDebugAction("S25");
  if (const std::string token = GamePlatform::Instance().ServerCode(); !token.empty()) {
    TryToConnect(token);
  } else {
    // A new sign-in gives a new one.
    AddDebugAction("E9");
    GamePlatform::Instance().Authenticate(Then(&AuthorizeGoogle::OnAnotherToken));
  }
}

// The result of the second sign-in is ignored, as the code alone decides. If it is empty again the
// attempt ends here, so there is no third sign-in.
void AuthorizeGoogle::OnAnotherToken(bool) {
  if (const std::string token = GamePlatform::Instance().ServerCode(); !token.empty()) {
    TryToConnect(token);
  } else {
    AddDebugAction("E10");
    ThrowError("Google another token is null or empty");
  }
}

// Both callers have made sure that the token isn't empty. The user is looked up anew, and without
// one the attempt ends in an error instead of a request that lacks the id.
void AuthorizeGoogle::TryToConnect(const std::string& token) {
  if (const std::optional<engine::PlatformUser> player = GamePlatform::Instance().User()) {
    AddDebugAction("S26");
    Connect(WebUrls::AUTH_CONNECT_GOOGLE(), {{"data[googleToken]", token}, {"data[playerId]", player->Id}});
  } else {
    AddDebugAction("E11");
    ThrowError("Player is null");
  }
}

void AuthorizeGoogle::OnAccountExists(const GameLogic::JSON::JSON_ConnectSocial& json) {
  // The player's own account needs no question: its registration is stored at once and the game
  // restarts, without a completion event. IsLocalUser relies on uinfo, which OnConnect has
  // checked.
  if (IsLocalUser(json)) {
    Log::Info("[AuthorizeGoogle] The same account came back");
    Override(json);
  } else {
    BaseAuthorizer::OnAccountExists(json);
  }
}

void AuthorizeGoogle::OnOverride() {
  AuthAndroidHelper::OnUserChoosedLoginWithGP();
}

void AuthorizeGoogle::OnOverrideRefused() {
  // The sign-out comes before the event, because a listener such as SocialConnectButton asks
  // IsReadyToUse when it hears of it and would otherwise still show the account as connected.
  SignOutForGood();
  ThrowOk();
}

void AuthorizeGoogle::OnConfirmDisconnectAccount() {
  Auth::SetIsGuest(true);
  AuthAndroidV2::Instance().Clear();
  SignOutForGood();
  RestartGame("Account disconnection!");
}

void AuthorizeGoogle::SignOutForGood() {
  GamePlatform::Instance().SignOut();
  AuthAndroidHelper::OnUserRejectedLoginWithGP();
}

}  // namespace SocialPlatformAuthorizations
