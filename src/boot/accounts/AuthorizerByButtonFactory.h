#pragma once

#include "boot/accounts/ISocialPlatformAuthorizer.h"

// The bindings that the interface offers.
class AuthorizerByButtonFactory {
 public:
  // Of the phone's own platform.
  static SocialPlatformAuthorizations::ISocialPlatformAuthorizer& Get();
  static SocialPlatformAuthorizations::ISocialPlatformAuthorizer& GetFacebook();
};
