#pragma once

#include "boot/accounts/AuthHelperBase.h"

// Signs in at Google Play Games. A player who refused is not asked again until he binds an account there.
class AuthAndroidHelper : public AuthHelperBase {
 public:
  void AuthorizeLite() override;

  // Kept in the settings.
  static bool HasUserRejectedLoginWithGP();
  static void OnUserRejectedLoginWithGP();
  static void OnUserChoosedLoginWithGP();
  // A refusal, if it was the player who ended it; a bad network is none.
  static void OnSignInFailed();

 protected:
  void ThrowTimeout() override;

 private:
  // Gives the log-in what the platform knows of the player. Answers what is wrong, or nothing.
  static std::string TakeIdentity();
  void OnIdentityTaken(const std::string& error);

  std::string _debug;  // the steps taken so far

  COMPONENT(AuthAndroidHelper, AuthHelperBase)
  FIELDS()
};
