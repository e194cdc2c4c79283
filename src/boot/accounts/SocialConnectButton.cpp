#include "boot/accounts/SocialConnectButton.h"

#include "boot/accounts/AuthorizerByButtonFactory.h"
#include "foundation/Utils.h"

REGISTER(SocialConnectButton)

using SocialPlatformAuthorizations::ISocialPlatformAuthorizer;

ISocialPlatformAuthorizer& SocialConnectButton::Authorizer() const {
  return AuthorizerByButtonFactory::Get();
}

void SocialConnectButton::OnEnabled() {
  ShowState();
}

void SocialConnectButton::ShowState() {
  const bool isConnected = Authorizer().IsReadyToUse();
  Vexil::Utils::ChangeGameObjectActiveState(_stateConnected, isConnected);
  Vexil::Utils::ChangeGameObjectActiveState(_stateDisconnected, !isConnected && Authorizer().IsAvailable());
  Vexil::Utils::ChangeGameObjectActiveState(_stateUnavailable, !isConnected && !Authorizer().IsAvailable());
}

void SocialConnectButton::OnChangeUserClicked() {
  if (Authorizer().IsReadyToUse()) {
    Authorizer().Disconnect();
  } else {
    Listen(true);
    Authorizer().StartAuthorize();
  }
}

void SocialConnectButton::OnConnectedHandler() {
  Listen(false);
  ShowState();
}

void SocialConnectButton::OnConnectionErrorHandler(const std::string&) {
  OnConnectedHandler();
  AuthorizerByButtonFactory::ShowFailure();
}

void SocialConnectButton::Listen(bool on) {
  ISocialPlatformAuthorizer& authorizer = Authorizer();
  authorizer.OnCompletedEvent.Remove(this, &SocialConnectButton::OnConnectedHandler);
  authorizer.OnErrorEvent.Remove(this, &SocialConnectButton::OnConnectionErrorHandler);
  if (on) {
    authorizer.OnCompletedEvent.Add(this, &SocialConnectButton::OnConnectedHandler);
    authorizer.OnErrorEvent.Add(this, &SocialConnectButton::OnConnectionErrorHandler);
  }
}

namespace GameUI {

REGISTER(FacebookConnectButton)

ISocialPlatformAuthorizer& FacebookConnectButton::Authorizer() const {
  return AuthorizerByButtonFactory::GetFacebook();
}

}  // namespace GameUI
