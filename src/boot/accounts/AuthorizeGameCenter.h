#pragma once

#include <optional>

#include "boot/accounts/BaseAuthorizer.h"
#include "engine/services/GamePlatform.h"
#include "foundation/ComponentSingleton.h"

namespace SocialPlatformAuthorizations {

// Binds the account to the player's identity at Game Center, which vouches for it with a signature.
// The game itself doesn't use it: AuthorizerByButtonFactory gives AuthorizeGoogle.
class AuthorizeGameCenter : public ComponentSingleton<AuthorizeGameCenter, BaseAuthorizer> {
 public:
  static constexpr float MAX_TIMEOUT = 300;
  static constexpr int MAX_SIGNATURE_ATTEMPTS = 5;
  static constexpr float SIGNATURE_PAUSE_SEC = 2;

  bool IsReadyToUse() const override;
  void StartAuthorize() override;

 protected:
  AuthBase& Registration() const override;
  void OnConnected() override;
  void OnOverride() override { OnConnected(); }
  void OnOverrideRefused() override { RestartGame("Cancel account overriding!"); }
  void OnConfirmDisconnectAccount() override;

 private:
  void OnAuthFinished(bool success);
  void RequestSignature();
  void OnSignature(std::optional<engine::IdentitySignature> signature);

  int _signatureAttempts = 0;

  COMPONENT(AuthorizeGameCenter, engine::Component)
  FIELDS()
  METHODS(RequestSignature)
};

}  // namespace SocialPlatformAuthorizations
