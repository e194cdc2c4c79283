#pragma once

#include <functional>
#include <map>
#include <type_traits>

#include "foundation/ComponentSingleton.h"
#include "network/web/AjaxRequest.h"

// The way to the web server. A failed request is tried again a few times; an answer goes to the caller as it is, apart
// from the two that concern nobody else: the server is closed for maintenance, or wants to be asked again.
class Ajax : public ComponentSingleton<Ajax> {
 public:
  static constexpr int ERROR_ATTEMPT = 5;  // after the first one
  static constexpr float ERROR_WAIT_SEC = 2;

  // Not sent yet, so that the caller can subscribe. With a form it is a POST.
  static AjaxRequestPtr GetRequest(std::string url, std::any tag = {}, engine::HttpForm form = {});
  static AjaxRequestPtr GetRequest(std::string url, engine::HttpForm form);
  // Drops a request that asks the same as one that is still pending: its handlers are never called. Gives the one that
  // is pending now.
  static AjaxRequestPtr Request(const AjaxRequestPtr& request);

  // A plain question. The handlers are methods of the owner, or functions that end with it; both take the text and the
  // request.
  template <class Owner, class Handler>
  static void Request(std::string url, const Owner& owner, Handler onComplete) {
    const AjaxRequestPtr request = GetRequest(std::move(url));
    Subscribe(request->OnComplete, owner, onComplete);
    Request(request);
  }
  template <class Owner, class Handler, class ErrorHandler>
  static void Request(std::string url, const Owner& owner, Handler onComplete, ErrorHandler onError) {
    const AjaxRequestPtr request = GetRequest(std::move(url));
    Subscribe(request->OnComplete, owner, onComplete);
    Subscribe(request->OnError, owner, onError);
    Request(request);
  }

  // Asks for what other requests change, such as the player's balances: when none is pending, and again if one went out
  // meanwhile. The handler hears one answer; an empty one when none came.
  static void RequestAlone(std::string url, std::function<void(const std::string&)> onEnd);

  // No request is pending, and none waits for that.
  static bool Complete();
  // A pending request has failed before.
  static bool IsTryingAgain();
  // Forgets all pending requests: none of their handlers is called any more. For a game that starts anew.
  static void CancelAll();

  // Puts the characters in place of their "\uXXXX", as names of players have them; broken ones stay.
  static std::string DecodeUtf(std::string_view text);

 protected:
  void OnStarted() override;

 private:
  template <class Owner, class Handler>
  static void Subscribe(AjaxRequest::AjaxHandler& event, const Owner& owner, Handler handler) {
    if constexpr (std::is_member_function_pointer_v<Handler>) {
      event.Add(owner, handler);
    } else {
      event.Add(owner, "answer", handler);
    }
  }

  engine::Routine AskAlone(std::string url, std::function<void(const std::string&)> onEnd, int attemptsLeft);
  engine::Routine Load(AjaxRequestPtr request);
  engine::Routine TryAgain(AjaxRequestPtr request);
  void Fail(const AjaxRequestPtr& request, const std::string& error, bool isNoToAsker);
  void Forget(const AjaxRequest& request);
  // The player reads it, then the game closes.
  static void TellOfMaintenance();

  // By address and form.
  std::map<std::string, AjaxRequestPtr> _requestsList;
  int _sentCount = 0;
  int _waitingAlone = 0;

  COMPONENT(Ajax, ComponentSingleton<Ajax>)
  FIELDS()
};
