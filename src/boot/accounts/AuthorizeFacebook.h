#pragma once

#include <optional>

#include "boot/accounts/BaseAuthorizer.h"
#include "foundation/ComponentSingleton.h"
#include "platform/social_platforms/FacebookWrapper.h"

namespace SocialPlatformAuthorizations {

// Binds the account to the player's identity at Facebook, and invites friends from there.
class AuthorizeFacebook : public ComponentSingleton<AuthorizeFacebook, BaseAuthorizer> {
 public:
  // Time enough to type a password.
  static constexpr float MAX_TIMEOUT = 300;

  bool IsAvailable() const override { return FacebookWrapper::IsAvailable(); }
  bool IsReadyToUse() const override { return FacebookWrapper::IsInitialized() && FacebookWrapper::IsLoggedIn(); }
  void StartAuthorize() override;
  void InviteFriendsToGame(const std::string& message);

 protected:
  AuthBase& Registration() const override;
  void OnAccountExists(const GameLogic::JSON::JSON_ConnectSocial& json) override;
  void OnOverrideRefused() override;
  void OnConfirmDisconnectAccount() override;

 private:
  void OnInitialized();
  void OnLoggedIn(const std::optional<FacebookWrapper::AccessTokenData>& token);
  void DisconnectAccount();

  COMPONENT(AuthorizeFacebook, engine::Component)
  FIELDS()
};

}  // namespace SocialPlatformAuthorizations
