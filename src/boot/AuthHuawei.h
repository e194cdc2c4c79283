/*
 * Logs in as type "hw" and reads the stored registration when made; the access token isn't among
 * the texts that AuthBase saves.
 */
#pragma once

#include "boot/AuthAndroidDevice.h"
#include "foundation/Singleton.h"

// The log-in of devices with Huawei accounts.
class AuthHuawei : public AuthAndroidDevice, public Singleton<AuthHuawei> {
 public:
  AuthHuawei() : AuthAndroidDevice("hw", "hwToken") { AuthBase::Read(); }

  const std::string& AccessToken() const { return _token; }
  void SetAccessToken(std::string token) { _token = std::move(token); }
};
