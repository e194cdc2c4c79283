/*
 * Runs the log-in from the choice of a platform to one of the two events. Check starts the
 * platform's own log-in, whose OnInitialized leads to RequestAuth, which posts the device's data.
 * OnCheck then has Accept take over the answer, while a failed request goes through OnRequestFail
 * back to Check. All state is static, so there is one log-in for the whole process, and
 * _currentAuth must be set before the later steps run.
 */
#include "boot/Auth.h"

#include "boot/AuthAndroidV2.h"
#include "boot/AuthHuawei.h"
#include "boot/AuthIos.h"
#include "data/json/Auth.h"
#include "engine/core/App.h"
#include "engine/json/Json.h"
#include "engine/text/Encoding.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/web/Ajax.h"
#include "network/web/Deployment.h"
#include "network/web/WebUrls.h"

using engine::Log;
using enum ErrorInfo::CODE;

namespace {

// Carries the error code out of Accept, so that OnCheck can pass on the exact reason.
class AuthException : public engine::Error {
 public:
  explicit AuthException(ErrorInfo::CODE code, const std::string& message = {}) : Error(message), Code(code) {}
  const char* TypeName() const override { return "AuthException"; }
  const ErrorInfo::CODE Code;
};

AuthBase& PlatformAuth() {
  // The system is asked first: the store only decides between the two log-ins outside iOS.
  if (engine::App::Platform() == engine::DeviceSystem::Ios) {
    return AuthIos::Instance();
  }
  if (Deployment::Current().Store == AppStore::Huawei) {
    return AuthHuawei::Instance();
  }
  return AuthAndroidV2::Instance();
}

}  // namespace

void Auth::Check() {
  _currentAuth = PlatformAuth();
  // Check runs again after each failed request, so the old handler goes first; a doubled one would
  // send the form twice.
  _currentAuth->OnInitialized.Remove(&Auth::RequestAuth);
  _currentAuth->OnInitialized.Add(&Auth::RequestAuth);
  _currentAuth->Initialize();
}

bool Auth::IsRegistered() {
  // Asks the platform directly, so it works before the first Check has set _currentAuth.
  return PlatformAuth().IsRegistered();
}

void Auth::Clear() {
  if (_currentAuth) {
    _currentAuth->Clear();
  } else {
    Log::Error("[Auth] Clear Instance.currentAuth is null");
  }
}

void Auth::RequestAuth(const std::string& url, const DeviceInfo& info) {
  // One initialisation sends one request; only the next Check listens again.
  _currentAuth->OnInitialized.Remove(&Auth::RequestAuth);
  engine::HttpForm form;
  for (const auto& [name, value] : info) {
    // The server receives the fields as one array: "did" is sent as "data[did]".
    form.emplace_back("data[" + name + "]", value);
  }
  const AjaxRequestPtr request = Ajax::GetRequest(url, std::move(form));
  request->OnComplete.Add(&Auth::OnCheck);
  request->OnFail.Add(&Auth::OnRequestFail);
  Ajax::Request(request);
}

void Auth::OnCheck(const std::string& answer, AjaxRequest&) {
  // Stays in force when something other than an AuthException is thrown.
  ErrorInfo::CODE code = SERVER_UNKNOWN_ERROR;
  const auto report = [](const std::exception& error) {
    ExceptionAnalytic::Instance().AddException(std::string("[Auth] Catch: ") + error.what());
  };
  try {
    // This handler order matters: AuthException is also a std::exception, and the general handler
    // placed first would lose its code.
    code = Accept(answer);
  } catch (const AuthException& error) {
    report(error);
    code = error.Code;
  } catch (const std::exception& error) {
    report(error);
  }
  // The events are raised outside the try block, so an exception from a listener isn't taken for a
  // bad answer.
  if (code == NONE) {
    OnValid();
  } else {
    OnAuthError(code);
  }
}

ErrorInfo::CODE Auth::Accept(const std::string& answer) {
  const auto json = engine::Json::Read<GameLogic::JSON::JSON_Auth>(answer);
  if (!json || !json->result) {
    throw AuthException(SYSTEM_ERROR, "[Auth] result is null or false");
  }
  // What follows reckons with the server's clock, and the phone's may be wrong.
  if (json->st != 0) {
    UnixTime::SetTimeDifferenceWithPHP(json->st);
  }
  _isIPV6 = json->ipv6;
  _isGuest = json->ig;
  // Comes before the checks of servers and session, so an outdated game is told to update even if
  // the answer lacks them. The clock and the two flags are already set by then.
  if (!IsLastVersion(json->v)) {
    return NEED_UPDATE;
  }
  if (json->srvs.empty()) {
    throw AuthException(SYSTEM_ERROR, "[Auth] srvs is null or empty");
  }
  Vexil::Network::Config::ServerConfigManager::Instance().Update(json->srvs, WebUrls::CurrentRegion());
  // The platform sees the answer before the session is checked, so also when the server refuses
  // the player.
  _currentAuth->OnRequest(*json);
  // A session needs both an ID and a key. Without them the server's own error number is used as
  // the code, and if that is 0, the unknown error.
  if (json->user_id == 0 || json->key.empty()) {
    throw json->error != 0 ? AuthException(static_cast<ErrorInfo::CODE>(json->error), "Server error")
                           : AuthException(SERVER_UNKNOWN_ERROR);
  }
  SetSession(json->user_id, json->key);
  // In an address, a server would read some of its letters as others, or as the end of the key.
  WebUrls::SetSessionKey(Format("jexid={0}&jexkey={1}", json->user_id, engine::PercentEncode(json->key)));
  return NONE;
}

bool Auth::IsLastVersion(const std::string& version) {
  if (version.empty()) {
    Log::Error("Unkown server version");
    // An answer without a version lets the player in rather than demanding an update.
    return true;
  }
  // Equal counts as current, and so does a game newer than the server's version: 1.5 passes
  // against 1.4, but 1.4 against 1.5 must update.
  return Vexil::Utils::CompareVersion(version, engine::App::Version()) < 1;
}

void Auth::OnAuthError(ErrorInfo::CODE code) {
  Log::Error("[Auth] OnAuthError code: " + NameOf(code));
  OnError(code);
}

// Only a server that says again and again that it doesn't know the registration is asked for a new one. It is all that
// a guest has, and stays through any other trouble.
void Auth::OnRequestFail(const std::string& error, AjaxRequest& request) {
  Log::Error("[Auth] OnRequestFail: " + error);
  if (request.IsAskerUnknown()) {
    // Must come before Check, which would otherwise log in again with the registration that the
    // server doesn't know.
    _currentAuth->Clear();
  }
  // Starts over from the platform's log-in, without raising OnError and without a limit on the
  // attempts.
  Check();
}
