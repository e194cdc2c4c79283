#pragma once

#include <any>

#include "boot/accounts/ISocialPlatformAuthorizer.h"
#include "engine/core/Component.h"
#include "engine/http/Http.h"

class AjaxRequest;
class AuthBase;
namespace GameLogic::JSON {
struct JSON_ConnectSocial;
}
namespace GameUI {
class PopupInfo;
}

namespace SocialPlatformAuthorizations {

// What all bindings have in common: the player waits while the platform tells who he is and the web server binds the
// account. If another account is bound to that identity already, the player can go on with that one: the game then
// starts anew.
class BaseAuthorizer : public engine::Component, public ISocialPlatformAuthorizer {
 public:
  void Disconnect() override;

 protected:
  // The attempt fails after so many seconds.
  void Begin(float maxSeconds);
  // It outlasts a change of scene, but not a restart of the game.
  bool IsInProgress() const;
  void ThrowOk();
  void ThrowError(const std::string& message);

  // Calls the method with the platform's answer, unless the attempt is over by then.
  template <class T, class... Args>
  auto Then(void (T::*method)(Args...)) {
    return [self = engine::Ref<T>(static_cast<T*>(this)), method](Args... args) {
      if (self && self->IsInProgress()) {
        ((*self).*method)(args...);
      }
    };
  }
  // Sends the identity to the web server.
  void Connect(const std::string& url, engine::HttpForm identity);
  // "AuthorizeGoogle. Override account!"
  void RestartGame(const char* why) const;

  // Where the registration of the account is kept.
  virtual AuthBase& Registration() const = 0;
  virtual void OnConnected() {}
  // The identity belongs to another account, or to this very one.
  virtual void OnAccountExists(const GameLogic::JSON::JSON_ConnectSocial& json);
  // The player goes on with the other account, or doesn't.
  virtual void OnOverride() {}
  virtual void OnOverrideRefused() = 0;
  virtual void OnConfirmDisconnectAccount() = 0;

  static bool IsLocalUser(const GameLogic::JSON::JSON_ConnectSocial& json);
  void AskToOverride(const GameLogic::JSON::JSON_ConnectSocial& json);
  void Override(const GameLogic::JSON::JSON_ConnectSocial& json);

  void OnFrame() override;

  // The steps taken so far, of all attempts, for those who look into a failure.
  std::string _debug;

 private:
  void OnConnect(const std::string& answer, AjaxRequest& request);
  void OnConnectFailed(const std::string& error, AjaxRequest& request);
  void EndWaiting();

  bool _isInProgress = false;
  engine::Ref<GameUI::PopupInfo> _waitingPopup;  // a change of scene takes it away
  float _timeoutThowError = 0;
};

}  // namespace SocialPlatformAuthorizations
