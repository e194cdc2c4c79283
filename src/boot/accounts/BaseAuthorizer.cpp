/*
 * Runs an attempt at binding an account, from the waiting popup to the event or restart that ends
 * it. Begin opens the attempt, the derived class obtains an identity and hands it to Connect, and
 * OnConnect sorts the server's answer into an existing account, a success or a refusal. ThrowOk,
 * ThrowError and a restart of the game all go through EndWaiting, so _isInProgress is false before
 * a listener hears of the end, and late answers are dropped by testing that flag.
 */
#include "boot/accounts/BaseAuthorizer.h"

#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "data/json/Auth.h"
#include "engine/core/Time.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"

namespace SocialPlatformAuthorizations {

using engine::Log;
using GameLogic::JSON::JSON_ConnectSocial;
using GameUI::PopupManager;

bool BaseAuthorizer::IsInProgress() const {
  return _isInProgress;
}

void BaseAuthorizer::Begin(float maxSeconds) {
  // A second Begin during an attempt only renews the deadline and a popup that is gone; the
  // exchange keeps it from subscribing to OnRestart twice.
  if (!std::exchange(_isInProgress, true)) {
    CustomSceneManager::OnRestart.Add(this, &BaseAuthorizer::EndWaiting);
  }
  if (!_waitingPopup || _waitingPopup->IsDestroyed()) {
    _waitingPopup = PopupManager::Instance()->ShowPopup(GameUI::PopupType::WaitingPopup);
  }
  // With Google's 60 seconds, an attempt begun at 100 fails in the first frame whose time is 160
  // or more, unless it has ended by then.
  _timeoutThowError = engine::Time::RealNow() + maxSeconds;
}

// It may run twice for one attempt, since OnConnect calls it before OnAccountExists comes to
// ThrowOk; the second time there is no popup left to destroy.
void BaseAuthorizer::EndWaiting() {
  _isInProgress = false;
  CustomSceneManager::OnRestart.Remove(this, &BaseAuthorizer::EndWaiting);
  if (const engine::Ref<GameUI::PopupInfo> popup = std::exchange(_waitingPopup, nullptr)) {
    popup->Destroy();
  }
}

void BaseAuthorizer::ThrowOk() {
  EndWaiting();
  OnCompletedEvent();
}

void BaseAuthorizer::ThrowError(const std::string& message) {
  Log::Error(Format("[{0}] ThrowError message: {1}", Class().Name(), message));
  EndWaiting();
  OnErrorEvent(message);
}

void BaseAuthorizer::OnFrame() {
  if (IsInProgress() && engine::Time::RealNow() >= _timeoutThowError) {
    ThrowError(_debug + " Timeout");
  }
}

void BaseAuthorizer::Connect(const std::string& url, engine::HttpForm identity) {
  const AjaxRequestPtr request = Ajax::GetRequest(url, std::move(identity));
  request->OnComplete.Add(this, &BaseAuthorizer::OnConnect);
  request->OnFail.Add(this, &BaseAuthorizer::OnConnectFailed);
  Ajax::Request(request);
}

void BaseAuthorizer::OnConnectFailed(const std::string& error, AjaxRequest&) {
  if (IsInProgress()) {
    ThrowError(error);
  }
}

void BaseAuthorizer::OnConnect(const std::string& answer, AjaxRequest&) {
  if (!IsInProgress()) {
    return;
  }
  std::optional<JSON_ConnectSocial> json;
  engine::Guarded([&] { json = engine::Json::Read<JSON_ConnectSocial>(answer); });
  if (!json) {
    ThrowError("Response is null");
  } else if (json->uinfo && !json->uinfo->un.empty() && json->reg && !json->reg->reguid.empty()) {
    // This case is tested before result, so an answer with a named user and a registration counts
    // as an existing account whatever its result says.
    EndWaiting();
    OnAccountExists(*json);
  } else if (json->result) {
    Auth::SetIsGuest(false);
    // It runs before ThrowOk, so that what it stores, such as Game Center's login type, is in
    // place when listeners ask IsReadyToUse.
    OnConnected();
    ThrowOk();
  } else {
    ThrowError(Format("The server refused to bind the account. Code={0}", json->code));
  }
}

bool BaseAuthorizer::IsLocalUser(const JSON_ConnectSocial& json) {
  return std::int64_t{json.uinfo->u_id} == LocalUser::UserID();
}

void BaseAuthorizer::OnAccountExists(const JSON_ConnectSocial& json) {
  AskToOverride(json);
  ThrowOk();
}

void BaseAuthorizer::AskToOverride(const JSON_ConnectSocial& json) {
  // The component may be gone when the player answers, hence the test of the Ref. An answer with a
  // value means yes and must hold a JSON_ConnectSocial, or any_cast throws; an empty one means no.
  const auto onAnswered = [self = engine::Ref<BaseAuthorizer>(this)](const std::any& agreed) {
    if (!self) {
      return;
    }
    if (agreed.has_value()) {
      self->Override(std::any_cast<const JSON_ConnectSocial&>(agreed));
    } else {
      self->OnOverrideRefused();
    }
  };
  PopupManager::Instance()->ShowConnectSwitchAccountPopup(json.uinfo->un, json.uinfo->lvl, onAnswered, json);
}

void BaseAuthorizer::Override(const JSON_ConnectSocial& json) {
  AuthBase& registration = Registration();
  registration.SetRegistration(json.reg->reguid, json.reg->regtoken);
  OnOverride();
  // Saved after SetRegistration and before the restart, so that the game starts anew with the
  // other account.
  registration.Save();
  RestartGame("Override account!");
}

void BaseAuthorizer::Disconnect() {
  PopupManager::Instance()->ShowDisconnectAccountPopup([self = engine::Ref<BaseAuthorizer>(this)] {
    if (self) {
      self->OnConfirmDisconnectAccount();
    }
  });
}

void BaseAuthorizer::RestartGame(const char* why) const {
  CustomSceneManager::Instance().RestartGame(false, Format("{0}. {1}", Class().Name(), why));
}

}  // namespace SocialPlatformAuthorizations
