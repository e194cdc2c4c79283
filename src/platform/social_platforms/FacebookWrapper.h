#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/services/SocialNetwork.h"
#include "foundation/ComponentSingleton.h"

// The player's session at Facebook.
class FacebookWrapper : public ComponentSingleton<FacebookWrapper> {
 public:
  using AccessTokenData = engine::SocialToken;
  using TokenHandler = std::function<void(const std::optional<AccessTokenData>&)>;

  static bool IsAvailable() { return Network().IsAvailable(); }
  static bool IsInitialized() { return Network().IsInitialised(); }
  static bool IsLoggedIn() { return Network().IsLoggedIn(); }
  static std::optional<AccessTokenData> CurrentAccessToken() { return Network().Token(); }

  // Each answers its handler in any case, and tells whether the network was asked.

  // Whether it worked tells IsInitialized.
  bool Init(std::function<void()> callback = nullptr);
  // None when the player refuses.
  bool LogIn(TokenHandler callback);
  bool LogOut();
  // Invites friends to the game. The handler gets the network's own text; none when nobody is logged in.
  bool AppRequest(const std::string& message, std::function<void(const std::optional<std::string>&)> callback);

 protected:
  void OnPaused(bool isPaused) override;

 private:
  static engine::SocialNetwork& Network() { return engine::SocialNetwork::Instance(); }
  static void LogActivateApp();

  COMPONENT(FacebookWrapper, engine::Component)
  FIELDS()
};
