#include "network/web/Ajax.h"

#include <random>

#include "boot/CustomSceneManager.h"
#include "data/ErrorInfo.h"
#include "engine/json/Node.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "network/web/DataCacheManager.h"
#include "network/web/Deployment.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

REGISTER(Ajax)

using engine::Log;
using enum ErrorInfo::CODE;

namespace {

// In the middle of much traffic, the last answer has to do.
constexpr int ALONE_ATTEMPTS = 10;
// Only answers shorter than this are searched for a code that concerns the client itself.
constexpr std::size_t LONGEST_CODE_ANSWER = 500;
constexpr int OLDEST_SDK_WITH_NEW_ROOTS = 23;

// Knows the server by its key where the device lacks the root of its certificate.
class AcceptAllCertificatesSignedWithASpecificKeyPublicKey : public engine::CertificateHandler {
 public:
  bool Validate(const std::string& certificate, bool base) override {
    try {
      return base || engine::PublicKeyHex(certificate) == _publicKey;
    } catch (const engine::ParseError&) {
      return false;
    }
  }

 private:
  const std::string _publicKey = Deployment::Current().WebServerKey;
};

std::shared_ptr<engine::HttpRequest> GetWebRequest(const std::string& url, const engine::HttpForm& form) {
  const std::shared_ptr<engine::HttpRequest> request =
      form.empty() ? engine::Http::Get(url) : engine::Http::PostForm(url, form);
  if (Vexil::Utils::GetSDKInt() < OLDEST_SDK_WITH_NEW_ROOTS) {
    request->SetCertificateHandler(std::make_shared<AcceptAllCertificatesSignedWithASpecificKeyPublicKey>());
    Log::Info("Add certificateHandler");
  }
  return request;
}

// The same for all attempts of a request, so that a server can tell them from another request for the same.
std::string NewKey() {
  static const std::string RUN = [] {
    std::random_device random;
    return Format("{0}-{1}", random(), random());
  }();
  static int count = 0;
  return Format("{0}-{1}", RUN, ++count);
}

// What may stand in a log: neither the server nor the parameters.
std::string PathOf(const std::string& url) {
  const std::size_t server = url.find("://");
  const std::size_t path = url.find('/', server == std::string::npos ? 0 : server + 3);
  return path == std::string::npos ? std::string() : url.substr(path + 1, url.find('&', path) - path - 1);
}

std::string KeyOf(const AjaxRequest& request) {
  std::string key = request.Url();
  for (const auto& [name, value] : request.Form()) {
    key += "\n" + engine::PercentEncode(name) + "=" + engine::PercentEncode(value);
  }
  return key;
}

ErrorInfo::CODE CodeIn(const std::string& answer) {
  if (answer.empty()) {
    return TRY_AGAIN;
  }
  if (answer.size() < LONGEST_CODE_ANSWER && answer.find("error") != std::string::npos) {
    try {
      const engine::JsonNode json = engine::JsonNode::Parse(answer);
      if (json.IsObject() && json.Has("error")) {
        return static_cast<ErrorInfo::CODE>(json["error"].ToInt());
      }
    } catch (const engine::Error&) {
      // The caller decides what it is.
    }
  }
  return NONE;
}

// An answer that doesn't tell its length may be cut without an error. What follows the end of a whole one does no harm.
bool IsCut(std::string_view answer) {
  const std::size_t start = answer.find_first_not_of(" \t\r\n");
  if (start == std::string_view::npos || (answer[start] != '{' && answer[start] != '[')) {
    return false;
  }
  int open = 0;
  bool isInText = false;
  for (std::size_t i = start; i < answer.size(); ++i) {
    const char c = answer[i];
    if (isInText) {
      i += c == '\\' ? 1 : 0;
      isInText = c != '"';
    } else if (c == '"') {
      isInText = true;
    } else if (c == '{' || c == '[') {
      ++open;
    } else if ((c == '}' || c == ']') && --open == 0) {
      return false;
    }
  }
  return true;
}

// The server knows nobody by what the request says. All other errors may come from a proxy, a firewall or a gateway on
// the way to it, or mean that too many ask at once.
bool IsNoToAsker(int status) {
  constexpr int UNAUTHORIZED = 401;
  constexpr int GONE = 410;
  return status == UNAUTHORIZED || status == GONE;
}

// A message would cover a fight, and the next scene would close it, and the game with it.
bool IsAwayFromBattle() {
  const std::string& scene = CustomSceneManager::CurrentScene().Name();
  return scene.empty() || scene == SceneNames::Menu || scene.starts_with("FirstLoading");
}

}  // namespace

void Ajax::OnStarted() {
  DataCacheManager::Instance().Init();
}

AjaxRequestPtr Ajax::GetRequest(std::string url, std::any tag, engine::HttpForm form) {
  const auto request = std::make_shared<AjaxRequest>(std::move(url), std::move(tag), std::move(form));
  request->_key = NewKey();
  return request;
}
AjaxRequestPtr Ajax::GetRequest(std::string url, engine::HttpForm form) {
  return GetRequest(std::move(url), {}, std::move(form));
}

AjaxRequestPtr Ajax::Request(const AjaxRequestPtr& request) {
  Ajax& ajax = Instance();
  const auto [pending, isNew] = ajax._requestsList.emplace(KeyOf(*request), request);
  if (!isNew) {
    Log::Info("[Ajax] Request exists: " + PathOf(request->Url()));
    return pending->second;
  }
  ++ajax._sentCount;
  ajax.StartRoutine(ajax.Load(request));
  return request;
}

void Ajax::RequestAlone(std::string url, std::function<void(const std::string&)> onEnd) {
  Instance().StartRoutine(Instance().AskAlone(std::move(url), std::move(onEnd), ALONE_ATTEMPTS));
}

engine::Routine Ajax::AskAlone(std::string url, std::function<void(const std::string&)> onEnd, int attemptsLeft) {
  const auto isQuiet = [this] { return _requestsList.empty(); };
  ++_waitingAlone;
  co_await engine::Until(isQuiet);
  --_waitingAlone;
  const auto onAnswer = [=, this, sent = _sentCount + 1](const std::string& text, AjaxRequest&) {
    if (sent == _sentCount || attemptsLeft == 1) {
      onEnd(text);
    } else {
      StartRoutine(AskAlone(url, onEnd, attemptsLeft - 1));
    }
  };
  const AjaxRequestPtr request = GetRequest(url);
  // Or a later attempt would be told what was true at the first one.
  request->_key.clear();
  request->OnComplete.Add(this, "alone", onAnswer);
  request->OnFail.Add(this, "alone", [onAnswer](const std::string&, AjaxRequest& failed) { onAnswer({}, failed); });
  Request(request);
}

bool Ajax::Complete() {
  return !HasInstance() || (Instance()._requestsList.empty() && Instance()._waitingAlone == 0);
}

bool Ajax::IsTryingAgain() {
  return HasInstance() && std::ranges::any_of(Instance()._requestsList,
                                              [](const auto& pending) { return pending.second->_attempt > 0; });
}

void Ajax::CancelAll() {
  if (HasInstance()) {
    Ajax& ajax = Instance();
    ajax.StopAllRoutines();
    ajax._waitingAlone = 0;
    for (const auto& [key, request] : std::exchange(ajax._requestsList, {})) {
      request->_www->Release();
    }
  }
}

engine::Routine Ajax::Load(AjaxRequestPtr request) {
  const std::shared_ptr<engine::HttpRequest> www = GetWebRequest(request->Url(), request->Form());
  if (!request->_key.empty()) {
    www->AddHeader("Idempotency-Key", request->_key);
  }
  request->_www = www;
  www->Send();
  co_await www;
  if (!www->Error().empty()) {
    Fail(request, www->Error(), IsNoToAsker(www->Status()));
    co_return;
  }
  if (IsCut(www->Body())) {
    Fail(request, "the answer is cut", false);
    co_return;
  }
  switch (CodeIn(www->Body())) {
    case SERVER_MAINTENANCE:
      // Stays pending, so that it isn't asked again.
      if (!IsAwayFromBattle()) {
        co_await engine::Until(&IsAwayFromBattle);
        StartRoutine(Load(request));  // it may be over by then
        break;
      }
      TellOfMaintenance();
      break;
    case TRY_AGAIN:
      Fail(request, {}, false);
      break;
    default:
      Forget(*request);
      request->OnComplete(www->Body(), *request);
  }
}

void Ajax::TellOfMaintenance() {
  Log::Error("[Ajax] The server is closed for maintenance");
  const auto close = [](const std::string&, const std::any&) {
    CustomSceneManager::Instance().CloseTheGame("ErrorInfo.CODE.SERVER_MAINTENANCE");
  };
  const engine::Ref<GameUI::PopupManager> popups = GameUI::PopupManager::Instance();
  if (const auto popup = popups ? popups->ShowErrorPopup() : nullptr) {
    popup->FillWithLocalization("Error!", "ErrorsInfoDescr/" + ErrorInfoHelper::GetLocalizationTerm(SERVER_MAINTENANCE),
                                "Gui/btnOk", false);
    popup->AddDestroyEventListener(close);
  } else {
    close({}, {});
  }
}

engine::Routine Ajax::TryAgain(AjaxRequestPtr request) {
  co_await engine::Seconds(ERROR_WAIT_SEC);
  ++request->_attempt;
  StartRoutine(Load(request));
}

void Ajax::Fail(const AjaxRequestPtr& request, const std::string& error, bool isNoToAsker) {
  Log::Warning(Format("[Ajax] {0} failed, attempt {1}: {2}", PathOf(request->Url()), request->_attempt + 1,
                      error.empty() ? "no answer to work with" : error));
  request->_isAskerUnknown &= isNoToAsker;
  if (request->_attempt < ERROR_ATTEMPT) {
    StartRoutine(TryAgain(request));
  } else {
    Forget(*request);
    request->OnFail("Max attemt", *request);
  }
  request->OnError(error, *request);
}

void Ajax::Forget(const AjaxRequest& request) {
  _requestsList.erase(KeyOf(request));
}

std::string Ajax::DecodeUtf(std::string_view text) {
  return engine::DecodeEscapes(text);
}
