#pragma once

#include "boot/AuthAndroidDevice.h"
#include "foundation/Singleton.h"

// The log-in of devices with Google Play Games.
class AuthAndroidV2 : public AuthAndroidDevice, public Singleton<AuthAndroidV2> {
 public:
  AuthAndroidV2() : AuthAndroidDevice("android", "googleToken") { AuthBase::Read(); }

  // Of the silent sign-in. A secret.
  const std::string& GoogleToken() const { return _token; }
  void SetGoogleToken(std::string token) { _token = std::move(token); }
};
