#pragma once

#include "boot/accounts/ISocialPlatformAuthorizer.h"
#include "foundation/Singleton.h"

namespace SocialPlatformAuthorizations {

// Huawei's devices log in with their account anyway: there is nothing to bind. The game itself doesn't use it.
class AuthorizeHuawei : public ISocialPlatformAuthorizer, public Singleton<AuthorizeHuawei> {
 public:
  bool IsReadyToUse() const override { return false; }
  void StartAuthorize() override {}
  void Disconnect() override {}
};

}  // namespace SocialPlatformAuthorizations
