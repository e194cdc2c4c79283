#pragma once

#include "boot/accounts/ISocialPlatformAuthorizer.h"

// The bindings that the interface offers.
class AuthorizerByButtonFactory {
 public:
  // Of the phone's own platform.
  static SocialPlatformAuthorizations::ISocialPlatformAuthorizer& Get();
  static SocialPlatformAuthorizations::ISocialPlatformAuthorizer& GetFacebook();
  // Tells the player that a binding which he had asked for has failed; why is for the log.
  static void ShowFailure();
};
