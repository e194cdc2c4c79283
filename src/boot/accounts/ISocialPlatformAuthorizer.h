#pragma once

#include <string>

#include "engine/core/Event.h"

namespace SocialPlatformAuthorizations {

// Binds the player's account to his identity at a platform, so that he finds it again on another device.
class ISocialPlatformAuthorizer {
 public:
  virtual ~ISocialPlatformAuthorizer() = default;

  // The device knows the platform, so that a player may try.
  virtual bool IsAvailable() const { return true; }
  // The player is signed in at the platform.
  virtual bool IsReadyToUse() const = 0;
  // The binding ended without an error. The player may still be asked whether to go on with another account; if he
  // doesn't, it comes once more.
  engine::Event<> OnCompletedEvent;
  engine::Event<const std::string&> OnErrorEvent;
  virtual void StartAuthorize() = 0;
  // Undoes the binding, if the player agrees when asked.
  virtual void Disconnect() = 0;
};

}  // namespace SocialPlatformAuthorizations
