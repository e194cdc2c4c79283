#pragma once

#include "boot/accounts/BaseAuthorizer.h"
#include "foundation/ComponentSingleton.h"

namespace SocialPlatformAuthorizations {

// Binds the account to the player's identity at Google Play Games.
class AuthorizeGoogle : public ComponentSingleton<AuthorizeGoogle, BaseAuthorizer> {
 public:
  static constexpr const char* GOOGLE_PLAY_GAMES_PACKAGE_NAME = "com.google.android.play.games";
  static constexpr int PLAY_GAMES_WARNING_POPUP_ID = 195;
  static constexpr float MAX_TIMEOUT = 60;

  bool IsAvailable() const override;
  bool IsReadyToUse() const override;
  // On a device without Play Games it only offers the store's page, and no event is raised.
  void StartAuthorize() override;
  // Signs out of the platform, and never signs in silently again until the player binds an account.
  static void SignOutForGood();

 protected:
  AuthBase& Registration() const override;
  void OnAccountExists(const GameLogic::JSON::JSON_ConnectSocial& json) override;
  void OnOverride() override;
  void OnOverrideRefused() override;
  void OnConfirmDisconnectAccount() override;

 private:
  static void OfferPlayGames();
  void OnAuthenticate(bool success);
  void OnAnotherToken(bool success);
  void TryToConnect(const std::string& token);
  void AddDebugAction(const char* code);

  COMPONENT(AuthorizeGoogle, engine::Component)
  FIELDS()
};

}  // namespace SocialPlatformAuthorizations
