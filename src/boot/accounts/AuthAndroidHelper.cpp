/*
 * Signs in at Google Play Games, or reports success at once when the settings hold an earlier
 * refusal. Whether the user is already known or has to authenticate first, TakeIdentity passes his
 * ID and token to AuthAndroidV2. Its error text then decides in OnIdentityTaken between ThrowOk
 * and ThrowError.
 */
#include "boot/accounts/AuthAndroidHelper.h"

#include "boot/AuthAndroidV2.h"
#include "engine/core/Log.h"
#include "engine/services/GamePlatform.h"
#include "engine/settings/Settings.h"

REGISTER(AuthAndroidHelper)

using engine::GamePlatform;
using engine::Log;
using engine::Settings;

namespace {
constexpr const char* HAS_USER_REJECTED_LOGIN_WITH_GP = "HasUserRejectedLoginWithGP";
}

bool AuthAndroidHelper::HasUserRejectedLoginWithGP() {
  return Settings::GetInt(HAS_USER_REJECTED_LOGIN_WITH_GP) == 1;
}
void AuthAndroidHelper::OnUserRejectedLoginWithGP() {
  Settings::SetInt(HAS_USER_REJECTED_LOGIN_WITH_GP, 1);
}
void AuthAndroidHelper::OnUserChoosedLoginWithGP() {
  Settings::Delete(HAS_USER_REJECTED_LOGIN_WITH_GP);
}
void AuthAndroidHelper::OnSignInFailed() {
  if (GamePlatform::Instance().IsRefusedByPlayer()) {
    OnUserRejectedLoginWithGP();
  }
}

void AuthAndroidHelper::AuthorizeLite() {
  // Starts the time limit, which ThrowOk and ThrowError switch off again.
  AuthHelperBase::AuthorizeLite();
  if (HasUserRejectedLoginWithGP()) {
    Log::Error("[AuthAndroidHelper.AuthorizeLite] User has rejected login with GP! Must be logged in as guest!");
    ThrowOk();
    return;
  }
  GamePlatform& platform = GamePlatform::Instance();
  platform.Initialise(true, nullptr);
  _debug += "S1|";
  if (platform.User()) {
    _debug += "S3|";
    OnIdentityTaken(TakeIdentity());
    return;
  }
  _debug += "S2|";
  // An answer that comes too late for this start still serves the next log-in.
  platform.Authenticate([self = engine::Ref<AuthAndroidHelper>(this), steps = _debug](bool success) {
    // The helper may be gone by now, so this part uses only static methods and a copy of the
    // steps; self is touched only after the check below.
    if (!success) {
      OnSignInFailed();
    }
    const std::string error = success ? TakeIdentity() : steps + " Authentication failed";
    if (self) {
      self->OnIdentityTaken(error);
    }
  });
}

std::string AuthAndroidHelper::TakeIdentity() {
  const std::optional<engine::PlatformUser> user = GamePlatform::Instance().User();
  if (!user) {
    return "PlayGamesLocalUser is null";
  }
  Log::Info("[AuthAndroid] Auth on" + user->Name);
  AuthAndroidHelper::OnUserChoosedLoginWithGP();
  // The ID is handed over before the token is checked, so it stays set even when the missing token
  // is reported as an error.
  AuthAndroidV2::Instance().SetPlayerId(user->Id);
  const std::string token = GamePlatform::Instance().ServerCode();
  if (token.empty()) {
    return "Google token is null or empty";
  }
  AuthAndroidV2::Instance().SetGoogleToken(token);
  return {};
}

void AuthAndroidHelper::OnIdentityTaken(const std::string& error) {
  if (error.empty()) {
    ThrowOk();
  } else {
    ThrowError(error);
  }
}

void AuthAndroidHelper::ThrowTimeout() {
  AuthHelperBase::ThrowTimeout();
  // The steps show how far the sign-in got: a limit that runs out during Authenticate gives
  // "S1|S2| Timeout".
  ThrowError(_debug + " Timeout");
}
