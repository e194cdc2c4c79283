#pragma once

#include <string>

#include "engine/core/Component.h"

namespace SocialPlatformAuthorizations {
class ISocialPlatformAuthorizer;
}

// Binds the player's account to the phone's own platform, or undoes it; shows which of the two is the case.
class SocialConnectButton : public engine::Component {
 public:
  void OnChangeUserClicked();

 protected:
  void OnEnabled() override;
  virtual SocialPlatformAuthorizations::ISocialPlatformAuthorizer& Authorizer() const;

 private:
  void OnConnectedHandler();
  void OnConnectionErrorHandler(const std::string& error);
  void ShowState();

  // Each may be missing.
  engine::Ref<engine::Object> _stateConnected;
  engine::Ref<engine::Object> _stateDisconnected;
  engine::Ref<engine::Object> _stateUnavailable;

  COMPONENT(SocialConnectButton, engine::Component)
  FIELDS(_stateConnected, _stateDisconnected, _stateUnavailable)
  METHODS(OnChangeUserClicked)
};

namespace GameUI {

// The same for Facebook.
class FacebookConnectButton : public SocialConnectButton {
 protected:
  SocialPlatformAuthorizations::ISocialPlatformAuthorizer& Authorizer() const override;

  COMPONENT(FacebookConnectButton, SocialConnectButton)
  FIELDS()
};

}  // namespace GameUI
