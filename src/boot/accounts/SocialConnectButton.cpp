/*
 * Shows whether the account is bound and lets a click bind or unbind it. Everything goes through
 * Authorizer, which FacebookConnectButton overrides, so both buttons share the same steps. A click
 * either asks to disconnect or subscribes and starts an attempt, whose result comes back through
 * the two handlers and redraws the state.
 */
#include "boot/accounts/SocialConnectButton.h"

#include "boot/accounts/AuthorizerByButtonFactory.h"
#include "foundation/Listening.h"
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
  // Just one of the three conditions holds at a time. Connected wins even if the platform counts
  // as unavailable; availability only tells the other two apart.
  Vexil::Utils::ChangeGameObjectActiveState(_stateConnected, isConnected);
  Vexil::Utils::ChangeGameObjectActiveState(_stateDisconnected, !isConnected && Authorizer().IsAvailable());
  Vexil::Utils::ChangeGameObjectActiveState(_stateUnavailable, !isConnected && !Authorizer().IsAvailable());
}

void SocialConnectButton::OnChangeUserClicked() {
  if (Authorizer().IsReadyToUse()) {
    Authorizer().Disconnect();
  } else {
    // Subscribing comes before StartAuthorize, so that an attempt which ends within that call is
    // heard too.
    SetListening(true, Authorizer().OnCompletedEvent, this, &SocialConnectButton::OnConnectedHandler);
    SetListening(true, Authorizer().OnErrorEvent, this, &SocialConnectButton::OnConnectionErrorHandler);
    Authorizer().StartAuthorize();
  }
}

// It goes on listening: who is asked about another account, and refuses, is signed out again.
void SocialConnectButton::OnConnectedHandler() {
  SetListening(false, Authorizer().OnErrorEvent, this, &SocialConnectButton::OnConnectionErrorHandler);
  ShowState();
}

void SocialConnectButton::OnConnectionErrorHandler(const std::string&) {
  OnConnectedHandler();
  AuthorizerByButtonFactory::ShowFailure();
}

namespace GameUI {

REGISTER(FacebookConnectButton)

ISocialPlatformAuthorizer& FacebookConnectButton::Authorizer() const {
  return AuthorizerByButtonFactory::GetFacebook();
}

}  // namespace GameUI
